#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/system_parameters.h"
#include "kivedit/tools/arrange/attachments.h"
#include "platform/editor/selection.h"
#include "tests/kivedit/tools/reshape/turned_room.h"
#include "tests/support/person.h"

#include <gmock/gmock.h>

namespace {

// A grouped cabinet: the floor from 0 to 30, the top from 630 to 648, and a shelf from 200 to 218.
struct Arranging : TurnedRoom {
    AcDbObjectId floor = lyingAt(0, 30), top = upsideDownAt(630), shelf = lyingAt(200);
    Arranging() { kiv_MakeKivGroup({floor, top, shelf}, "櫃", false); }

    static AcDbObjectId lyingAt(double z, double thickness = kThick) {
        return board({0, 0, z}, kX * 600, kY * 400, thickness);
    }
    static AcDbObjectId upsideDownAt(double z) { return board({0, 0, z + kThick}, kY * 400, kX * 600); }
    static std::string boxAt(double z, double height = kThick) {
        return text({0, 0, z}) + ' ' + text({600, 400, z + height});
    }
    static AcDbObjectId vase() { return draw("LINE\n50,50,218\n50,50,300\n<enter>"); }
    static AcDbObjectId blockOf(AcDbObjectId id) { return AcDbObjectPointer<AcDbBlockReference>(id)->block; }
};

TEST_F(Arranging, AnArrayCopiesTheBoardAloneIntoGroupsOfTheirOwn) {
    kiv_AddToObjectGroup(vase(), shelf, true);
    perform({"arrayBoard", pick(shelf), "3", "-50"});
    const AcDbObjectIdArray all = drawing().entities();
    ASSERT_EQ(all.size(), 6u);
    EXPECT_EQ(boxOf(all[4]), boxAt(150));
    EXPECT_EQ(boxOf(all[5]), boxAt(100));
    EXPECT_EQ(text(worldToUcs(openAs<GeneralBoard>(all[5])->p0)), "0,0,100");

    kiv_MakeKivGroup(all, "新櫃", false);
    perform({"ThickDrag", pick(all[5]), "<enter>", "N", "5"});
    EXPECT_EQ(boxOf(all[5]), boxAt(105));
    EXPECT_EQ(boxOf(all[4]), boxAt(150));
    EXPECT_TRUE(perform({"arrayBoard", pick(all[3])}).contains("所選的物體不是板"));
}

TEST_F(Arranging, AnArrayThatNobodyCouldUseIsRefused) {
    EXPECT_TRUE(perform({"arrayBoard", pick(shelf), "3", "0"}).contains("不能為 0"));
    for (const QStringList& asked :
         {QStringList{"arrayBoard", pick(shelf)}, {"arrayBoard1", pick(shelf), pick(top), pick(floor)}}) {
        QString printed;
        QTextStream out(&printed);
        EXPECT_EQ(runScript(asked.join('\n') + "\n999999999", out), 1);
        EXPECT_TRUE(printed.contains("不能大于")) << printed.toStdString();
    }
    EXPECT_EQ(drawing().entities().size(), 3u);
}

// One that was copied alone, and one from a drawing that has lost its groups: both have a fitting.
TEST_F(Arranging, ABoardWithoutAGroupOfItsOwnIsStillNotItsCabinet) {
    run("SETVAR\npickstyle\n0");
    run("COPY\n" + pick(shelf) + "\n0,0\n0,0,200\nSETVAR\npickstyle\n1");
    const AcDbObjectId copied = drawing().lastEntity(), lone = lyingAt(500);
    drawing().erase(drawing().groupsOf(lone).front());
    run("makegroup\n" + pick(copied) + ' ' + pick(lone) + ' ' + pick(floor));
    for (AcDbObjectId id : {copied, lone}) {
        run("HandleFix\n" + pick(id) + "\n<enter>\n<enter>\n<enter>");
        const AcDbObjectId handle = drawing().lastEntity();
        ASSERT_NE(handle, id);
        const std::string before = boxOf(handle), boardBefore = boxOf(id);
        perform({"ThickDrag", pick(id), "<enter>", "N", "7"});
        EXPECT_NE(boxOf(handle), before);
        EXPECT_NE(boxOf(id), boardBefore);
        EXPECT_EQ(boxOf(floor), boxAt(0, 30));
    }
}

TEST_F(Arranging, BoardsAreSpreadFromTheFirstBound) {
    perform({"arrayBoard1", pick(shelf), pick(top), pick(floor), "3"});
    const AcDbObjectIdArray all = drawing().entities();
    ASSERT_EQ(all.size(), 5u);
    EXPECT_EQ(boxOf(shelf), boxAt(475.5));
    EXPECT_EQ(boxOf(all[3]), boxAt(321));
    EXPECT_EQ(boxOf(all[4]), boxAt(166.5));
    EXPECT_EQ(boxOf(floor), boxAt(0, 30));

    const AcDbObjectId outside = upsideDownAt(-500);
    perform({"LayMid", pick(outside), pick(floor), pick(floor)});
    perform({"LayMid", pick(outside), pick(floor), pick(sideAt(0))});
    EXPECT_EQ(boxOf(outside), boxAt(-500));
    perform({"LayMid", pick(outside), pick(floor), pick(top)});
    EXPECT_EQ(boxOf(outside), boxAt(321));
}

TEST_F(Arranging, ParallelBoardsKeepTheirSideOfTheBase) {
    const struct {
        QStringList command;
        double above, aboveTurned, below, belowTurned;
    } cases[] = {
        {{"Adjust_InnerDist", "100"}, 130, 130, -118, -118},
        {{"Adjust_CenDist", "100"}, 106, 106, -94, -94},
        {{"Adjust_OutDist", "100"}, 82, 82, -70, -70},
        {{"Par_Justify1"}, 12, -6, 12, -6},
        {{"Par_Justify2"}, 6, -12, 6, -12},
        {{"Par_Justify3"}, 0, -18, 0, -18},
    };
    const AcDbObjectId side = sideAt(0);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.command[0].toStdString());
        // An origin in the plane of the base counts as below it, also a hair off.
        const AcDbObjectId boards[] = {lyingAt(300), upsideDownAt(300), lyingAt(0.001), upsideDownAt(-300)};
        QString picks = pick(side) + ' ' + pick(floor);
        for (AcDbObjectId id : boards)
            picks += ' ' + pick(id);
        perform(QStringList{c.command[0], picks, pick(floor)} << c.command.mid(1) << "<enter>");
        EXPECT_EQ(boxOf(boards[0]), boxAt(c.above));
        EXPECT_EQ(boxOf(boards[1]), boxAt(c.aboveTurned));
        EXPECT_EQ(boxOf(boards[2]), boxAt(c.below));
        EXPECT_EQ(boxOf(boards[3]), boxAt(c.belowTurned));
    }
    EXPECT_EQ(boxOf(side), "0,-50,-100 18,650,200");
    EXPECT_EQ(boxOf(top), boxAt(630));
}

