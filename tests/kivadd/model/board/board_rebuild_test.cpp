// Whole boards in the drawing: what their block shows, wherever they lie, and what happens when it can't be
// made.

#include "kivadd/model/board/board.h"
#include "platform/solids/solids.h"

#include "tests/kivadd/model/bodies.h"
#include "tests/kivadd/model/model_drawing.h"

#include <numbers>
#include <numeric>

using enum Kiv::Board_Style;

namespace {

struct BoardRebuild : ModelDrawing {
    Board board;

    BoardRebuild() { board.SetValue(600, 400, 18, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}); }

    static QStringList layersOf(AcDbObjectId part) {
        QStringList layers;
        for (AcDbObjectId id : blockOf(part))
            layers << AcDbObjectPointer<AcDbEntity>(id)->layer();
        return layers;
    }

    static AcDbObjectIdArray blockOf(AcDbObjectId part) {
        AcDbObjectPointer<AcDbBlockReference> reference(part);
        return AcDbObjectPointer<AcDbBlockTableRecord>(reference->block)->entities();
    }

    static std::vector<double> volumes(AcDbObjectId part) {
        std::vector<double> all;
        for (AcDbObjectId id : blockOf(part)) {
            if (AcDbObjectPointer<AcDb3dSolid> solid(id); solid)
                all.push_back(solid->volume());
        }
        return all;
    }

    // Of the solids, as the reference shows them.
    static AcDbExtents solidExtents(AcDbObjectId part) {
        AcDbExtents all, one;
        for (AcDbObjectId id : blockOf(part)) {
            if (AcDbObjectPointer<AcDb3dSolid> solid(id); solid && solid->getGeomExtents(one))
                all.addExt(one);
        }
        return all;
    }

    // With strips.
    static void band(Board& board, std::initializer_list<std::pair<int, int>> runs, double width) {
        board.sealEdge.segments.clear();
        for (auto [from, to] : runs) {
            tagOneSegEdgeData& segment = board.sealEdge.segments.emplace_back();
            segment.kind = kSealStrip;
            segment.from = from;
            segment.to = to;
            segment.styles.style6.width = width;
        }
    }

    AcDbObjectId drawRectangle(double x, double y, double length, double width) {
        return drawing().append(std::make_unique<AcDbPolyline>(
            std::vector<AcDbPolyline::Vertex>{
                {{x, y}}, {{x + length, y}}, {{x + length, y + width}}, {{x, y + width}}},
            true));
    }
};

} // namespace

