/*
 * Cuts holes into boards by running the drawing commands with scripted answers, then checks the
 * volume that is left, the number of entities and what a newly read board reports. A typical test
 * makes a board, draws a line, runs a command that picks both, and measures. Picks such as $1 or
 * $-1 go by the place in the drawing, so the order of drawing matters. Several tests read the
 * board again and rebuild it, to show that the hole is kept in the drawing and not just in memory.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/blocks/blocks.h"
#include "platform/drawing/blocks.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/solids/solids.h"
#include "platform/solids/soundness.h"
#include "tests/kivadd/shell/drawing.h"
#include "tests/support/entity_sizes.h"
#include "tests/support/measures.h"

#include <gmock/gmock.h>
#include <QLoggingCategory>

#include <numbers>

namespace {

struct Caves : Drawing {
    Board board;

    // 600 x 400 x 18 with its length along x and its width along `width`
    AcDbObjectId makeBoard(const AcGeVector3d& width = kY) {
        // Without an id Rebuild creates a new entity. The old id may belong to a board that the
        // test has erased in the meantime.
        board.SetId({});
        // The last two points give the directions of width and thickness. For a width along y the
        // thickness goes along x × y = z, from 0 to 18; for a width along z it goes along x × z =
        // -y, so an upright board fills y from -18 to 0.
        board.SetValue(600, 400, 18, {}, {1, 0, 0}, AcGePoint3d{} + width,
                       AcGePoint3d{} + kX.crossProduct(width));
        EXPECT_TRUE(board.Rebuild());
        return board.id;
    }

    static AcDbObjectId drawCircle(const AcGePoint3d& center, const AcGeVector3d& normal, double radius) {
        return AcDbDatabase::working().append(std::make_unique<AcDbCircle>(center, normal, radius));
    }

    static int countOn(AcDbObjectId part, const QString& layer) {
        int count = 0;
        for (AcDbObjectId id : kiv_RetrieveBlock(part))
            count += AcDbObjectPointer<AcDbEntity>(id)->layer() == layer;
        return count;
    }

    static size_t entities() { return AcDbDatabase::working().entities().size(); }
};

} // namespace

TEST_F(Caves, LineIsCutIntoTheFaceThatItLiesOn) {
    struct Case {
        const char* what;
        AcGeVector3d width;
        AcGePoint3d center;
        AcGeVector3d normal;
        const char* answer;
        // For a cut right through, this is the board's size along the normal: 18 from a face, but
        // 600 from edge 2, which looks along the length.
        double depth;
    };
    // A circle needn't lie on its face exactly. The one at z = 90 hangs 72 above the top and must
    // still cut 5 deep, and the one at z = 0 on the upright board has a normal that looks the way
    // of the edge at z = 400.
    const Case cases[] = {
        {"through the top", kY, {300, 200, 18}, kZ, "1137=on OK", 18},
        {"into the top", kY, {300, 200, 18}, kZ, "1137=off 1119=12 OK", 12},
        {"drawn above it", kY, {300, 200, 90}, kZ, "1137=off 1119=5 OK", 5},
        {"into the bottom", kY, {300, 200, 0}, -kZ, "1137=off 1119=12 OK", 12},
        {"through from the bottom", kY, {300, 200, 0}, -kZ, "1137=on OK", 18},
        {"into edge 1", kY, {300, 0, 9}, -kY, "1137=off 1119=12 OK", 12},
        {"through from edge 2", kY, {600, 200, 9}, kX, "1137=on OK", 600},
        {"upper edge of an upright board", kZ, {300, -9, 0}, kZ, "1137=off 1119=30 OK", 30},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        run("ERASE\nall\n");
        const AcDbObjectId id = makeBoard(c.width);
        // Counted before the circle is drawn: 1065=on has to erase it, so the number must be the
        // same afterwards.
        const size_t before = entities();
        drawCircle(c.center, c.normal, 5);
        run(QString("MakeCave\n$-2\n$-1\n[379] 1065=on %1\n").arg(c.answer));
        // A radius of 5 gives an area of 25π, so a hole 12 deep takes about 942.5 from 600 * 400 *
        // 18 = 4,320,000.
        const double left = kWhole - 25 * kPi * c.depth;
        EXPECT_NEAR(volumeOf(id), left, 1);
        EXPECT_EQ(entities(), before);

        // It stays with the board, wherever that goes.
        AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)
            ->transformBy(AcGeMatrix3d::rotation(1, {1, 2, 3}, {50, 0, 0}));
        // The first pass reads what the command stored and the rotation changed, the second what
        // the first Rebuild wrote back. An error that builds up with each rebuild shows in the
        // second.
        for (int i = 0; i < 2; i++) {
            Board read;
            ASSERT_TRUE(read.FromObjectId(id) && read.HaveCave());
            ASSERT_TRUE(read.Rebuild());
            EXPECT_NEAR(volumeOf(id), left, 1);
        }
        run("DelCave\n$-1\nall\n");
        EXPECT_NEAR(volumeOf(id), kWhole, 1e-3);
        EXPECT_FALSE(board.HaveCave());
        EXPECT_EQ(entities(), before);
        run("U\n");
        EXPECT_NEAR(volumeOf(id), left, 1);
    }
}

TEST_F(Caves, PickedLineStaysUnlessItIsToGo) {
    const AcDbObjectId id = makeBoard(), line = drawCircle({300, 200, 18}, kZ, 5);
    run("MakeCave\n$1\n$2\n[379] Cancel\n");
    EXPECT_FALSE(board.HaveCave());
    run("MakeCave\n$1\n$2\n[379] 1065=off 1137=on OK\n");
    // The fixture's board was not read again after the command, so HaveCave has to answer from the
    // drawing.
    EXPECT_TRUE(board.HaveCave());
    EXPECT_FALSE(line.isErased());
    EXPECT_EQ(entities(), 2u);
    // A second cave beside the first one, and a line of a kind that can't be one.
    drawCircle({100, 100, 18}, kZ, 5);
    AcDbDatabase::working().append(std::make_unique<AcDbLine>(AcGePoint3d{0, 0, 18}, AcGePoint3d{50, 0, 18}));
    // The board itself is picked again among the lines and must not be counted as left over: the
    // message names just the open line. Of the five entities' picks only the second circle is used
    // up, which leaves 3 in the drawing.
    const QString said = run("MakeCave\n$1\n$1 $3 $4\n[379] 1065=on 1137=on OK\n");
    EXPECT_TRUE(said.contains("\n有 1 條線沒有用上")) << said.toStdString();
    EXPECT_NEAR(volumeOf(id), kWhole - 2 * 25 * kPi * 18, 1);
    EXPECT_EQ(entities(), 3u);
}

TEST_F(Caves, LineDrawnFlatIsLaidOntoASlopingBoard) {
    const AcDbObjectId id = makeBoard({0, 0.6, 0.8}), line = drawCircle({1000, 1000, 0}, kZ, 50);
    for (const char* cancelled : {"<esc>", "300,200\n[379] Cancel"}) {
        run(QString("MakeCave\n$1\n$2\n%1\n").arg(cancelled));
        EXPECT_EQ(AcDbObjectPointer<AcDbCircle>(line)->center, AcGePoint3d(1000, 1000, 0)) << cancelled;
    }
    run("MakeCave\n$1\n$2\n300,150\n[379] 1065=off 1137=off 1119=10 OK\n");
    EXPECT_NEAR(volumeOf(id), kWhole - 2500 * kPi * 10, 1);
    // The point 300,150 counts along the board's length and width: 150 * (0, 0.6, 0.8) = (0, 90,
    // 120).
    EXPECT_TRUE(AcDbObjectPointer<AcDbCircle>(line)->center.isEqualTo({300, 90, 120}, {1e-6, 0}));

    // And the other way: the line of a hole is taken out, where it is or to be placed flat.
    const auto extracted = [&](const QString& answers) {
        withAnswers(answers, [&] {
            Board read;
            EXPECT_TRUE(read.FromObjectId(id));
            read.AttribExtract("開孔\t");
        });
        return AcDbObjectPointer<AcDbCircle>(AcDbDatabase::working().lastEntity())->center;
    };
    // On the face opposite to the circle that was picked: (300, 90, 120) + 18 * (0, -0.8, 0.6) =
    // (300, 75.6, 130.8).
    EXPECT_TRUE(extracted("2").isEqualTo({300, 75.6, 130.8}, {1e-6, 0}));
    EXPECT_TRUE(extracted("1\n0,1000").isEqualTo({0, 1000, 0}, {1e-6, 0}));
}

// What somebody drew in a hurry is closed; what encloses nothing or misses the board cuts nothing, and stays.
TEST_F(Caves, ALineThatCutsNothingStaysAndIsNamed) {
    const auto draw = [](std::vector<AcGePoint2d> points) {
        auto line = std::make_unique<AcDbPolyline>();
        for (const AcGePoint2d& point : points)
            line->addVertex(point);
        line->elevation = 18;
        return AcDbDatabase::working().append(std::move(line));
    };
    const AcDbObjectId id = makeBoard();
    // The first outline lacks its fourth side and is a square of 100 * 100 once closed. The second
    // crosses itself in the middle; its two triangles of 2500 each run round in opposite ways, so
    // their areas cancel out.
    const AcDbObjectId open = draw({{100, 100}, {200, 100}, {200, 200}, {100, 200}}),
                       crossing = draw({{300, 100}, {400, 200}, {400, 100}, {300, 200}, {300, 100}}),
                       beside = drawCircle({300, -500, 9}, -kY, 50);
    AcDbObjectPointer<AcDbCircle>(beside, AcDb::kForWrite)->center.x = 900;
    const QString said = run("MakeCave\n$1\n$2 $3 $4\n[379] 1065=on 1137=on 1036=on OK\n");
    EXPECT_TRUE(said.contains("2 條基線沒有圍成區域，或不在板上")) << said.toStdString();
    EXPECT_NEAR(volumeOf(id), kWhole - 100 * 100 * 18, 1);
    EXPECT_TRUE(open.isErased());
    EXPECT_FALSE(crossing.isErased());
    EXPECT_FALSE(beside.isErased());

    // Neither does such a line take the place of a good one.
    EXPECT_TRUE(withAnswers("$-1\n[379] 1038=on OK\n$2", [&] {
                    Board read;
                    EXPECT_TRUE(read.FromObjectId(id));
                    read.ModifyCave();
                }).contains("1 條基線"));
    EXPECT_NEAR(volumeOf(id), kWhole - 100 * 100 * 18, 1);
}

// Others draw screw holes as blocks.
TEST_F(Caves, HolesThatAreStillInBlocksAreNamed) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    // Wraps an entity in a block of its own and returns the reference without adding it to the
    // drawing, so that it can be wrapped once more for a hole two levels deep.
    const auto show = [&](std::unique_ptr<AcDbEntity> entity) {
        const AcDbObjectId block = drawing.addBlock("*U");
        AcDbObjectPointer<AcDbBlockTableRecord>(block, AcDb::kForWrite)->append(std::move(entity));
        return std::make_unique<AcDbBlockReference>(block, AcGePoint3d{100, 100, 18});
    };
    const auto hole = [] { return std::make_unique<AcDbCircle>(AcGePoint3d{}, kZ, 5); };
    makeBoard();
    drawCircle({300, 200, 18}, kZ, 5);
    drawing.append(show(std::make_unique<AcDbLine>(AcGePoint3d{}, AcGePoint3d{50, 0}))); // a mark
    // Nobody is to take furniture of the library apart, nor a plan that shows it.
    auto plan = show(show(hole()));
    for (AcDbObjectId sink : {AcDbObjectPointer<AcDbBlockTableRecord>(plan->block)->entities().front(),
                              drawing.append(show(hole()))})
        kiv_WriteLibDwgXdata(sink, {"DWGNAME|sink"});
    drawing.append(std::move(plan));
    // Nor what has a body: a hob or a kitchen's cabinet, with its outline for the plan.
    auto hob = show(hole());
    auto body = std::make_unique<AcDb3dSolid>();
    ASSERT_TRUE(body->createBox(10, 10, 10));
    AcDbObjectPointer<AcDbBlockTableRecord>(hob->block, AcDb::kForWrite)->append(std::move(body));
    drawing.append(std::move(hob));
    EXPECT_FALSE(run("MakeCave\n$1\nall\n[379] Cancel\n").contains("沒有用上"));
    drawing.append(show(hole()));
    drawing.append(show(show(hole())));
    // The cancelled command changed nothing, so the same things are picked again. Just the two new
    // blocks may be counted, the second although its circle is two levels deep.
    EXPECT_TRUE(run("MakeCave\n$1\nall\n[379] Cancel\n").contains("\n有 2 個圖塊沒有用上"));
}

TEST_F(Caves, AHoleIsNotCopiedBesideASmallerBoard) {
    makeBoard();
    drawCircle({100, 100, 18}, kZ, 50);
    drawCircle({500, 100, 18}, kZ, 50);
    // With both circles erased the board is $1 and its copy $2. The copy is shortened to 300 and
    // its holes are deleted, so there is room on it for the hole at x = 100 but not for the one at
    // x = 500.
    run("MakeCave\n$1\n$2 $3\n[379] 1065=on 1137=on OK\nCOPY\n$1\n0,0\n0,1000\n"
        "ATTEDIT\n$2\n<enter>\n[179] 1054=長(L) 修改\n[244] 1011=300 OK\n[179] OK\nDelCave\n$2\nall\n");
    const QString said = run("ATTEDIT\n$1\n<enter>\n[179] 1054=開孔 復制\n$2\n[179] OK\n");
    EXPECT_EQ(said.count("有孔槽不在板上，沒有復制。"), 1) << said.toStdString();
    EXPECT_NEAR(volumeOf(AcDbDatabase::working().lastEntity()), (300 * 400 - 2500 * kPi) * 18, 1);
}

TEST_F(Caves, ALineBesideAStandingBoardIsLaidOntoIt) {
    const AcDbObjectId id = makeBoard(kZ);
    // Seen from above, the board covers y from -18 to 0. At y = -500 the circle is not over its
    // upper edge, so a point is asked for and the circle goes onto the large face.
    drawCircle({300, -500, 0}, kZ, 50);
    run("MakeCave\n$1\n$2\n300,200\n[379] 1065=on 1137=on 1036=on OK\n");
    EXPECT_NEAR(volumeOf(id), kWhole - 2500 * kPi * 18, 1);

    // A shorter board leaves the pane in its hole out, and shows it again when it grows.
    EXPECT_EQ(countOn(id, "玻璃"), 1);
    // At a length of 200 the hole, from x = 250 to 350, lies off the board. Each pass reads the
    // board anew, so the pane can come back at 600 only if the stored hole outlives the short
    // state.
    for (const auto& [length, panes] : {std::pair(200, 0), {600, 1}}) {
        Board read;
        ASSERT_TRUE(read.FromObjectId(id));
        read.SetDimension(length, 400, 18);
        ASSERT_TRUE(read.Rebuild());
        EXPECT_EQ(countOn(id, "玻璃"), panes) << length;
    }
}

TEST_F(Caves, NewBoardKeepsThemOnEveryRebuild) {
    tagBDCaveData cave;
    cave.line = {ArcShape{{300, 200, 18}, kZ, 5}};
    cave.through = true;
    cave.dirPoint = {0, 0, 1};
    // Set before there is an entity, so the board has to hold the caves until Rebuild in makeBoard
    // stores them.
    board.editCaves() = {cave};
    makeBoard();
    EXPECT_EQ(entities(), 1u);
    for (double thickness : {18, 25}) {
        board.SetDimension(600, 400, thickness);
        ASSERT_TRUE(board.Rebuild());
        EXPECT_NEAR(volumeOf(board.id), (240000 - 25 * kPi) * thickness, 1);
    }
}

TEST_F(Caves, NearestOfTwoFacesWithOneDirection) {
    // An L: two edges face the right.
    tagBoardStyleData data;
    data.random.SetValue(AcDbDatabase::working().append(std::make_unique<AcDbPolyline>(
                             std::vector<AcDbPolyline::Vertex>{
                                 {{0, 0}}, {{600, 0}}, {{600, 200}}, {{300, 200}}, {{300, 400}}, {{0, 400}}},
                             true)),
                         false);
    board.SetBdStyle(Kiv::Board_Style::Random, data);
    const AcDbObjectId id = makeBoard();
    // On the inner edge at x = 300, which reaches from y = 200 to 400. The outer edge at x = 600
    // ends at y = 200, so a cut from there would meet no wood and leave the volume at 180,000 *
    // 18.
    drawCircle({300, 300, 9}, kX, 5);
    run("MakeCave\n$2\n$3\n[379] 1065=on 1137=off 1119=12 OK\n");
    EXPECT_NEAR(volumeOf(id), 180000 * 18 - 25 * kPi * 12, 1);
}

TEST_F(Caves, GlassIsShownInside) {
    const AcDbObjectId id = makeBoard();
    drawCircle({300, 200, 18}, kZ, 50);
    AcDbDatabase::working().append(std::make_unique<AcDbPolyline>(
        std::vector<AcDbPolyline::Vertex>{{{50, 50}}, {{150, 50}}, {{150, 100}}, {{50, 100}}}, true));
    run("MakeCave\n$1\n$2 $3\n[379] 1036=on 1137=on OK\n");
    EXPECT_EQ(countOn(id, "玻璃"), 2);
    EXPECT_EQ(countOn(id, "玻璃示意線"), 3 + 3 + 1); // a round pane has no outline of its own
    for (AcDbObjectId inside : kiv_RetrieveBlock(id)) {
        AcDbExtents extents;
        AcDbObjectPointer<AcDbRegion> pane(inside);
        if (pane && pane->getGeomExtents(extents)) {
            EXPECT_NEAR(extents.minPoint.z, 9, 1e-6);
        }
    }
    board.FromObjectId(id);
    ASSERT_TRUE(board.Rebuild());
    EXPECT_EQ(countOn(id, "玻璃示意線"), 7);
}

TEST_F(Caves, DamagedRecordsAreLeftOut) {
    const AcDbObjectId id = makeBoard();
    drawCircle({300, 200, 18}, kZ, 5);
    run("MakeCave\n$1\n$2\n[379] 1065=on 1137=on OK\n");
    const ResbufList whole = AcDbObjectPointer<AcDbEntity>(id)->xData("BOARD_CAVE");
    ASSERT_EQ(whole.size(), 11u);
    const size_t before = entities();
    auto cavesOf = [&](const ResbufList& list) {
        AcDbObjectPointer<AcDbEntity>(id, AcDb::kForWrite)->setXData(list);
        Board read;
        read.FromObjectId(id);
        return read.storedCaves().size();
    };
    // The undamaged list goes first. It shows that writing and reading back works, so a 0 further
    // down comes from the damage.
    EXPECT_EQ(cavesOf(whole), 1u);
    for (size_t i = 2; i < whole.size(); i++)
        EXPECT_EQ(cavesOf({whole.begin(), whole.begin() + i}), 0u) << i;
    for (int place : {0, -1, 3, 1000}) {
        ResbufList list = whole;
        list[1] = {XCode::Short, place};
        EXPECT_EQ(cavesOf(list), 0u) << place;
    }
    EXPECT_EQ(entities(), before);
}

TEST_F(Caves, OneIsChangedWhenItsLineIsPicked) {
    const struct {
        const char* answers;
        // The volume missing afterwards. The hole starts out 12 deep, about 942.5, which a
        // cancelled or mistaken pick must leave. The move from x = 305 to 605 takes the centre
        // from 300 to 600, the end of the board, so half of the circle cuts.
        double cut;
    } cases[] = {
        {"$-1\n[379] 1119=6 OK", 25 * kPi * 6},
        {"$-1\n[379] 1137=on OK", 25 * kPi * 18},
        {"$-1\n[379] 1035=off 1119=4 OK", 25 * kPi * 4},                   // from the other face
        {"$-1 @305,200,18\n[379] 1037=on OK\n605,200", 25 * kPi * 12 / 2}, // moved halfway over the edge
        {"$-1\n[379] 1038=on OK\n$1", 20 * 30 * 12}, // the rectangle in place of the circle
        {"$-1\n[379] 1065=on OK", 0},
        {"$-1\n[379] 1119=6 Cancel", 25 * kPi * 12},
        {"$1", 25 * kPi * 12}, // no line of a hole
        {"<esc>", 25 * kPi * 12},
    };
    for (const auto& c : cases) {
        run("ERASE\nall\nRECTANG\n0,1000\n20,1030\n");
        const AcDbObjectId id = makeBoard();
        drawCircle({300, 200, 18}, kZ, 5);
        run("MakeCave\n$-2\n$-1\n[379] 1137=off 1119=12 1065=on OK\n");
        ASSERT_TRUE(board.FromObjectId(id));
        withAnswers(c.answers, [this] { board.ModifyCave(); });
        EXPECT_NEAR(volumeOf(id), kWhole - c.cut, 0.01) << c.answers;
        // ModifyCave has to show the line of the hole for picking, as the circle itself is erased.
        // Afterwards just the rectangle and the board may be left, and the board must be visible
        // again.
        EXPECT_EQ(entities(), 2) << c.answers;
        EXPECT_EQ(board.visibility(), AcDb::kVisible) << c.answers;
    }
}

TEST_F(Caves, AHoleInABentEdgeIsOpenToTheAir) {
    for (const auto style : {Kiv::Board_Style::Circle, Kiv::Board_Style::Ellipse}) {
        run("ERASE\nall\n");
        board.SetBdStyle(style, {});
        const AcDbObjectId id = makeBoard();
        const double whole = volumeOf(id);
        drawCircle({300, 0, 9}, -kY, 4);
        run("MakeCave\n$1\n$2\n[379] 1137=off 1119=30 OK\n");
        for (int i = 0; i < 2; i++) {
            AcDbExtents line;
            AcDbObjectPointer<AcDbEntity>(kiv_RetrieveBlock(id).back())->getGeomExtents(line);
            EXPECT_NEAR(line.minPoint.y, 0, 1e-6);
            // The bent edge falls away from the flat circle, so slightly less than 16π * 30, about
            // 1508, is cut. The tolerance of 15 allows for that.
            EXPECT_NEAR(whole - volumeOf(id), kPi * 4 * 4 * 30, 15);
            Board read;
            ASSERT_TRUE(read.FromObjectId(id) && read.Rebuild());
        }
    }
}

TEST_F(Caves, ACutThatTheModellerGetsWrongIsRefused) {
    board.sealEdge.segments.assign(1, {});
    tagOneSegEdgeData& band = board.sealEdge.segments[0];
    band.kind = kSealOneRound;
    band.from = band.to = 0;
    const AcDbObjectId id = makeBoard();
    const double whole = volumeOf(id);
    // The oval just touches the outside of the band.
    const QString printed =
        run("ELLIPSE\n100,50,18\n500,50,18\n50\nMakeCave\n$1\n$2\n[379] 1137=off 1119=10 OK\n");
    // Either outcome will do as long as it is told: a refused cut leaves the volume exactly as it
    // was and says so, and a cut that was made gives no such message.
    EXPECT_EQ(volumeOf(id) == whole, printed.contains("無法生成"));
    for (AcDbObjectId member : kiv_RetrieveBlock(id)) {
        const AcDbObjectPointer<AcDb3dSolid> solid(member);
        EXPECT_TRUE(!solid || isSound(*solid));
    }
}

TEST_F(Caves, TheLogTellsWhyAHoleIsMissing) {
    // Static because Qt takes a plain function pointer as its handler, so the lambda can't capture
    // a local list.
    static QStringList logged;
    logged.clear();
    const auto former = qInstallMessageHandler(
        [](QtMsgType, const QMessageLogContext&, const QString& text) { logged << text; });
    for (const bool wanted : {false, true}) {
        QLoggingCategory::setFilterRules(wanted ? "kiv.parts=true" : "");
        tagBDCaveData cave;
        cave.dirPoint = {1, 1, 0}; // no face looks that way
        board.editCaves() = {cave};
        makeBoard();
        // As a number, wanted is 0 or 1: no message by default, and one when the category is on.
        // makeBoard expects Rebuild to succeed both times, so a hole without a face doesn't spoil
        // the board.
        EXPECT_EQ(logged.size(), wanted);
    }
    QLoggingCategory::setFilterRules("");
    qInstallMessageHandler(former);
    EXPECT_TRUE(logged.join("").contains("loses a hole"));
}