TEST_F(Arranging, APersonIsNotAskedForADistanceWhenNothingCanMove) {
    const AcDbObjectId upright = board({}, kY * 400, kZ * 600);
    changeSelection({shelf}, false);
    Person person({Person::click(upright)});
    runCommand("Adjust_InnerDist");
    EXPECT_THAT(person.heard, testing::HasSubstr("不平行"));
    EXPECT_THAT(person.heard, testing::Not(testing::HasSubstr("內側距")));
}

TEST_F(Arranging, UprightBoardsStandOnTheBaseOrHangUnderIt) {
    const AcDbObjectId rising = sideAt(0), hanging = board({0, -50, 900}, -kZ * 300, kY * 700);
    const QString picks = pick(rising) + ' ' + pick(hanging) + ' ' + pick(shelf);
    perform({"Per_Justify1", picks, pick(floor), "<enter>"});
    EXPECT_EQ(boxOf(rising), "0,-50,30 18,650,330");
    EXPECT_EQ(boxOf(hanging), boxOf(rising));
    perform({"Per_Justify2", picks, pick(floor), "<enter>"});
    EXPECT_EQ(boxOf(rising), "0,-50,-300 18,650,0");
    EXPECT_EQ(boxOf(hanging), boxOf(rising));
    EXPECT_EQ(boxOf(shelf), boxAt(200));

    // A base that was selected too follows nothing.
    perform({"Per_Justify1", pick(rising) + ' ' + pick(floor), pick(floor), pick(floor)});
    EXPECT_EQ(boxOf(rising), "0,-50,30 18,650,330");
    EXPECT_EQ(boxOf(floor), boxAt(0, 30));
}

