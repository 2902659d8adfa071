#include "kivcabinet/model/help_button.h"

#include "widgets/icon_button.h"

Control kitchenHelp(Dialog& dialog, const QString& topic) {
    constexpr int kButton = 1155, kIcon = 130, kIconSize = 16;
    const Control help = dialog.help(topic, "幫助(&H)", kButton);
    if (auto* button = dynamic_cast<CSXButton*>(dialog.widget(kButton)))
        button->SetIcon(kIcon, kIconSize, kIconSize, "kivcabinet");
    return help;
}
