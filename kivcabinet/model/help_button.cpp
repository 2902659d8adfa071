#include "kivcabinet/model/help_button.h"

Control kitchenHelp(Dialog& dialog, const QString& topic) {
    constexpr int kButton = 1155;
    return dialog.help(topic, "幫助(&H)", kButton);
}