TEST_F(Arranging, AFaceGoesToItsDistanceFromAnother) {
    perform({"FaceFix", pick(floor), "Y", pick(shelf), "N", "N", "Y", "-380", "<enter>"});
    EXPECT_EQ(boxOf(shelf), "0,-20,200 600,380,218");
    perform(
        {"EdgeFaceFix", pick(floor), "N", "N", "N", "Y", pick(shelf), "N", "N", "N", "Y", "15", "<enter>"});
    EXPECT_EQ(boxOf(shelf), "15,-20,200 615,380,218");
    EXPECT_TRUE(
        perform({"EdgeFaceFix", pick(floor), "Y", pick(shelf), "N", "N", "Y"}).contains("兩面不平行"));
}

// A pointer's place is given in the system of the board.
TEST_F(Arranging, EveryMoveTakesAttachedThingsAndFollowersAndBuildsNothing) {
    const AcDbObjectId attached = vase(), follower = vase(), block = blockOf(shelf);
    perform({"AttachToBd", pick(attached), pick(shelf)});
    const QString board = pick(shelf), base = pick(floor), both = pick(follower) + ' ' + pick(attached);
    const std::pair<QStringList, AcGeVector3d> cases[] = {
        {{"ThickDrag", board, both, "N", "-20"}, kZ * -20},
        {{"ThickDrag", board, both, "Y", "35,70"}, kZ * 35},
        {{"DragXY", board, both, "700,100", "N", "100"}, kX * 100},
        {{"DragXY", board, both, "100,-1", "N", "100"}, kY * -100},
        {{"DragXY", board, both, "-1,100", "Y", "-40,70"}, kX * -40},
        {{"DragXY", board, both, "100,100", "-60,100"}, {-60, 100, 0}},
        {{"Adjust_InnerDist", board, base, "100", both}, kZ * -85},
        {{"Par_Justify3", board, base, both}, kZ * -130},
        {{"FaceFix", base, "Y", board, "Y", "10", both}, kY * -10},
    };
    AcGePoint3d at{0, 0, 200};
    for (const auto& [lines, way] : cases) {
        SCOPED_TRACE(lines.join(' ').toStdString());
        perform(lines);
        at += way;
        EXPECT_EQ(boxOf(shelf), text(at) + ' ' + text(at + AcGeVector3d{600, 400, 18}));
        EXPECT_EQ(boxOf(attached),
                  text(at + AcGeVector3d{50, 50, 18}) + ' ' + text(at + AcGeVector3d{50, 50, 100}));
        EXPECT_EQ(boxOf(follower), boxOf(attached));
    }
    EXPECT_EQ(boxOf(top), boxAt(630));
    EXPECT_EQ(blockOf(shelf), block);
}

TEST_F(Arranging, FollowersGoWithTheNamedBoardAndLeaveTheirCabinet) {
    const AcDbObjectId other = lyingAt(400);
    run(QStringList{"Adjust_InnerDist", pick(other) + ' ' + pick(shelf), pick(floor), "100", pick(top),
                    pick(shelf)}
            .join('\n'));
    EXPECT_EQ(boxOf(top), boxAt(560));
    EXPECT_EQ(boxOf(floor), boxAt(0, 30));

    systemParameters().Dist_Follow = false;
    perform({"Adjust_InnerDist", pick(shelf), pick(floor), "50"});
    EXPECT_EQ(boxOf(shelf), boxAt(80));
    systemParameters() = {};
}

TEST_F(Arranging, OnlyLooseThingsAreAttachedAndDetached) {
    const AcDbObjectId loose = vase();
    perform({"AttachToBd", pick(loose) + ' ' + pick(sideAt(0)), pick(shelf)});
    EXPECT_EQ(kiv_GetObjInBoardGroup(shelf), AcDbObjectIdArray{loose});
    EXPECT_EQ(drawing().groupsOf(loose).size(), 2u);
    perform({"DetachFromBd", pick(shelf)});
    perform({"DetachFromBd", pick(loose)});
    EXPECT_TRUE(drawing().groupsOf(loose).empty());
    EXPECT_EQ(drawing().groupsOf(shelf).size(), 2u);
}

} // namespace
