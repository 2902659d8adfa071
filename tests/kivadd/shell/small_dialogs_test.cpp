/*
 * Runs the small dialogs for a text, a number, a part name and a board dimension, and the report
 * window. Most tests feed a Script whose entries name a dialog, the values for its controls and
 * the button pressed; a nested dialog takes the next entry. The results are read from the
 * variables passed in, the printed messages and kivdat/PartName.txt. The report test works on real
 * windows instead, since it measures their heights.
 */
#include "kivadd/shell/small_dialogs.h"

#include "kivadd/shell/message_windows.h"
#include "tests/kivadd/shell/install_root.h"
#include "tests/platform/dialogs/script.h"

#include <QApplication>
#include <QTableWidget>

class SmallDialogs : public InstallRoot {};

TEST_F(SmallDialogs, AskForOneText) {
    Script script({"[180] 1136=0.5 OK", "[180] 1136=9 Cancel"});
    QString text = "1";
    EXPECT_TRUE(kiv_ShowEditDlg("線形比例", "比例", text));
    EXPECT_EQ(text, "0.5");
    // Cancel leaves the text from the first OK, not the 9 that was typed.
    EXPECT_FALSE(kiv_ShowEditDlg("線形比例", "比例", text));
    EXPECT_EQ(text, "0.5");
}

TEST_F(SmallDialogs, OneNumberIsAskedForUntilItCanBeUsed) {
    // Three entries are refused, each with a message: no number, a finite one that is too large,
    // and an infinite one. The dialog then asks again, until 2.5 ends it.
    Script script({"[180] 1136=x OK", "[180] 1136=1e300 OK", "[180] 1136=-inf OK", "[180] 1136=2.5 OK"});
    double value = 1;
    EXPECT_TRUE(askNumber("參數值修改", "參數值", value, 2));
    EXPECT_EQ(value, 2.5);
    EXPECT_EQ(script.printed.size(), 3);
}

TEST_F(SmallDialogs, PartNamesAreAddedRemovedAndChanged) {
    write("kivdat/PartName.txt", "side\nback\ntop\n");
    // Door is sorted in before side, and TOP is refused since case doesn't count. The renamed
    // a-side keeps its place after Door, though sorting would put it first. With back removed,
    // Door, a-side and top are left, and OK gives Door.
    Script script({
        "[245] 1010",
        "[180] 1136=Door OK", // sorted in
        "[245] 1010",
        "[180] 1136=TOP OK", // there already
        "[245] 1141=side 1247",
        "[180] 1136=a-side OK", // stays where it is
        "[245] 1141=back 1065",
        "[245] OK",
    });
    QString name = "to";
    EXPECT_TRUE(kiv_SelectPartName(name));
    EXPECT_EQ(script.failure, "");
    EXPECT_EQ(script.printed, QStringList("名稱相同!"));
    EXPECT_EQ(read("kivdat/PartName.txt"), "Door\na-side\ntop\n");
    EXPECT_EQ(name, "Door");
}

TEST_F(SmallDialogs, PartNameIsTakenFromTheList) {
    write("kivdat/PartName.txt", "側板\n背板\n");
    // Control 1001 opens the list of names from within the first dialog. The name chosen there
    // replaces the old one, which isn't in the list.
    Script script({"[246] 1001", "[245] 1141=背板 OK", "[246] OK"});
    CPartNameDlg dialog;
    dialog.name = "零件";
    EXPECT_EQ(dialog.exec(), Dialog::OK);
    EXPECT_EQ(dialog.name, "背板");
}

TEST_F(SmallDialogs, NoListOfNamesIsMadeWhereThereWasNone) {
    Script script({"[245] 1010", "[180] 1136=Door OK", "[245] 1141=Door OK"});
    QString name;
    EXPECT_TRUE(kiv_SelectPartName(name));
    EXPECT_EQ(name, "Door");
    EXPECT_EQ(script.printed, QStringList("找不到文件 PartName.txt"));
    // The added name can be chosen in the dialog, but the missing file isn't created; read()
    // reports that with this text.
    EXPECT_EQ(read("kivdat/PartName.txt"), "(no file)");
}

TEST_F(SmallDialogs, OneDimensionOfABoardIsChanged) {
    const struct {
        CModifyDimDlg::Mode mode;
        const char* side;
        int edit;
        // Points to the member that the mode changes, so one loop can check L, W and H in turn.
        double CModifyDimDlg::*size;
    } cases[] = {{CModifyDimDlg::Length, "第2邊", 1011, &CModifyDimDlg::L},
                 {CModifyDimDlg::Width, "第3邊", 1003, &CModifyDimDlg::W},
                 {CModifyDimDlg::Thickness, "正面", 1004, &CModifyDimDlg::H}};
    for (const auto& [mode, side, edit, size] : cases) {
        Script script({QString("[244] %1=25 1151=%2 OK").arg(edit).arg(side)});
        CModifyDimDlg dialog(mode);
        dialog.L = 600, dialog.W = 400, dialog.H = 18;
        EXPECT_EQ(dialog.exec(), Dialog::OK);
        EXPECT_EQ(script.failure, "");
        EXPECT_EQ(dialog.*size, 25);
        // Three different sides give the same number, so base means something only together with
        // the mode.
        EXPECT_EQ(dialog.base, 1);
        for (int each : {1011, 1003, 1004})
            EXPECT_EQ(dialog.isEnabled(each), each == edit) << each;
    }
}

TEST_F(SmallDialogs, AReportOpensWithItsLinesAndShowsMoreInALargerWindow) {
    setDialogDriver(nullptr); // a script's windows aren't shown
    kiv_CheckMsgDlg_SetTitle("報告");
    const auto open = [](int lines) {
        // Emptied first, because the window keeps its lines from one report to the next.
        kiv_CheckMsgDlg_SetEmpty();
        for (int i = 0; i < lines; i++)
            kiv_CheckMsgDlg_AddMsg("側板沒有孔");
        kiv_CheckMsgDlg_ShowWindow(true);
        for (QWidget* window : QApplication::topLevelWidgets())
            if (window->isVisible() && window->windowTitle() == "報告")
                return window;
        // The cast gives both returns of the lambda the same type.
        return static_cast<QWidget*>(nullptr);
    };
    QWidget* window = open(40);
    ASSERT_TRUE(window);
    const auto* list = window->findChild<QTableWidget*>();
    const int opened = window->height(), shown = list->height();
    window->resize(window->width(), opened + 200);
    // The list takes the whole gain in height, so a larger window shows more lines.
    EXPECT_EQ(list->height(), shown + 200);
    // Kept as a number, because opening the next report may resize this very window.
    const int oneLine = open(1)->height();
    EXPECT_LT(oneLine, open(2)->height());
    // Neither the enlarging by 200 nor the short reports in between change the height at which 40
    // lines open.
    EXPECT_EQ(open(40)->height(), opened);
    kiv_CheckMsgDlg_ShowWindow(false);
}
