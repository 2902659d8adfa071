#include "platform/dialogs/dialog.h"
#include "tests/platform/dialogs/script.h"

#include <gtest/gtest.h>

#include <QScreen>
#include <QScrollArea>

namespace {

struct TallDialog : Dialog {
    double length = 0;
    TallDialog() : Dialog(1, "高") {
        row(label("長:"), edit(1011, length));
        row(picture(1000, 100, 5000));
        buttons(ok("確定"));
    }
};

TEST(Laptop, ADialogThatIsTallerThanTheScreenScrollsAboveItsButtons) {
    TallDialog dialog;
    dialog.show();
    const QWidget* window = dialog.widget(Dialog::OK)->window();
    EXPECT_LT(window->height(), window->screen()->availableSize().height());
    EXPECT_TRUE(window->testAttribute(Qt::WA_Moved)); // or its title bar may be above the screen
    EXPECT_TRUE(window->screen()->availableGeometry().contains(window->frameGeometry()));
    const auto* area = window->findChild<QScrollArea*>();
    ASSERT_TRUE(area);
    EXPECT_TRUE(area->isAncestorOf(dialog.widget(1011)));
    EXPECT_FALSE(area->isAncestorOf(dialog.widget(Dialog::OK)));
}

TEST(Laptop, TheWideDigitsOfAChineseKeyboardAreNumbers) {
    const Script script({"[1] 1011=６００。５ OK"});
    TallDialog dialog;
    EXPECT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_EQ(dialog.length, 600.5);
}

} // namespace
