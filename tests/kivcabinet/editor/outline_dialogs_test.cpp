#include "kivcabinet/editor/outline_dialogs.h"

#include "kivadd/shell/settings_store.h"
#include "tests/support/test_root.h"

namespace {

struct OutlineDialogs : Installed {
    static bool accepts(Dialog&& dialog, const QString& answers) {
        int code = 0;
        withAnswers(answers, [&] { code = dialog.exec(); });
        return code == Dialog::OK;
    }
};

} // namespace

TEST_F(OutlineDialogs, NoTwoRunsOfAKindShareAName) {
    const QStringList texts = {"<地柜>A", "<吊柜>B", "<吊柜>C"};
    const std::tuple<bool, const char*, bool> cases[] = {{true, "A", true},  {true, "B", false},
                                                         {true, "b", true},  {true, "", true},
                                                         {false, "B", true}, {false, "C", false}};
    for (const auto& [isNew, name, accepted] : cases) {
        WallKitchenCabinet run;
        run.name = "B";
        EXPECT_EQ(accepts(CWallCabOutlineDlg(run, texts, isNew),
                          QString("[吊柜] 名稱=\"%1\" 柜頂標高=2100 OK").arg(name)),
                  accepted)
            << name;
        EXPECT_EQ(run.name, accepted ? name : "B");
        EXPECT_EQ(run.topElevation, accepted ? 2100 : 2200);
    }
}

TEST_F(OutlineDialogs, ARenamedRunCanHaveItsNameBack) {
    WallKitchenCabinet run;
    run.name = "B";
    CWallCabOutlineDlg dialog(run, {"<吊柜>B"}, false);
    withAnswers("[吊柜] 名稱=X OK\n[吊柜] 名稱=B OK", [&] { dialog.exec(), dialog.exec(); });
    EXPECT_EQ(run.name, "B");
}

TEST_F(OutlineDialogs, ANewRunIsOfferedAFreeName) {
    WallKitchenCabinet run;
    accepts(CWallCabOutlineDlg(run, {"<吊柜>UnNamed", "<吊柜>UnNamed2", "<地柜>UnNamed3"}, true),
            "[吊柜] OK");
    EXPECT_EQ(run.name, "UnNamed3");
}

TEST_F(OutlineDialogs, EachDetailHasItsField) {
    WallKitchenCabinet run;
    const QString details = "[吊柜] 櫥柜細節\n[109] 台面=1 側板=12 底板=13 門板=4 背板=5 望板=6 柜結構板=7 "
                            "門安裝板=8 結構板深度=9 "
                            "背板嵌入深度=10 踢腳板到地面間隙=11 擋水板高度=12 踢腳板縮進=13 門板間的間隙=14 "
                            "地柜兩段間的空隙寬度=15 OK\n";
    accepts(CWallCabOutlineDlg(run, {}, true), details + "[吊柜] Cancel");
    EXPECT_EQ(run.details, CabBoardDetail());
    accepts(CWallCabOutlineDlg(run, {}, true), details + "[吊柜] OK");
    EXPECT_EQ(run.details, (CabBoardDetail{1, 12, 13, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15}));
}

TEST_F(OutlineDialogs, OnlyNewGroundRunsBeginAsTheLastGroundRun) {
    GroundKitchenCabinet first, next, existing;
    WallKitchenCabinet wall;
    accepts(CGrndCabOutlineDlg(first, {}, true),
            "[地柜] 柜腳高度=100 頂板伸出=25 櫥柜細節\n[109] 台面=40 OK\n[地柜] OK");
    accepts(CWallCabOutlineDlg(wall, {}, true), "[吊柜] 櫥柜細節\n[109] 側板=16 OK\n[吊柜] OK");
    EXPECT_EQ(wall.details.dingban, 30);

    accepts(CGrndCabOutlineDlg(next, {}, true), "[地柜] OK");
    EXPECT_EQ(std::tuple(next.footHeight, next.topOverhang, next.details.dingban, next.details.pangban),
              std::tuple(100, 25, 40, 18));
    EXPECT_TRUE(accepts(CGrndCabOutlineDlg(existing, {}, false), "[地柜] OK"));
    EXPECT_EQ(existing, GroundKitchenCabinet());
}

TEST_F(OutlineDialogs, RememberedDetailsStayAlsoWhereOneCannotBeBuilt) {
    kiv_W("CabBoardDetail", "pangban", 16.0);
    kiv_W("CabBoardDetail", "SpaceInSegs", 10.0);
    GroundKitchenCabinet run;
    run.corners.resize(1);
    const QString said =
        withAnswers("[地柜] OK 櫥柜細節\n[109] 側板? 地柜兩段間的空隙寬度=20 OK\n[地柜] OK",
                    [&] { EXPECT_EQ(CGrndCabOutlineDlg(run, {}, true).exec(), Dialog::OK); });
    EXPECT_TRUE(said.contains("請修改!\n\n地柜兩段間的空隙寬度不能小于柜結構板的厚度")) << said.toStdString();
    EXPECT_EQ(std::tuple(run.details.pangban, run.details.SpaceInSegs), std::tuple(16, 20));
}

TEST_F(OutlineDialogs, OnlyAGroundRunWithACornerNeedsTheGapBetweenItsSegments) {
    const QString typed = "櫥柜細節\n[109] 地柜兩段間的空隙寬度=10 OK\n";
    GroundKitchenCabinet straight;
    EXPECT_TRUE(accepts(CGrndCabOutlineDlg(straight, {}, true), "[地柜] " + typed + "[地柜] OK"));
    WallKitchenCabinet wall;
    wall.corners.resize(1);
    EXPECT_TRUE(accepts(CWallCabOutlineDlg(wall, {}, true), "[吊柜] " + typed + "[吊柜] OK"));
    EXPECT_EQ(straight.details.SpaceInSegs + wall.details.SpaceInSegs, 20);
}

TEST_F(OutlineDialogs, SizesThatCannotBeBuiltAreRefusedWhileTheDialogIsOpen) {
    const std::pair<const char*, const char*> cases[] = {
        {"側板=x18", "數字"},
        {"側板=0", "數字"},
        {"門板=-18", "數字"},
        {"擋水板高度=-1", "數字"},
        {"地柜兩段間的空隙寬度=17", "空隙寬度不能小于柜結構板的厚度"},
        {"柜結構板=40", "空隙寬度不能小于柜結構板的厚度"},
        {"背板嵌入深度=19", "背板嵌入深度不能大于側板和底板的厚度"},
    };
    for (const auto& [typed, message] : cases) {
        GroundKitchenCabinet run;
        run.corners.resize(1);
        const QString said = withAnswers(QString("[地柜] 櫥柜細節\n[109] %1 OK Cancel\n[地柜] OK").arg(typed),
                                         [&] { CGrndCabOutlineDlg(run, {}, true).exec(); });
        EXPECT_TRUE(said.contains(message)) << typed << said.toStdString();
        EXPECT_EQ(run.details, CabBoardDetail()) << typed;
    }
    GroundKitchenCabinet run;
    EXPECT_FALSE(accepts(CGrndCabOutlineDlg(run, {}, true), "[地柜] 柜腳高度=-1 OK"));
    run.details.pangban = 0; // from an older project
    EXPECT_FALSE(accepts(CGrndCabOutlineDlg(run, {}, false), "[地柜] OK"));
}
