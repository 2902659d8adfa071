#include "widgets/column_combo_box.h"
#include "widgets/icon_button.h"

#include "tests/platform/dialogs/script.h"

#include "platform/dialogs/dialog.h"

#include <gtest/gtest.h>

#include <QAbstractItemView>
#include <QApplication>
#include <QLabel>

namespace {

// The help button shows the icon that the modules bring, and draws without one.
struct ButtonDialog : Dialog {
    CSXButton* button = new CSXButton;
    ButtonDialog() : Dialog(1, "") { row(custom(809, button)); }
};

TEST(IconButton, PlacesIconCaptionAndFocus) {
    ButtonDialog dialog;
    CSXButton& button = *dialog.button;
    EXPECT_FALSE(button.SetIcon(1, 16, 16));
    ASSERT_TRUE(button.SetIcon(754, 16, 16));
    button.resize(80, 24);
    EXPECT_EQ(button.iconRect(), QRect(32, 4, 16, 16));
    button.setText("幫助(&H)");
    EXPECT_EQ(button.iconRect(), QRect(4, 4, 16, 16));
    EXPECT_GE(button.captionRect().left(), 22);
    EXPECT_EQ(button.focusRect(), QRect(3, 3, 74, 18));
    button.resize(80, 10);
    EXPECT_EQ(button.focusRect(), QRect(2, 2, 76, 6));
}

struct FittingDialog : Dialog {
    CJComboBox* fittings = new CJComboBox;
    int changes = 0;

    FittingDialog() : Dialog(1602, "偏心件") {
        row(label("五金件:"), custom(1054, fittings).onChange([this] { changes++; }));
        buttons(ok(), cancel(), help("CFittingDlg"));
        const char* rows[][3] = {{"偏心件", "PX-15", "直徑 15 深 12.5"},
                                 {"木榫", "", "8 x 30"},
                                 {"三合一連接件", "SH-1", "桿長 34 預埋 10 材質 鋅合金 表面 鍍鎳"}};
        fittings->InitColumns(3);
        for (const auto& texts : rows)
            for (int column = 0; column < 3; column++)
                fittings->AddColumnString(texts[column], column);
    }
};

TEST(ColumnComboBox, KeepsTheColumnsOfEachRow) {
    FittingDialog dialog;
    CJComboBox& box = *dialog.fittings;
    EXPECT_EQ(box.count(), 3);
    EXPECT_EQ(box.currentIndex(), -1);
    QString text;
    EXPECT_EQ(box.GetColumnText(2, text, 1), 4);
    EXPECT_EQ(text, "SH-1");
    EXPECT_EQ(box.GetColumnText(3, text, 0), 0);
    EXPECT_EQ(box.AddColumnString("x", 3), -1);
    EXPECT_EQ(box.SetCurSel(1), 1);
    EXPECT_EQ(box.SetCurSel(7), -1);
    box.InitColumns(2);
    EXPECT_EQ(box.count(), 0);
}

TEST(ColumnComboBox, CellsStandBesideEachOtherAndAnEmptyOneTakesNoRoom) {
    FittingDialog dialog;
    const QRect line(10, 40, 400, 40);
    const std::vector<QRect> first = dialog.fittings->cellsOf(0, line),
                             second = dialog.fittings->cellsOf(1, line);
    EXPECT_EQ(first[0].left(), 10);
    EXPECT_EQ(first[1].left(), first[0].right() + 1);
    EXPECT_EQ(first[2].left(), first[1].right() + 1);
    EXPECT_EQ(second[0], first[0]);
    EXPECT_EQ(second[1].width(), 0);
    EXPECT_EQ(second[2].left(), second[1].left());
}

TEST(ColumnComboBox, ATipShowsWhatHasNoRoom) {
    FittingDialog dialog;
    CJComboBox& box = *dialog.fittings;
    box.setFixedWidth(260);
    dialog.show();
    const auto tip = [] {
        for (const QWidget* window : QApplication::topLevelWidgets())
            if (window->windowType() == Qt::ToolTip && window->isVisible())
                return static_cast<const QLabel*>(window)->text();
        return QString();
    };
    const auto highlight = [&](int row) { box.view()->setCurrentIndex(box.model()->index(row, 0)); };
    box.SetCurSel(1);
    box.showPopup();
    EXPECT_EQ(tip(), "");
    highlight(2);
    EXPECT_EQ(tip(), "桿長 34 預埋 10 材質 鋅合金 表面 鍍鎳");
    highlight(1);
    EXPECT_EQ(tip(), "");
    box.hidePopup();
    box.SetCurSel(2);
    box.showPopup();
    EXPECT_NE(tip(), "");
    box.hidePopup();
    EXPECT_EQ(tip(), "");
}

TEST(ColumnComboBox, IsChosenFromInADialog) {
    Script script({"[1602] 1054=木榫 OK"});
    FittingDialog dialog;
    EXPECT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_EQ(script.failure.toStdString(), "");
    EXPECT_EQ(dialog.index(1054), 1);
    EXPECT_EQ(dialog.changes, 1);
}

} // namespace