TEST_F(BoardRebuild, EveryStyleGivesItsBoard) {
    const double pi = std::numbers::pi;
    struct Case {
        Kiv::Board_Style style;
        double area, L, W;
    };
    for (auto [style, area, L, W] :
         {Case{Rectangle, 240000, 600, 400}, Case{Circle, 90000 * pi, 600, 600},
          Case{Ellipse, 60000 * pi, 600, 400}, Case{FilletRect, 240000 - 400 * (4 - pi), 600, 400},
          Case{PillarSide, 240000 - 360 * 104 + 200 * (4 - pi), 600, 400}}) {
        SCOPED_TRACE(int(style));
        Board made;
        made.SetValue(600, 400, 18, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
        made.SetBdStyle(style, {});
        ASSERT_TRUE(made.Rebuild());
        EXPECT_THAT(volumes(made.id), testing::ElementsAre(testing::DoubleNear(area * 18, 100)));
        EXPECT_EQ(made.L, L);
        EXPECT_EQ(made.W, W);
        Board read;
        ASSERT_TRUE(read.FromObjectId(made.id));
        EXPECT_EQ(read.style, style);
        EXPECT_EQ(read.W, W);
    }
}

TEST_F(BoardRebuild, BandsBelongToTheSize) {
    const double rounding = 400 * (4 - std::numbers::pi);
    struct Case {
        const char* what;
        Kiv::Board_Style style;
        int corners; // one band from each to the next, or 0 for one all round
        double lost; // area at rounded corners
    };
    // Bands that meet at a square corner both reach the end of the board.
    for (auto [what, style, corners, lost] :
         {Case{"rectangle", Rectangle, 0, 0}, Case{"rounded", FilletRect, 0, rounding},
          Case{"rectangle, four bands", Rectangle, 1, -4 * 2 * 2},
          Case{"rounded, four bands", FilletRect, 2, rounding}}) {
        SCOPED_TRACE(what);
        board.style = style;
        board.sealEdge.segments.clear();
        for (int i = 0; i < (corners ? 4 : 1); i++) {
            tagOneSegEdgeData segment;
            segment.kind = kSealStrip;
            segment.from = i * corners;
            segment.to = (i + 1) % 4 * corners;
            board.sealEdge.segments.push_back(segment);
        }
        ASSERT_TRUE(board.Rebuild());
        const std::vector<double> parts = volumes(board.id);
        ASSERT_EQ(parts.size(), corners ? 5u : 2u);
        EXPECT_NEAR(std::accumulate(parts.begin(), parts.end(), 0.0), (240000 - lost) * 18, 1);
        const AcDbExtents extents = solidExtents(board.id);
        EXPECT_EQ(extents.minPoint, AcGePoint3d(0, 0, 0));
        EXPECT_EQ(extents.maxPoint, AcGePoint3d(600, 400, 18));
    }
}

// Round a rectangle, a strip at the distance x from the core is longer than its outline by 8x.
TEST_F(BoardRebuild, EveryProfileRunsRoundTheBoard) {
    const AcDbObjectId drawn = drawRectangle(2000, 0, 5, 9);
    const size_t entities = drawing().entities().size();
    for (int kind = kSealOneRound; kind <= kSealCustom; kind++) {
        SCOPED_TRACE(kind);
        tagOneSegEdgeData segment;
        segment.kind = kind;
        segment.styles.style7.SetOldEdgeId(drawn, false);
        board.SetId({});
        board.sealEdge.segments = {segment};
        ASSERT_TRUE(board.Rebuild());

        double width = 0, area = 0, moment = 0;
        segment.Profile()->GetSealWidth(18, width);
        const std::vector<AcGePoint3d> section = segment.Profile()->GetEdgeLinePtr(18, 1)->points(200);
        for (size_t i = 1; i < section.size(); i++) {
            const AcGePoint3d &p = section[i - 1], &q = section[i];
            const double cross = p.x * q.y - q.x * p.y;
            area += cross / 2;
            moment -= cross * (p.x + q.x) / 6;
        }
        const double length = 2 * (600 + 400 - 4 * width);
        const std::vector<double> parts = volumes(board.id);
        ASSERT_EQ(parts.size(), 2u);
        EXPECT_NEAR(parts[0], (600 - 2 * width) * (400 - 2 * width) * 18, 1);
        EXPECT_NEAR(parts[1], std::abs(length * area + 8 * moment), 30);

        // The drawn one lives on in the board.
        ASSERT_TRUE(board.Rebuild());
        EXPECT_NEAR(volumes(board.id)[1], parts[1], 1e-3);
    }
    EXPECT_EQ(drawing().entities().size(), entities + 7);
}

TEST_F(BoardRebuild, StandsWhereItsFrameIs) {
    board.SetValue(600, 400, 18, {100, 0, 50}, {100, 0, 51}, {100, 1, 50}, {99, 0, 50});
    ASSERT_TRUE(board.Rebuild());
    EXPECT_EQ(solidExtents(board.id).minPoint, AcGePoint3d(82, 0, 50));
    EXPECT_EQ(solidExtents(board.id).maxPoint, AcGePoint3d(100, 400, 650));

    // The user turns it; the next rebuild leaves it there.
    transform(board.id, AcGeMatrix3d::rotation(std::numbers::pi / 2, {0, 0, 1}));
    Board moved;
    ASSERT_TRUE(moved.FromObjectId(board.id));
    ASSERT_TRUE(moved.Rebuild());
    EXPECT_TRUE(solidExtents(board.id).minPoint.isEqualTo({-400, 82, 50}, {1e-6, 0}));
    EXPECT_TRUE(solidExtents(board.id).maxPoint.isEqualTo({0, 100, 650}, {1e-6, 0}));
    EXPECT_EQ(drawing().groupsOf(board.id).size(), 1u);
}

TEST_F(BoardRebuild, KeepsItsShapeWhereverTheUserPutsIt) {
    tagBoardStyleData data;
    data.random.SetValue(drawRectangle(1000, 500, 300, 200), false);
    data.randomSect.SetValue(drawRectangle(2000, 0, 300, 30), false);
    for (auto [style, profile] : {std::pair(Rectangle, kSealDuckBill), std::pair(Random, kSealTriangle),
                                  std::pair(RandomSect, kSealNone)}) {
        for (const auto& [name, matrix] : userTransformations()) {
            SCOPED_TRACE(testing::Message() << int(style) << ' ' << name);
            Board made;
            made.SetValue(600, 400, 18, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
            made.SetBdStyle(style, data);
            made.sealEdge.segments.resize(1);
            made.sealEdge.segments[0] = {};
            made.sealEdge.segments[0].kind = profile;
            ASSERT_TRUE(made.Rebuild());
            transform(made.id, matrix);
            const Body before(made.id);
            ASSERT_TRUE(made.FromObjectId(made.id));
            ASSERT_TRUE(made.Rebuild());
            expectSame(Body(made.id), before);
        }
    }
}

TEST_F(BoardRebuild, MarksAreDrawnBesideTheBoard) {
    board.SetTMarkState(true);
    board.SetTMarkData({300, 200, 0, 150, true});
    ASSERT_TRUE(board.Rebuild());
    EXPECT_EQ(layersOf(board.id), QStringList({"基板", "BoardMark", "TMark", "TMark"}));
    AcDbExtents arc;
    AcDbObjectPointer<AcDbEntity>(blockOf(board.id)[1])->getGeomExtents(arc);
    EXPECT_EQ(arc.minPoint, AcGePoint3d(0, 0, 9));
    EXPECT_EQ(arc.maxPoint, AcGePoint3d(200, 200, 9));

    board.SetTMarkState(false);
    board.SetBoardMatType(Kiv::Board_MatStyle::Mirror);
    ASSERT_TRUE(board.Rebuild());
    EXPECT_EQ(layersOf(board.id).count("玻璃示意線"), 4);
    board.SetBoardMatType(Kiv::Board_MatStyle::Glass);
    ASSERT_TRUE(board.Rebuild());
    EXPECT_EQ(layersOf(board.id).count("玻璃"), 2);
    EXPECT_EQ(layersOf(board.id).count("玻璃示意線"), 6 + 3); // two outlines, four edges, three strokes

    board.SetBoardMatType(Kiv::Board_MatStyle::Wood);
    board.frameLayers.resize(1);
    for (auto [width, marks] : {std::pair(400, 5), std::pair(79, 1)}) {
        board.SetDimension(600, width, 18);
        ASSERT_TRUE(board.Rebuild());
        EXPECT_EQ(layersOf(board.id).count("BoardMark"), marks);
    }
}

TEST_F(BoardRebuild, DrawnOutlineMovesIntoTheBoard) {
    const AcDbObjectId curve = drawRectangle(1000, 500, 300, 200);
    tagBoardStyleData data;
    data.random.SetValue(curve, false);
    board.SetBdStyle(Random, data);
    ASSERT_TRUE(board.Rebuild());
    EXPECT_EQ(board.L, 300);
    EXPECT_EQ(board.W, 200);
    EXPECT_FALSE(curve.isErased());
    drawing().erase(curve);

    const size_t entities = drawing().entities().size();
    for (double thickness : {18, 25}) {
        board.SetDimension(300, 200, thickness);
        ASSERT_TRUE(board.Rebuild());
        EXPECT_THAT(volumes(board.id), testing::ElementsAre(testing::DoubleNear(60000 * thickness, 1e-3)));
        EXPECT_EQ(AcDbObjectPointer<AcDbEntity>(blockOf(board.id).back())->className(), "AcDbPolyline");
        EXPECT_EQ(drawing().entities().size(), entities);
    }
    Board read;
    ASSERT_TRUE(read.FromObjectId(board.id));
    EXPECT_TRUE(read.Rebuild());
}

TEST_F(BoardRebuild, AskingForTheShapeLeavesTheDrawingAlone) {
    const auto nextHandle = [this] { return drawRectangle(0, 0, 1, 1).handle().toInt(nullptr, 16); };
    for (const auto style : {Ellipse, Random, RandomSect}) {
        board.styleData.random.SetValue(drawRectangle(1000, 500, 300, 200), false);
        board.styleData.randomSect.SetValue(drawRectangle(1000, 500, 300, 20), false);
        board.style = style;
        ASSERT_TRUE(board.Rebuild());
        const int before = nextHandle();
        Board read;
        ASSERT_TRUE(read.FromObjectId(board.id));
        std::vector<AcGePoint3d> points;
        std::vector<bool> corners;
        double area = 0, circumference = 0;
        EXPECT_TRUE(read.outline() && read.unbandedOutline());
        EXPECT_TRUE(read.GetContourVertexAtOrgin(points, corners));
        EXPECT_TRUE(read.GetAreaCircum(area, circumference) && area > 0);
        EXPECT_EQ(nextHandle(), before + 1) << int(style);
    }
}

TEST_F(BoardRebuild, WithoutCoreTheOldBoardStays) {
    ASSERT_TRUE(board.Rebuild());
    const AcDbObjectIdArray before = blockOf(board.id);
    const size_t entities = drawing().entities().size();
    struct Case {
        const char* what;
        std::function<void(Board&)> spoil;
    };
    const Case cases[] = {
        {"no outline was drawn", [](Board& b) { b.style = Random; }},
        {"no section was drawn", [](Board& b) { b.style = RandomSect; }},
        {"no length", [](Board& b) { b.L = 0; }},
        {"a band all round that is too wide",
         [](Board& b) {
             band(b, {{0, 0}}, 201);
         }},
        {"bands that meet in the middle",
         [](Board& b) {
             band(b, {{0, 1}, {2, 3}}, 201);
         }},
        {"a desk top without room for its band",
         [](Board& b) {
             b.style = BossDesk;
             band(b, {{0, 0}}, 2);
         }},
        {"a notch through the board",
         [](Board& b) {
             b.style = PillarSide;
             b.L = 360;
         }},
        {"a pane wider than its door",
         [](Board& b) {
             b.style = HwithGlass;
             b.L = 100;
         }},
        {"no such library drawing",
         [](Board& b) {
             b.style = Dwg;
             b.styleData.dwg.dwgName = "none.dwg";
         }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Board spoiled;
        ASSERT_TRUE(spoiled.FromObjectId(board.id));
        c.spoil(spoiled);
        EXPECT_FALSE(spoiled.Rebuild());
        EXPECT_EQ(blockOf(board.id), before);
        EXPECT_EQ(drawing().entities().size(), entities);
        spoiled.SetId({});
        EXPECT_FALSE(spoiled.Rebuild());
        EXPECT_TRUE(spoiled.id.isNull());
        EXPECT_EQ(drawing().entities().size(), entities);
    }
}

TEST_F(BoardRebuild, TheCoreIsNotCutBackForABandThatCannotBeMade) {
    for (const int to : {1, 0}) { // on one edge, and all round
        band(board, {{0, to}}, 0);
        tagOneSegEdgeData& segment = board.sealEdge.segments[0];
        segment.kind = kSealCustom;
        const std::vector<AcDbPolyline::Vertex> open{{{5000, 0}}, {{4992, 0}}, {{4992, 18}}, {{5000, 18}}};
        segment.styles.style7.SetOldEdgeId(drawing().append(std::make_unique<AcDbPolyline>(open)), false);
        ASSERT_TRUE(board.Rebuild());
        EXPECT_THAT(volumes(board.id), testing::ElementsAre(testing::DoubleNear(600 * 400 * 18, 1e-3)));
    }
}

TEST_F(BoardRebuild, BandsMayNotCutTheRoundingsOff) {
    board.SetBdStyle(FilletRect, {}); // with radii of 20
    for (const double width : {19.0, 20.0, 22.1}) {
        band(board, {{0, 1}, {1, 2}, {2, 3}, {3, 4}, {4, 5}, {5, 6}, {6, 7}, {7, 0}}, width);
        EXPECT_EQ(board.Rebuild(), width < 20) << width;
    }
}

TEST_F(BoardRebuild, AHandleDeeperThanTheDoorGoesThroughIt) {
    board.style = Handle;
    for (const double depth : {18, 25, 40}) {
        board.styleData.handle.SetValue(150, 100, 20, depth, 5, 30, 3, 0);
        ASSERT_TRUE(board.Rebuild());
        EXPECT_NEAR(Body(board.id).volume, (600 * 400 - 100 * 20) * 18, 1e-3) << depth;
    }
    board.styleData.handle.SetValue(150, 100, 20, 10, 5, 30, 3, 25);
    EXPECT_FALSE(board.Rebuild()); // such a slot would cut the door in two
}

TEST_F(BoardRebuild, TheGlassFrameIsStretchedWithItsOutline) {
    board.style = Random;
    board.styleData.random.SetValue(drawRectangle(50, 70, 300, 200), false);
    board.styleData.random.SameSize = false;
    board.matStyle = Kiv::Board_MatStyle::Glass;
    ASSERT_TRUE(board.Rebuild());
    std::vector<double> frames;
    for (AcDbObjectId id : blockOf(board.id)) {
        if (const AcDbObjectPointer<AcDbPolyline> line(id); line && line->layer() == "玻璃示意線")
            frames.push_back(line->length());
    }
    EXPECT_THAT(frames, testing::ElementsAre(testing::DoubleEq(2000), testing::DoubleEq(2000)));
}

TEST_F(BoardRebuild, TheRingsOfARoundHoleLieOnAnUprightPane) {
    board.SetValue(600, 400, 8, {}, {1, 0, 0}, {0, 0, 1}, {0, -1, 0});
    board.matStyle = Kiv::Board_MatStyle::Glass;
    tagBDCaveData hole;
    hole.line = Curve{ArcShape{{300, 0, 200}, AcGeVector3d::kYAxis, 50}};
    hole.facePoint = {300, 0, 200};
    hole.dirPoint = {300, 100, 200};
    hole.through = true;
    board.caves = std::vector{hole};
    ASSERT_TRUE(board.Rebuild());
    for (AcDbObjectId id : blockOf(board.id)) {
        AcDbExtents extents;
        const AcDbObjectPointer<AcDbPolyline> line(id);
        if (!line || !line->getGeomExtents(extents))
            continue;
        EXPECT_GT(extents.minPoint.y, -8.01);
        EXPECT_LT(extents.maxPoint.y, 0.01);
    }
}

TEST_F(BoardRebuild, BandsEndAtTheCornersOfBowedEdges) {
    const AcDbPolyline outline({{{0, 50}, 1.0 / 6}, {{600, 50}}, {{600, 400}, -0.2}, {{0, 400}}}, true);
    double area = 0;
    outline.getArea(area);
    board.style = Random;
    board.styleData.random.SetValue(drawing().append(outline.transformedCopy({})), false);
    for (const auto& range : {std::pair{0, 1}, {1, 2}, {2, 3}, {0, 3}, {1, 0}, {2, 1}}) {
        band(board, {range}, 10);
        ASSERT_TRUE(board.Rebuild()) << range.first << " to " << range.second;
        EXPECT_NEAR(Body(board.id).volume / 18, area, 10) << range.first << " to " << range.second;
    }

    // The modeller can't sweep this one in one go.
    band(board, {{2, 1}}, 0);
    board.sealEdge.segments[0].kind = kSealDuckBill;
    ASSERT_TRUE(board.Rebuild());
    EXPECT_NEAR(Body(board.id).volume, 3'622'500, 2000); // the board without bands has 3,706,556
}
