/*
 * Mills grooves into a board and puts mouldings on it through scripted commands, then measures
 * volumes and extents. A groove takes away the length of its path times the part of the cutter's
 * section that lies below the base point, and the expected numbers rest on that. The scripts name
 * entities by their place in the drawing, $1 from the start and $-1 from the end, so the order of
 * drawing matters. Most checks read the board back from its entity, so they cover what is stored
 * too.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/board_api.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "platform/editor/commands.h"
#include "platform/solids/solids.h"
#include "platform/solids/soundness.h"
#include "tests/kivadd/shell/drawing.h"
#include "tests/support/measures.h"

#include <gmock/gmock.h>

#include <numbers>

namespace {

struct MillCaves : Drawing {
    Board board;

    MillCaves() { startAnew(); }
    // The command added by edit holds a pointer to this fixture and must not outlive it.
    ~MillCaves() override { removeGroup("test"); }

    // $1 is the board, $2 the cutter: 6 wide and 10 high.
    void startAnew() {
        run("ERASE\nall\n");
        // The erased board's id has to go, or the rebuild would look for that entity. The board is
        // made before the cutter, which gives them the numbers $1 and $2.
        board.SetId({});
        board.SetValue(600, 400, 18, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
        EXPECT_TRUE(board.Rebuild());
        draw({{1000, 1000}, {1006, 1000}, {1006, 1010}, {1000, 1010}}, true);
    }

    static AcDbObjectId draw(const std::vector<AcGePoint2d>& points, bool closed,
                             const AcGeMatrix3d& place = {}) {
        auto line = std::make_unique<AcDbPolyline>();
        for (const AcGePoint2d& p : points)
            line->addVertex(p);
        line->closed = closed;
        // The points are flat, and place carries the finished line to a face of the board.
        line->transformBy(place);
        return AcDbDatabase::working().append(std::move(line));
    }

    // Other entities in the block are skipped, so the indexes count solids only: 0 is the board's
    // body and 1 the moulding.
    std::vector<const AcDb3dSolid*> solids() {
        std::vector<const AcDb3dSolid*> all;
        for (AcDbObjectId id : kiv_RetrieveBlock(board.id)) {
            if (AcDbObjectPointer<AcDb3dSolid> solid(id); solid)
                all.push_back(solid.get());
        }
        return all;
    }

    // Of the second solid, where the drawing shows it.
    AcDbExtents extentsOfMoulding() {
        AcDbExtents extents;
        // A copy, because the transformation to the drawing's coordinates would otherwise change
        // the solid inside the block.
        auto moulding = solids().at(1)->copy();
        AcDbObjectPointer<AcDbBlockReference> reference(board.id);
        auto& solid = static_cast<AcDb3dSolid&>(*moulding);
        EXPECT_TRUE(solid.transformBy(reference->blockTransform()) && solid.getGeomExtents(extents));
        return extents;
    }

    // Edits the mill cave whose path is the last line but one of the drawing.
    void edit(const QString& answers) {
        // A test may edit several times, so the former command is removed before it is added
        // again.
        removeGroup("test");
        addCommand("test", "EDITMILL", [this] {
            // Read anew, so that the edit starts from what the drawing stores and not from the
            // fixture's fields.
            Board read;
            if (read.FromObjectId(board.id))
                read.ModifyMillCave(0);
        });
        run("EDITMILL\n$-2\n" + answers + "\n[179] OK\n");
    }

    static size_t entities() { return AcDbDatabase::working().entities().size(); }
};

// Lifts a flat line to the upper face, as the board is 18 thick.
const AcGeMatrix3d kOnTop = AcGeMatrix3d::translation({0, 0, 18});
// Turns y into z, so a line drawn flat at y 9 runs along the edge face y = 0 at half the
// thickness.
const AcGeMatrix3d kOnEdge1 = AcGeMatrix3d::rotation(std::numbers::pi / 2, {1, 0, 0});

} // namespace

TEST_F(MillCaves, CutterRunsAlongThePath) {
    struct Case {
        const char* what;
        std::vector<AcGePoint2d> path;
        bool closed;
        AcGeMatrix3d place;
        // The cutter is 6 wide and its base point lies in the middle of its height of 10, so it
        // goes 5 deep and takes 30 for each unit of the path.
        double removed;
    };
    // Where the cutter passes twice, the volume counts once. The square of 4 is cleared to 4 + 3 +
    // 3 = 10 each way, with no core left. The path across itself is 400 * (1 + sqrt 2) long, less
    // the 6 x 6 x 5 where its diagonals cross. The way back over the same line adds nothing.
    const Case cases[] = {
        {"a straight groove", {{50, 50}, {550, 50}}, false, kOnTop, 500 * 30},
        {"round a corner", {{50, 50}, {550, 50}, {550, 350}}, false, kOnTop, 800 * 30},
        {"a frame", {{100, 100}, {500, 100}, {500, 300}, {100, 300}}, true, kOnTop, 1200 * 30},
        {"drawn above the board",
         {{50, 50}, {550, 50}},
         false,
         AcGeMatrix3d::translation({0, 0, 50}),
         500 * 30},
        {"in edge 1", {{50, 9}, {550, 9}}, false, kOnEdge1, 500 * 30},
        {"bends tighter than the cutter",
         {{100, 100}, {104, 100}, {104, 104}, {100, 104}},
         true,
         kOnTop,
         10 * 10 * 5},
        {"across itself",
         {{100, 100}, {300, 300}, {300, 100}, {100, 300}},
         true,
         kOnTop,
         400 * (1 + std::numbers::sqrt2) * 30 - 6 * 6 * 5},
        {"back the same way", {{100, 100}, {300, 100}, {100, 100}}, false, kOnTop, 200 * 30},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        draw(c.path, c.closed, c.place);
        run("MillCave\n$1\n$-1\n$2\n1003,1005\n"); // the point that runs on the face is in the cutter's
                                                   // middle
        EXPECT_EQ(entities(), 2u);
        // The first pass measures the new groove; the second measures it after the board was
        // turned, read and rebuilt from what it stores.
        for (int i = 0; i < 2; i++) {
            ASSERT_EQ(solids().size(), 1u);
            EXPECT_NEAR(solids()[0]->volume(), kWhole - c.removed, 1);
            // One radian about a slanting axis leaves no face along the axes of the drawing, so a
            // rebuild that ignored the board's own frame would show.
            AcDbObjectPointer<AcDbEntity>(board.id, AcDb::kForWrite)
                ->transformBy(AcGeMatrix3d::rotation(1, {1, 2, 3}, {50, 0, 0}));
            Board read;
            ASSERT_TRUE(read.FromObjectId(board.id));
            EXPECT_TRUE(read.HaveMillCave() && !read.HaveDecoLine());
            ASSERT_TRUE(read.Rebuild());
        }
        // Deleting the groove gives the volume back, but the path, which milling took out of the
        // drawing, doesn't return: only the board and the cutter remain.
        run("DelMillCave\n$1\nall\n");
        EXPECT_NEAR(solids()[0]->volume(), kWhole, 1e-3);
        EXPECT_EQ(entities(), 2u);
        startAnew();
    }
}

TEST_F(MillCaves, APathThatComesBackToItsStartIsClosed) {
    const char* const paths[] = {"100,100,18 200,100 200,200 100,200 100,100",
                                 "100,100,18 400,120 250,300 100,100",
                                 "100,100,18 300,100 Arc Second 350,150 300,200 Line 100,200 100,100"};
    // With each cutter goes the area that lies below its base point 0,0. Of the circle only the
    // lower half counts, 16 pi / 2 = 8 pi. The third is a rectangle of 10 x 3 with a half circle
    // of radius 5 under it, 30 + 12.5 pi.
    const std::pair<const char*, double> cutters[] = {
        {"CIRCLE 0,0 4", 8 * kPi},
        {"PLINE 0,-6 6,0 -6,0 Close", 36},
        {"PLINE 5,0 -5,0 -5,-3 Arc Second 0,-8 5,-3 Line Close", 30 + 12.5 * kPi},
        {"PLINE -3,0 -3,-5 3,-5 3,0 -3,0 <enter>", 30}}; // a section may come back too
    // Puts each word on a line of its own, as the answer to one prompt.
    const auto lines = [](QString words) { return words.replace(' ', '\n') + '\n'; };
    for (const QString path : paths) {
        for (const auto& [cutter, area] : cutters) {
            // The paths already end at their first point. Enter leaves them open there, and Close
            // adds a last segment without length; both must give the same groove.
            for (const char* end : {" <enter>", " Close"}) {
                SCOPED_TRACE(path.toStdString() + end + ", " + cutter);
                startAnew();
                run(lines(cutter) + lines("PLINE " + path + end));
                // Measured before milling, since the command takes the path out of the drawing.
                const double length =
                    AcDbObjectPointer<AcDbCurve>(AcDbDatabase::working().lastEntity())->length();
                // The cutter is $3 and the path $4, because startAnew has already drawn the board
                // and its usual cutter.
                run(lines("MillCave $1 $4 $3 0,0"));
                EXPECT_TRUE(isSound(*solids().at(0)));
                // The tolerance goes with the size, since an arc in the path is followed in chords
                // by default and comes out slightly short.
                EXPECT_NEAR(kWhole - solids()[0]->volume(), length * area, length * area * 0.002);
            }
        }
    }
}

// The section is 500 wide and 50 deep and runs down the middle of a board 400 wide and 18 thick,
// so it would take away everything. The board must stay whole, and the path must stay in the
// drawing on its own layer.
TEST_F(MillCaves, AGrooveThatLeavesNoCoreIsRefused) {
    const AcDbObjectId path = draw({{-10, 200}, {610, 200}}, false, kOnTop);
    EXPECT_TRUE(run("RECTANG\n2000,-50\n2500,0\nMillCave\n$1\n$3\n$4\n2250,0,0\n").contains("無法生成"));
    EXPECT_NEAR(solids().at(0)->volume(), kWhole, 1e-3);
    EXPECT_EQ(entities(), 4u);
    EXPECT_EQ(AcDbObjectPointer<AcDbEntity>(path)->layer(), "0");
}

TEST_F(MillCaves, MouldingStandsOnTheBoard) {
    draw({{50, 50}, {550, 50}}, false, kOnTop);
    // The base point is the corner of the section, so all of it lies above the face, from 18 to
    // 28, and on one side of the path, from 44 to 50.
    run("CreateDecoLine\n$1\n$3\n$2\n1000,1000\n");
    ASSERT_EQ(solids().size(), 2u);
    AcDbExtents extents;
    ASSERT_TRUE(solids()[1]->getGeomExtents(extents));
    EXPECT_TRUE(extents.minPoint.isEqualTo({50, 44, 18}, {1e-6, 0})); // to the right of the way
    EXPECT_TRUE(extents.maxPoint.isEqualTo({550, 50, 28}, {1e-6, 0}));
    // The fixture's board wasn't read again; it answers from the data on its entity.
    EXPECT_TRUE(board.HaveDecoLine() && !board.HaveMillCave());
    run("ToEraseDecoLines\n$1\nall\n");
    EXPECT_EQ(solids().size(), 1u);
}

// Mirroring swaps left and right of the path. A rebuild that merely put the section to the right
// again would set the moulding on the wrong side, so its extents must be the same before and
// after.
TEST_F(MillCaves, MouldingKeepsItsPlaceOnAMirroredBoard) {
    for (const char* command : {"PLINE\n50,50,18\n550,50\n<enter>", "RECTANG\n50,50,18\n550,350",
                                "CIRCLE\n200,150,18\n100", "ELLIPSE\n100,150,18\n500,150,18\n50"}) {
        SCOPED_TRACE(command);
        startAnew();
        run(QString(command) + "\nCreateDecoLine\n$1\n$3\n$2\n1000,1000\n");
        // The second mirror acts on the board as the first left it, so the board is tried with
        // both hands, and the slanting line turns it as well.
        for (const char* line : {"700,0\n700,100", "0,0\n100,30"}) {
            run(QString("MIRROR\n$1\n%1\nY\n").arg(line));
            const AcDbExtents mirrored = extentsOfMoulding();
            Board read;
            ASSERT_TRUE(read.FromObjectId(board.id) && read.Rebuild());
            const AcDbExtents rebuilt = extentsOfMoulding();
            EXPECT_TRUE(rebuilt.minPoint.isEqualTo(mirrored.minPoint, {1e-6, 0}));
            EXPECT_TRUE(rebuilt.maxPoint.isEqualTo(mirrored.maxPoint, {1e-6, 0}));
        }
    }
}

// The section has three sides and is left open. After the refusal all four entities are there, and
// the path is still on layer 0.
TEST_F(MillCaves, LinesStayWhereNothingIsMilled) {
    draw({{50, 50}, {550, 50}}, false, kOnTop);
    draw({{1000, 1000}, {1006, 1000}, {1006, 1010}}, false);
    EXPECT_TRUE(run("MillCave\n$1\n$3\n$4\n1003,1005\n").contains("截面線不封閉!"));
    EXPECT_EQ(entities(), 4u);
    EXPECT_EQ(AcDbObjectPointer<AcDbEntity>(AcDbDatabase::working().entities()[2])->layer(), "0");
    EXPECT_FALSE(board.HaveMillCave());
}

// The path runs at x 650, clear of a board that ends at 600. The second command uses $3 and $4
// again, which works only if the first took nothing from the drawing.
TEST_F(MillCaves, NothingIsMadeBesideTheBoard) {
    draw({{650, 50}, {650, 350}}, false, kOnTop);
    draw({{1000, 1000}, {1006, 1000}, {1006, 1010}, {1000, 1010}}, true);
    EXPECT_TRUE(run("MillCave\n$1\n$3\n$4\n1003,1005\n").contains("無法生成 銑槽"));
    EXPECT_TRUE(run("CreateDecoLine\n$1\n$3\n$4\n1003,1005\n").contains("無法生成 裝飾線"));
    EXPECT_EQ(entities(), 4u);
    EXPECT_FALSE(board.HaveMillCave() || board.HaveDecoLine());
}

TEST_F(MillCaves, SectionMayLieOnTheFace) {
    draw({{50, 9}, {550, 9}}, false, kOnEdge1);
    const AcDbObjectId section = draw({{200, 30}, {206, 30}, {206, 40}, {200, 40}}, true, kOnEdge1);
    // The section stands on the edge face as well, so its base point is given in space: 203,9 on
    // the flat drawing would be 203,0,9, and 203,35 is 203,0,35.
    run("MillCave\n$1\n$3\n$4\n203,0,35\n");
    EXPECT_NEAR(solids()[0]->volume(), kWhole - 15000, 1);
    // Unlike the path, the section isn't used up.
    EXPECT_FALSE(section.isErased());
}

TEST_F(MillCaves, OneCanBeEdited) {
    draw({{50, 200}, {550, 200}}, false, kOnTop);
    run("MillCave\n$1\n$3\n$2\n1000,1008\n");
    // The base point at 1008 leaves 8 of the section's height below it, so the groove is 8 deep.
    EXPECT_NEAR(solids()[0]->volume(), kWhole - 500 * 6 * 8, 1);
    const size_t before = entities();
    // Reads the board at each call and so sees what the last edit stored.
    auto groove = [this] {
        Board read;
        read.FromObjectId(board.id);
        return read.storedMillCaves().at(0);
    };
    edit("[179] 1054=左右方向 1056");
    EXPECT_FALSE(groove().leftRight);
    edit("[179] 1054=圓弧等分數 1056\n[180] 1136=5段 OK");
    EXPECT_EQ(groove().arcDivisions, 5);
    edit("[179] 1054=銑刀的基點 1056\n2000,1008\n2000,1005"); // dragged by 1000, then picked 3 lower
    EXPECT_EQ(groove().sectionBase.y, 1005);
    // Now 1005 is the base, so the depth falls from 8 to 5.
    EXPECT_NEAR(solids()[0]->volume(), kWhole - 500 * 6 * 5, 1);
    edit("[179] 1054=在板的哪一面 1056");
    EXPECT_FALSE(groove().onFront);
    edit("[179] 1054=軌跡線位置 1056\n0,100");
    // The lines that an edit lays out for picking must be gone again afterwards.
    EXPECT_EQ(entities(), before);
    EXPECT_NEAR(solids()[0]->volume(), kWhole - 500 * 6 * 5, 1);
    edit(""); // looked at only
    EXPECT_EQ(entities(), before);
    draw({{50, 300}, {350, 300}}, false); // another path, on the face where the groove is now
    // The first path left the drawing when it was milled, so the new one is $3, after the board
    // and the cutter. It is 300 long instead of 500.
    edit("[179] 1054=軌跡線 1056\n$3");
    EXPECT_NEAR(solids()[0]->volume(), kWhole - 300 * 6 * 5, 1);
}

TEST_F(MillCaves, OneGivesItsCutterToAnotherAndItsPathToTheDrawing) {
    draw({{50, 100}, {550, 100}}, false, kOnTop);
    draw({{50, 300}, {450, 300}}, false, kOnTop);
    // One command mills both paths, and each becomes a groove that can be edited by itself.
    run("MillCave\n$1\n$3 $4\n$2\n1003,1005\n");
    EXPECT_NEAR(kWhole - solids()[0]->volume(), (500 + 400) * 6 * 5, 1);
    draw({{2000, 1000}, {2010, 1000}, {2010, 1010}, {2000, 1010}}, true);
    // Only the second groove, 400 long, gets the new cutter, which is 10 wide and again 5 deep.
    edit("[179] 1054=銑刀 修改\n$3\n2005,1005");
    EXPECT_NEAR(kWhole - solids()[0]->volume(), 500 * 6 * 5 + 400 * 10 * 5, 1);
    // While editing, each groove shows its path and then its cutter, so $-4 belongs to the first
    // groove and $-2 to the second. Afterwards both are 10 wide.
    edit("[179] 1054=銑刀 復制\n$-4");
    EXPECT_NEAR(kWhole - solids()[0]->volume(), (500 + 400) * 10 * 5, 1);

    const auto extracted = [this](const QString& answers) {
        edit("[179] 1054=軌跡線 提取\n" + answers);
        AcDbExtents extents;
        AcDbObjectPointer<AcDbEntity>(AcDbDatabase::working().lastEntity())->getGeomExtents(extents);
        return extents.minPoint;
    };
    EXPECT_EQ(extracted("2"), AcGePoint3d(50, 300, 18));           // where it is
    // The path is 400 long, so with its middle at x 0 it begins at -200.
    EXPECT_EQ(extracted("1\n0,1000"), AcGePoint3d(-200, 1000, 0)); // flat, placed by its middle
    // The board, two cutters and the two extracted paths.
    EXPECT_EQ(entities(), 5u);
}

TEST_F(MillCaves, ABoardTakesTheGroovesOfAnother) {
    draw({{50, 100}, {550, 100}}, false, kOnTop);
    draw({{50, 300}, {450, 300}}, false, kOnTop);
    run("MillCave\n$1\n$3\n$2\n1003,1005\nCreateDecoLine\n$1\n$-1\n$2\n1000,1000\n");
    Board other;
    other.SetValue(600, 400, 18, {2000, 0, 0}, {2000, 1, 0}, {2000, 0, 1}, {2001, 0, 0});
    ASSERT_TRUE(other.Rebuild());
    Board read;
    ASSERT_TRUE(read.FromObjectId(board.id));
    std::vector<tagMillCaveData> caves;
    const size_t before = entities();
    kiv_GetMillCaveArray(read, caves);
    // Grooves and mouldings share one array in the order they were made, so the second is the
    // moulding on the path of 400.
    ASSERT_EQ(caves.size(), 2u);
    EXPECT_NEAR(caves[1].path.length(), 400, 1e-6);
    EXPECT_EQ(entities(), before);
    // The list of targets is empty, so the script picks the other board, which was drawn last.
    withAnswers("$-1", [this] {
        Board read;
        ASSERT_TRUE(read.FromObjectId(board.id));
        AcDbObjectIdArray targets;
        read.AttribCopy(targets, {"銑槽\t"});
    });
    // The helpers look at board.id, so this points them at the receiving board.
    board.id = other.id;
    ASSERT_EQ(solids().size(), 1u) << "the moulding came along";
    EXPECT_NEAR(kWhole - solids()[0]->volume(), 500 * 6 * 5, 1);
}

TEST_F(MillCaves, ArcsAreFollowedInStepsOrTruly) {
    constexpr double kRadius = 80, kSection = 30, pi = std::numbers::pi;
    run("CIRCLE\n200,200,18\n80\nMillCave\n$1\n$3\n$2\n1003,1005\n");
    // By default a circle becomes 12 chords of 2 * 80 * sin 15 degrees, about 41.4 each: 496.9 in
    // all instead of 502.7.
    EXPECT_NEAR(kWhole - solids()[0]->volume(), 12 * 2 * kRadius * std::sin(pi / 12) * kSection, 1);
    // With 0 divisions the true arc is followed.
    edit("[179] 1054=圓弧等分數 1056\n[180] 1136=0 OK");
    EXPECT_NEAR(kWhole - solids()[0]->volume(), 2 * pi * kRadius * kSection, 1);
}

TEST_F(MillCaves, OlderListsHoldGroovesOnly) {
    draw({{50, 50}, {550, 50}}, false, kOnTop);
    run("MillCave\n$1\n$3\n$2\n1003,1005\n");
    ResbufList list = AcDbObjectPointer<AcDbEntity>(board.id)->xData("BOARD_MILLCAVE");
    ASSERT_EQ(list.size(), 11u);
    // Without these two entries the list has the older form, which must still be read as a groove.
    list.erase(list.begin() + 1, list.begin() + 3); // the format mark and the kind
    AcDbObjectPointer<AcDbEntity>(board.id, AcDb::kForWrite)->setXData(list);
    EXPECT_TRUE(board.HaveMillCave());
    // Cuts the nine remaining entries to the first 2, then 3, up to 8. A list that breaks off
    // anywhere must count as no groove.
    for (size_t i = 2; i < list.size(); i++) {
        AcDbObjectPointer<AcDbEntity>(board.id, AcDb::kForWrite)->setXData({list.begin(), list.begin() + i});
        EXPECT_FALSE(board.HaveMillCave()) << i;
    }
}
