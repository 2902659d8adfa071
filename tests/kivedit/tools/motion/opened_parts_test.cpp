#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/hooks.h"
#include "tests/kivedit/carcass.h"
#include "tests/support/person.h"
#include "tests/support/test_root.h"

#include <gmock/gmock.h>

#include <numeric>

namespace {

struct OpenedParts : Installed {
    static AcDbObjectIdArray all() { return AcDbDatabase::working().entities(); }

    // What gets none of a tape that was ordered for all edges.
    static double lengthWithoutTape(AcDbObjectId id) {
        const auto board = openAs<Board>(id);
        board->edgeMats = {tagEdgeMat()};
        board->takeTapeOffGluedEnds();
        std::vector<double> lengths;
        EXPECT_TRUE(board->GetEdgeMatLengthArray(lengths));
        return 2 * (board->L + board->W) - std::accumulate(lengths.begin(), lengths.end(), 0.0);
    }
};

// $1 and $2 are the sides of a closet, $3 its top, $4 its floor; what opens begins with $7.
TEST_F(OpenedParts, AMitreIsGluedOnlyWhereBothBoardsOpenTogether) {
    const QString between = "\n$3\n$4\n$1\n$2\n",
                  door = "inlay_door" + between + "[旋轉門] 安裝方式=掩門 門樣式=";
    const QString drawers = "drawer" + between + "[生成抽屜] 均布=on 抽屜個數=2 OK\n",
                  axis = "R\n0,0,0\n0,0,1\n";
    const struct {
        const char* name;
        QString build;
        int first, second;
        QString open;
        bool glued;
    } cases[] = {
        {"both stay", "", 3, 2, "", true},
        {"each in a unit of its own", "MakeRandom_Unit\n$3\n" + axis + "MakeRandom_Unit\n$2\n" + axis, 3, 2,
         "OpenDrawer\n$3\n70", false},
        {"hinged door and side", door + "方板 OK", 7, 2, "openBd\n$7\n70", false},
        {"frame door and side", door + "玻璃框架門 OK", 9, 2, "openBd\n$9\n70", false},
        {"sliding door and side",
         "shift_door" + between +
             "[滑動門布置] 1001@@100,100 menu:32792\n[滑動門尺寸及位置] OK\n[滑動門布置] OK",
         7, 2, "openBd\n$7\n-50,0", false},
        {"drawer front and side", drawers, 8, 2, "OpenDrawer\n$8\n0,-200", false},
        {"drawer front and its own side", drawers, 8, 9, "OpenDrawer\n$8\n0,-200", true},
        {"stile of a frame door and the rest of its corner door",
         door +
             "玻璃框架門 OK\nGeneralBd\n[通用板] 樣式=方形 豎放 旋轉角=90 長=300 寬=748 厚=18 OK\n618,-18,0\n"
             "MakeRandom_Unit\n$8 $-1\n" +
             axis,
         9, 16, "OpenDrawer\n$8\n-70", true},
        {"door of two boards", door + "方板 OK\nMakeRandom_Unit\n$7 $2\n" + axis, 7, 2, "OpenDrawer\n$7\n70",
         true},
    };
    for (const auto& [name, build, first, second, open, glued] : cases) {
        SCOPED_TRACE(name);
        run("NEW\n" + closetScript(636, 500, 748) + build);
        run(QString("SETVAR\npickstyle\n0\nBdInter\n$%1\n$%2").arg(first).arg(second));
        const AcDbObjectId boards[] = {all().at(first - 1), all().at(second - 1)};
        const auto expectGlued = [&](const char* when) {
            for (AcDbObjectId board : boards)
                EXPECT_EQ(lengthWithoutTape(board) > 1, glued) << when;
        };
        expectGlued("shut");
        kiv_MakeUnit(all(), {}, {}, Kiv::MobileStyle::Fixed);
        expectGlued("in a unit that stays");
        run(open + "\n<enter>");
        expectGlued("open");
    }
}

// The front and the bottom, or the left stile, are gone; the rest is made one thing with another board.
TEST_F(OpenedParts, WhatIsLeftOfAUnitOpensWithTheNewOneThatHoldsIt) {
    const QString between = "\n$3\n$4\n$1\n$2\n";
    const struct {
        QString build;
        int key, lost;
        const char *opens, *told;
    } cases[] = {
        {"drawer" + between + "[生成抽屜] OK\n", 7, 8, "OpenDrawer", "這個抽屜缺了板，不能打開或關上"},
        {"inlay_door" + between + "[旋轉門] 安裝方式=掩門 門樣式=玻璃框架門 OK\n", 7, 8, "openBd",
         "這個框架門缺了板，不能打開或關上"},
    };
    for (const auto& [build, key, lost, opens, told] : cases) {
        SCOPED_TRACE(opens);
        run("NEW\n" + closetScript(636, 500, 748) + build);
        run(QString("SETVAR\npickstyle\n0\nERASE\n$%1").arg(lost));
        const AcDbObjectId left = all().at(lost - 1);
        const auto place = [&] { return openAs<Board>(left)->p0; };
        const AcGePoint3d before = place();
        EXPECT_THAT(run(QString("%1\n$%2\n0,-200\n<enter>").arg(opens).arg(lost)).toStdString(),
                    testing::HasSubstr(told));
        EXPECT_EQ(place(), before);
        run(QString("MakeRandom_Unit\n$%1 $1\nS\n0,0,0\n0,-1,0\nOpenDrawer\n$%1\n0,200\n<enter>").arg(lost));
        EXPECT_NEAR(place().y, before.y - 200, 0.01);
    }
}

TEST_F(OpenedParts, NobodyHearsThatTheSlidingDoorHeMovesIsNoDoor) {
    run(closetScript(636, 500, 748) + "shift_door\n$3\n$4\n$1\n$2\n[滑動門布置] 1001@@100,100 menu:32792\n"
                                      "[滑動門尺寸及位置] OK\n[滑動門布置] OK");
    const AcDbObjectId door = all().back();
    const double before = openAs<Board>(door)->p0.x;
    Person person(
        {Person::click(door), {.kind = InputAnswer::Point, .point = {100, 0, 0}, .hasPoint = true}});
    runCommand("openBd");
    EXPECT_NEAR(openAs<Board>(door)->p0.x, before + 100, 0.01);
    EXPECT_THAT(person.heard, testing::Not(testing::HasSubstr("不是門")));
}

} // namespace
