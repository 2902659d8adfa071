#include "kivadd/shell/help.h"
#include "kivadd/shell/message_windows.h"
#include "tests/kivadd/shell/install_root.h"
#include "tests/platform/dialogs/script.h"

#include "platform/editor/commands.h"

class Help : public InstallRoot {};

TEST_F(Help, OpensThePageOfATopic) {
    QDir(folder.path()).mkpath("kivdat/KivOnLine");
    write("kivdat/KivOnLine/board.htm", "");
    write("kivdat/HtmFile.dat", "CBoardDlg,wrong.htm,x\ncboarddlg , board.htm\nCLostDlg,lost.htm\n");
    const std::pair<const char*, const char*> cases[] = {
        {"CBoardDlg", ""}, {"CLostDlg", "找不到幫助文件KivOnLine.chm"}, {"COtherDlg", "找不到對應幫助頁面!"}};
    for (const auto& [topic, message] : cases) {
        Script script({});
        kiv_KivOnlineHelp(topic);
        EXPECT_EQ(script.printed.join('\n'), message) << topic;
    }
    ASSERT_FALSE(recordedCalls().empty());
    EXPECT_TRUE(recordedCalls().back().endsWith("KivOnLine/board.htm"));
}

TEST_F(Help, OpensNothingThatCameWithADrawing) {
    for (const char* book : {"order/KivOnLine", "kivdat/KivOnLine"})
        QDir(folder.path()).mkpath(book);
    write("order/offer.desktop", "");
    write("order/KivOnLine/offer.desktop", "");
    AcDbDatabase::working().setFileName(path("order/order.dxf"));
    for (const QByteArray page : {"offer.desktop", "../offer.desktop", "..\\..\\order\\offer.desktop"}) {
        write("kivdat/HtmFile.dat", "CBoardDlg," + page);
        Script script({});
        kiv_KivOnlineHelp("CBoardDlg");
        EXPECT_EQ(script.printed, QStringList("找不到幫助文件KivOnLine.chm")) << page.data();
    }
    AcDbDatabase::working().setFileName({});
}

TEST_F(Help, AScriptPrintsTheMessageWindowsButNoDrag) {
    Script script({});
    showDraggedValue("12.5");
    kiv_MsgShowDlg_SetMsg("面積為2");
    kiv_CheckMsgDlg_SetTitle("檢查");
    kiv_CheckMsgDlg_AddMsg("側板沒有孔");
    EXPECT_EQ(script.printed, QStringList({"[動態信息顯示] 面積為2", "[檢查] 側板沒有孔"}));
}

// The first showing ends with the second tip, so the next one begins with the third and last.
TEST_F(Help, TipsGoOnWhereTheyStopped) {
    write("kivdat/KivTips.txt", "; a note\n一\n\n  more\n二\n三\n");
    const auto tipAfter = [&](const QString& presses) {
        Script script({"[1592] " + presses + " OK"});
        runCommand("TipofDay");
        return script.printed;
    };
    EXPECT_EQ(tipAfter("1002"), QStringList());
    EXPECT_EQ(tipAfter("1002"), QStringList("您已經閱讀完所有的提示信息!"));
}
