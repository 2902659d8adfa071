#include "kivadd/model/board/resize.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "tests/kivedit/tools/placed_cabinet.h"

namespace {

struct ExplodedView : PlacedCabinet {
    // The question about hole marks comes only until something has been taken apart.
    static std::string pullApart(const QString& parts, const QString& grouped = "yes") {
        return printed("Assemble\nall\n" +
                       QString(std::exchange(asksForMarks, false) ? "[message] no\n" : "") + parts +
                       "\n[message] " + grouped);
    }

    // In the cabinet's own coordinates.
    static std::string middles() {
        return ofBoards([](Board& board) {
            const AcGePoint3d p = place().inverse() * board.middle();
            return QString("%1,%2,%3").arg(qRound(p.x)).arg(qRound(p.y)).arg(qRound(p.z));
        });
    }

    static inline bool asksForMarks = true;
};

TEST_F(ExplodedView, ACancelLeavesNoRecordAndNoMarks) {
    join(3, 1);
    addDoor();
    run("openBd\n$-1\n-60\n<enter>");
    const std::string before = middles();
    const size_t entities = drawing().entities().size();
    run("Assemble\nall\n" + QString(asksForMarks ? "[message] yes\n" : "") + "<esc>");
    EXPECT_EQ(middles(), before);
    EXPECT_EQ(drawing().entities().size(), entities);
    EXPECT_TRUE(drawing().entitiesWithXData("ASSEMBLE").empty());
    expectNothingLeftOver();
}

constexpr char kTogether[] = "9,150,300 791,150,300 400,150,9 400,150,591";

TEST_F(ExplodedView, ACabinetIsPulledApartTwiceAndPutBack) {
    addBoard("中板", {}, 300, 564, {400, 0, 18}, kY, kZ); // the centre lies in its plane
    const std::string together = middles();
    const AcDbObjectIdArray blocks = drawing().blocks();
    pullApart("all");
    const std::string apart = "-191,150,300 991,150,300 400,150,-191 400,150,791 609,150,300";
    EXPECT_EQ(middles(), apart);
    EXPECT_EQ(drawing().blocks(), blocks);
    expectNothingLeftOver();
    pullApart("$1");
    run("U");
    EXPECT_EQ(middles(), apart);
    run("REDO");
    EXPECT_EQ(middles(), "-391,150,300 1191,150,300 400,150,-391 400,150,991 609,150,300");
    saveAndOpen();
    run("AsmRestore\nall");
    EXPECT_EQ(middles(), together);
    EXPECT_TRUE(drawing().entitiesWithXData("ASSEMBLE").empty());
    expectNothingLeftOver();
}

// Where boards belong doesn't depend on which corner they have by now, nor on the cabinet that they left.
TEST_F(ExplodedView, BoardsThatWereChangedOrCopiedWhileApartGoBackToo) {
    pullApart("all");
    const QString singly = "SETVAR\npickstyle\n0\n"; // the new board switches groups on again
    run("UCS\nW\n" + singly + "COPY\n$3\n0,0\n0,0,1000");
    // 100 are cut off at the origin of the left side, and the bottom is sawn through at 400.
    const auto side = openAs<Board>(entity(1));
    rebuildWith(*side, {{&FurnitureBoard::L, &FurnitureBoard::p1, 200, 1}});
    const AcDbObjectId saw = addBoard("鋸", {}, 700, 2000, {392, -200, -1000}, kY, kZ);
    run(singly + "BoardBreak\n$3\n$#" + saw.handle() + "\n0\nERASE\n$#" + saw.handle() +
        "\nSETVAR\npickstyle\n1");
    run("AsmRestore\nall");
    EXPECT_EQ(middles(), "9,200,300 791,150,300 596,150,9 400,150,591 400,150,1009 205,150,9");
    EXPECT_TRUE(drawing().entitiesWithXData("ASSEMBLE").empty());
}

TEST_F(ExplodedView, ADoorIsShutFirstAndGroupedBoardsMayStay) {
    addDoor();
    run("openBd\n$5\n-60\n<enter>\nHideBoard\n$4");
    EXPECT_THAT(pullApart("all", "no"), HasSubstr("有板還被隱藏!"));
    EXPECT_EQ(middles(), kTogether + std::string(" 400,-209,300"));
    run("openBd\n$5\n-60\n<enter>\nAsmRestore\nall");
    EXPECT_EQ(middles(), kTogether + std::string(" 400,-9,300"));
}

TEST_F(ExplodedView, ShuttingADoorPutsNoCopyOfTheRoomIntoTheHistory) {
    const AcDbObjectId door = addDoor(), room = kiv_MakeKivGroup(drawing().entities(), "房間", false);
    run("openBd\n$5\n-60\n<enter>");
    AcDbObjectIdArray touched;
    drawing().onChanged = [&](const AcDbObjectIdArray& changed) { touched = changed; };
    run("AsmRestore\nall");
    drawing().onChanged = {};
    EXPECT_EQ(middles(), kTogether + std::string(" 400,-9,300"));
    EXPECT_THAT(touched, testing::AllOf(testing::Contains(door), Not(testing::Contains(room))));
}

TEST_F(ExplodedView, AShelfStays) {
    addBoard("背板", {}, 800, 600, {0, 318, 0}, kX, kZ);
    run("shelf\n$1\n$2\n$5\n[橫擱板] 以基准板定位 OK\n$3\n100");
    const AcGePoint3d before = openAs<Board>(entity(6))->middle();
    pullApart("all");
    EXPECT_THAT(middles(), HasSubstr(" 400,509,300 "));
    EXPECT_EQ(openAs<Board>(entity(6))->middle(), before);
}

} // namespace
