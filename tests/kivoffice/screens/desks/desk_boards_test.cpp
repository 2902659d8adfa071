#include "kivadd/shell/settings_store.h"
#include "tests/kivoffice/screens/units/drawn_units.h"

namespace {

// An L of two screens as a column leaves them, and a third that is parallel to the first.
class DeskBoards : public DrawnUnits {
protected:
    DeskBoards() {
        drawUnit({25, 0, 0}, {1225, 0, 0});
        drawUnit({0, 1425, 0}, {0, 25, 0});
        drawUnit({25, 3000, 0}, {1225, 3000, 0});
    }

    static QString desks(const QString& rounds) { return type("FsDeskBdFix;" + rounds + ";[1594] Cancel"); }
    static int boards() { return int(drawing().entities().size()) - 3; }

    const QString alongX = ";$1 @1000,25,500", alongY = ";$2 @25,700,500";
};

TEST_F(DeskBoards, EachKindLiesAgainstItsScreens) {
    const double fillet = 100 * 100 * (1 - kPi / 4), corner = 1000 * 1000 - kPi * 300 * 300 / 4;
    const double quarter = kPi * 800 * 800 / 4;
    const struct {
        QString kind, picks;
        const char* box;
        double area;
    } cases[] = {
        {"直桌板", alongX + ";0,500", "25,25,680 1225,725,710", 1200 * 700},
        {"直桌板", alongX + ";0,-500", "25,-725,680 1225,-25,710", 1200 * 700},
        {"一體桌板", alongX + alongY, "25,25,680 1225,1425,710", 1200 * 700 + 700 * 600 + fillet},
        {"一體桌板", alongY + alongX, "25,25,680 1225,1425,710", 1400 * 700 + 500 * 600 + fillet},
        {"一體桌板 1015=0", alongY + alongX, "25,25,680 1225,1425,710", 1400 * 700 + 500 * 600},
        {"轉角桌板", alongX + alongY, "25,25,680 1025,1025,710", corner},
        {"轉角桌板", alongY + alongX, "25,25,680 1025,1025,710", corner},
        {"外緣桌板(90度)", alongX + alongY, "-775,-775,680 25,25,710", quarter},
        {"外緣桌板(90度)", alongY + alongX, "-775,-775,680 25,25,710", quarter},
        {"外緣桌板(180度)", alongX, "1225,-800,680 2025,800,710", 2 * quarter},
        {"外緣桌板(180度)", ";$1 @200,25,500", "-775,-800,680 25,800,710", 2 * quarter},
        {"U型桌板", alongY + ";-500,0", "-1825,25,680 -25,1425,710", 1400 * 1100 + kPi * 700 * 700 / 2},
    };
    type("UCS;3;300,0;300,1;0,0"); // the user's own system changes nothing
    for (const auto& c : cases) {
        SCOPED_TRACE(desks("[1594] 1000=" + c.kind + " OK" + c.picks).toStdString());
        ASSERT_EQ(boards(), 1);
        EXPECT_EQ(boxOf({entity(4)}), c.box);
        EXPECT_NEAR(volumeOf(kiv_RetrieveBlock(entity(4))) / 30, c.area, 1);
        type("U");
    }
}

TEST_F(DeskBoards, HangAtTheirHeightAboveTheScreensFloor) {
    type("MOVE;all;0,0,0;0,0,3000");
    desks("[1594] 1000=直桌板 OK;$1 @1000,25,3500;0,500;[1594] 1000=外緣桌板(180度) OK;$1 @1000,25,3500");
    ASSERT_EQ(boards(), 2);
    EXPECT_EQ(boxOf({entity(4)}), "25,25,3680 1225,725,3710");
    EXPECT_EQ(boxOf({entity(5)}), "1225,-800,3680 2025,800,3710");
}

TEST_F(DeskBoards, TakingBackRemovesOneBoardAndNeverMore) {
    const QString straight = "[1594] 1000=直桌板 OK" + alongX, back = ";[1594] 1321";
    const QString parallel = ";[1594] 1000=轉角桌板 OK" + alongX + ";$3 @600,2975,500";
    const QString cancelled = ";[1594] 1000=直桌板 OK" + alongX + ";<esc>";
    const QString withoutSize = ";[1594] 1000=外緣桌板(180度) 1005=0 OK 1005=800";

    desks(straight + ";0,500;" + straight + ";0,-500" + parallel + cancelled + withoutSize + back);
    ASSERT_EQ(boards(), 1);
    EXPECT_EQ(boxOf({entity(4)}), "25,25,680 1225,725,710");
    EXPECT_EQ(AcDbObjectPointer<AcDbEntity>(entity(4))->colorIndex(), 130);

    const QString said = desks(straight + ";0,-500" + back + back + back);
    EXPECT_EQ(boards(), 1);
    EXPECT_FALSE(said.contains("復原")) << said.toStdString();
}

TEST_F(DeskBoards, WhatDoesNotFitItsScreensIsRefusedWithWhatWould) {
    const struct {
        QString answers;
        const char* said;
        int made;
    } cases[] = {
        {"U型桌板 1007=599 OK" + alongX + ";0,500", "不能小于600", 0},
        {"U型桌板 1007=600 OK" + alongX + ";0,500", "", 1},
        {"一體桌板 1012=1101 OK" + alongX + alongY, "不能大于1200", 0},
        {"一體桌板 1012=1100 1011=1300 OK" + alongX + alongY, "", 1},
        {"直桌板 1007=1e300 OK 1007=0 OK 1007=700 1006=-30 OK", "1000000", 0},
        {"直桌板 1007=0 1000=轉角桌板 1000? 1007=700 1000=轉角桌板 OK" + alongX + alongY, "1000=直桌板", 1}};
    for (const auto& c : cases) {
        const QString said = desks("[1594] 1000=" + c.answers);
        SCOPED_TRACE(said.toStdString());
        EXPECT_EQ(boards(), c.made);
        EXPECT_TRUE(said.contains(c.said));
        if (c.made)
            type("U");
    }
}

// Its ends have three decimals: the screens, 1200 and 800 long, are a hair off and not quite square.
TEST_F(DeskBoards, AnLFitsExactlyInASlantedPlan) {
    drawUnit({12000, 8000, 0}, {12958.363, 8722.178, 0});
    drawUnit({12000, 8000, 0}, {11518.548, 8638.908, 0});
    desks("[1594] 1000=一體桌板 OK;$4 @12479,8361,500;$5 @11759,8319,500");
    EXPECT_EQ(boards(), 3);

    // With whole millimetres the angle is off by 0.06 degrees, and the short screen by 0.1.
    drawUnit({12000, 0, 0}, {13060, 563, 0});
    drawUnit({12000, 0, 0}, {11624, 706, 0});
    desks("[1594] OK;$-2 @12530,282,500;$-1 @11812,353,500");
    EXPECT_EQ(boards(), 6);
}

TEST_F(DeskBoards, EachPageRemembersItsOwnSizesFromTheLastOk) {
    desks("[1594] 1007=650 1000=U型桌板 1007=1500 1008=750 OK;<esc>;[1594] 1000=轉角桌板 1016=1");
    const QString shown = desks("[1594] 1000? 1007? 1008? 1000=直桌板 1007? 1008? 1000=轉角桌板 1016?");
    for (const char* value : {"1000=U型桌板", "1007=1500", "1008=750", "1007=650", "1008=710", "1016=700"})
        EXPECT_TRUE(shown.contains(value)) << value << shown.toStdString();

    kiv_W("CScreenTableBoardDlg", "BrdStyle", 17);
    EXPECT_TRUE(desks("[1594] 1000?").contains("1000=直桌板"));
}

} // namespace
