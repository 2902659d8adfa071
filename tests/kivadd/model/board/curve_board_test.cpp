// Boards that are bent along a line.

#include "kivadd/model/board/curve_board.h"
#include "tests/kivadd/model/bodies.h"
#include "tests/kivadd/model/model_drawing.h"
#include "tests/kivadd/shell/drawing.h"

#include <numbers>

namespace {

using std::numbers::pi;

// A new board stands on its line with the line in the middle of its thickness. The faces lie 10 to
// either side, and the expected extents follow from that.
class CurveBoards : public Drawing {
protected:
    // 300 high and 20 thick.
    static AcDbObjectId bend(const QString& drawLine) {
        // The script has to draw the base line last, as lastEntity picks it up. If no board can be
        // bent along it, the id is null and the line stays in the drawing.
        run(drawLine);
        return kiv_MakeCurveBoard("彎板", 300, 20, AcDbDatabase::working().lastEntity());
    }

    static AcDbObjectId lineOf(AcDbObjectId board) { return kiv_RetrieveBlock(board).back(); }
};

// 100 straight, a quarter circle of radius 200 about (100, 200), then 300 straight: 400 + 100π,
// about 714.2.
const QString kQuarter = "PLINE\n0,0\n100,0\nA\n300,200\nL\n300,500\n<enter>\n";

} // namespace

TEST_F(CurveBoards, HaveTheLengthOfTheirLine) {
    const struct {
        const char* script;
        double length;
        AcGePoint3d low, high;
    } cases[] = {
        {"LINE\n0,0\n1500,0\n<enter>\n", 1500, {0, -10, 0}, {1500, 10, 300}},
        {"ARC\n200,0\n0,200\n-200,0\n", 200 * pi, {-210, 0, 0}, {210, 210, 300}},
        {"PLINE\n0,0\n100,0\nA\n300,200\nL\n300,500\n<enter>\n",
         400 + 100 * pi,
         {0, -10, 0},
         {310, 500, 300}},
        {"RECTANG\n0,0\n600,400\n", 2000, {-10, -10, 0}, {610, 410, 300}},
        {"CIRCLE\n0,0\n200\n", 400 * pi, {-210, -210, 0}, {210, 210, 300}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.script);
        const AcDbObjectId board = bend(c.script);
        ASSERT_FALSE(board.isNull());
        const Body body(board);
        // Length times section holds for bends too, as the outer half gains what the inner half
        // loses: a half ring from radius 190 to 210 has 4000π, the same as 200π * 20. The
        // rectangle agrees as well: 620 * 420 - 580 * 380 = 40,000 = 2000 * 20.
        EXPECT_NEAR(body.volume, c.length * 20 * 300, 1e-3);
        EXPECT_TRUE(body.extents.minPoint.isEqualTo(c.low, {1e-5, 1e-5}));
        EXPECT_TRUE(body.extents.maxPoint.isEqualTo(c.high, {1e-5, 1e-5}));
        CurveBoard read;
        ASSERT_TRUE(read.FromObjectId(board));
        EXPECT_NEAR(read.L, c.length, 1e-6);
        EXPECT_EQ(AcDbDatabase::working().groupsOf(board).size(), 1);
    }
}

// Half an ellipse, as it comes from other programs' drawings: 968.844822 long.
TEST_F(CurveBoards, FollowAnyCurve) {
    const AcDbObjectId line = AcDbDatabase::working().append(std::make_unique<AcDbEllipse>(
        AcGePoint3d{}, AcGeVector3d{0, 0, 1}, AcGeVector3d{400, 0, 0}, 0.5, 0, pi));
    const AcDbObjectId board = kiv_MakeCurveBoard("彎板", 300, 20, line);
    ASSERT_FALSE(board.isNull());
    const Body body(board);
    // About 5,813,069. The ellipse is tightest at its ends, with a radius of 200² / 400 = 100,
    // well above half the thickness, so it can be bent.
    EXPECT_NEAR(body.volume, 968.844822 * 20 * 300, 100);
    EXPECT_TRUE(body.extents.minPoint.isEqualTo({-410, 0, 0}, {1e-3, 1e-3}));
    EXPECT_TRUE(body.extents.maxPoint.isEqualTo({410, 210, 300}, {1e-3, 1e-3}));
}

TEST_F(CurveBoards, AreNotMadeWhereTheyCannotBend) {
    EXPECT_TRUE(bend("ARC\n9,0\n0,9\n-9,0\n").isNull()); // tighter than half the thickness
    EXPECT_TRUE(bend("POINT\n0,0\n").isNull());
    EXPECT_EQ(AcDbDatabase::working().entities().size(), 2);

    const AcDbObjectId board = bend("ARC\n200,0\n0,200\n-200,0\n");
    const Body before(board);
    // Two edits that can't work: a thickness of 500 needs a radius of 250 but the arc has 200, and
    // $1 is the first arc, with a radius of 9. Both must leave the board unchanged.
    run("ATTEDIT\n$-1\n[179] 1054=厚(H) 1056\n[244] 1004=500 OK\n[179] 1054=基線 1056\n$1\n[179] OK\n");
    expectSame(Body(board), before);
}

TEST_F(CurveBoards, KeepTheSideThatTheUserChooses) {
    const struct {
        const char* row;
        const char* answer;
        // The side named in the answer stays and the rest moves. With 反面 the face at y = 10 stays
        // and the other goes from -10 to -30; with 第3邊 the upper edge at z = 300 stays and the
        // lower one goes to -100.
        AcGePoint3d low, high;
    } cases[] = {
        {"厚(H)", "1004=40 1151=反面", {0, -30, 0}, {1000, 10, 300}},
        {"厚(H)", "1004=40 1151=正面", {0, -10, 0}, {1000, 30, 300}},
        {"厚(H)", "1004=40 1151=中間", {0, -20, 0}, {1000, 20, 300}},
        {"寬(W)", "1003=400 1151=第1邊", {0, -10, 0}, {1000, 10, 400}},
        {"寬(W)", "1003=400 1151=第3邊", {0, -10, -100}, {1000, 10, 300}},
        {"寬(W)", "1003=400 1151=中間", {0, -10, -50}, {1000, 10, 350}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.answer);
        const AcDbObjectId board = bend("LINE\n0,0\n1000,0\n<enter>\n");
        run(QString("ATTEDIT\n$-1\n[179] 1054=%1 1056\n[244] %2 OK\n[179] OK\n").arg(c.row, c.answer));
        const Body body(board);
        EXPECT_TRUE(body.extents.minPoint.isEqualTo(c.low, {1e-5, 1e-5}))
            << body.extents.minPoint.y << ' ' << body.extents.minPoint.z;
        EXPECT_TRUE(body.extents.maxPoint.isEqualTo(c.high, {1e-5, 1e-5}));
    }
}

TEST_F(CurveBoards, StandOutFromTheWallThatTheirLineIsDrawnOn) {
    // The three points put the drawing plane upright at y = 1000, with its normal along x × z =
    // -y. So the height of 300 goes from y = 1000 to 700.
    const AcDbObjectId board =
        bend("UCS\n3\n0,1000,0\n1,1000,0\n0,1000,1\nARC\n200,0\n0,200\n-200,0\nUCS\nW\n");
    const AcGeTol near{1e-5, 1e-5};
    EXPECT_TRUE(Body(board).extents.minPoint.isEqualTo({-210, 700, 0}, near));
    EXPECT_TRUE(Body(board).extents.maxPoint.isEqualTo({210, 1000, 210}, near));
    run("ATTEDIT\n$-1\n[179] 1054=寬(W) 1056\n[244] 1003=100 1151=第3邊 OK\n[179] OK\n");
    // Edge 3 is the one at y = 700. It stays, so a height of 100 reaches from 700 to 800.
    EXPECT_TRUE(Body(board).extents.minPoint.isEqualTo({-210, 700, 0}, near));
    EXPECT_TRUE(Body(board).extents.maxPoint.isEqualTo({210, 800, 210}, near));
}

TEST_F(CurveBoards, StayAsTheUserLeftThem) {
    for (const auto& [name, matrix] : userTransformations()) {
        SCOPED_TRACE(name);
        const AcDbObjectId board = bend(kQuarter);
        run("Primitive_Cylinder\n50,-50,0\n5\n100\n");
        CurveBoard drilled;
        ASSERT_TRUE(drilled.FromObjectId(board));
        KivPrimitive hole;
        ASSERT_TRUE(hole.FromObjectId(AcDbDatabase::working().lastEntity()));
        // Drawn beside the board at y = -50, the cylinder is put onto the line, between the faces
        // at -10 and 10, so that the rebuilds have more than a bare board to keep.
        hole.p0 = {50, 0, 0};
        drilled.AppendPrimitive(hole);
        ASSERT_TRUE(drilled.Rebuild());
        AcDbObjectPointer<AcDbEntity>(board, AcDb::kForWrite)->transformBy(matrix);
        const Body before(board);
        for (int i = 0; i < 2; i++) {
            CurveBoard read;
            ASSERT_TRUE(read.FromObjectId(board));
            // A scaled board has to report the scaled length, and in the second pass still the
            // same: Rebuild must not apply the scale again.
            EXPECT_NEAR(read.L, (400 + 100 * pi) * matrix.scale(), 1e-6);
            ASSERT_TRUE(read.Rebuild());
            expectSame(Body(board), before);
            EXPECT_TRUE(AcDbObjectPointer<AcDbPolyline>(lineOf(board)));
        }
    }
}

TEST_F(CurveBoards, GivePointsAlongAFace) {
    const struct {
        const char* script;
        size_t count;
    } cases[] = {{"LINE\n0,0\n1000,0\n<enter>\n", 2}, {"ARC\n200,0\n0,200\n-200,0\n", 21}};
    for (const auto& c : cases) {
        CurveBoard board;
        ASSERT_TRUE(board.FromObjectId(bend(c.script)));
        std::vector<AcGePoint3d> points;
        board.GetCurveLinePointArray(0, points);
        EXPECT_EQ(points.size(), c.count);
        AcGePoint3d start, along, up, aside;
        ASSERT_TRUE(board.GetFourPoints(start, along, up, aside));
        // start lies on the base line and the points on a face, hence half the thickness.
        EXPECT_NEAR(points.front().distanceTo(start), 10, 1e-6);
    }
}

TEST_F(CurveBoards, CopyTheirPropertiesToEachOther) {
    const AcDbObjectId target = bend("LINE\n0,0\n1000,0\n<enter>\n");
    bend("ARC\n200,1000\n0,1200\n-200,1000\n");
    // Each bend leaves its line in the drawing, so $2 is the first board and $-1 the one along the
    // arc.
    run("ATTEDIT\n$-1\n[179] 1054=寬(W) 1056\n[244] 1003=100 OK\n[179] 1054=基線,寬(W) 1057\n$2\n[179] OK\n");
    CurveBoard read;
    ASSERT_TRUE(read.FromObjectId(target));
    EXPECT_NEAR(read.L, 200 * pi, 1e-6);
    EXPECT_EQ(read.W, 100);
    EXPECT_NEAR(Body(target).volume, 200 * pi * 100 * 20, 1e-3);
    EXPECT_EQ(read.p0, AcGePoint3d(0, 0, 0));
}

TEST_F(CurveBoards, OfGlassShowTheirEdges) {
    CurveBoard board;
    ASSERT_TRUE(board.FromObjectId(bend(kQuarter)));
    board.SetBoardMatType(Kiv::Board_MatStyle::Glass);
    ASSERT_TRUE(board.Rebuild());
    QMap<QString, int> onLayer;
    for (AcDbObjectId id : kiv_RetrieveBlock(board.id))
        onLayer[AcDbObjectPointer<AcDbEntity>(id)->layer()]++;
    // A plain box has 4 edges each way. The two inner vertices of the line add an upright on
    // either face, which makes 8 + 4 + 4 = 16.
    const int upright = 2 * 4, along = 2 * 2, across = 2 * 2;
    EXPECT_EQ(onLayer,
              (QMap<QString, int>{{"玻璃", 1}, {"玻璃示意線", upright + along + across}, {"Hidden", 1}}));
    AcDbExtents shown;
    ASSERT_TRUE(AcDbObjectPointer<AcDbEntity>(board.id)->getGeomExtents(shown));
    EXPECT_TRUE(shown.maxPoint.isEqualTo({310, 500, 300}, {1e-5, 1e-5}));
}

TEST_F(CurveBoards, DamagedListsAreNoBoards) {
    const AcDbObjectId board = bend("LINE\n0,0\n1000,0\n<enter>\n");
    // The copies are made before the loop overwrites the record, so they all come from the
    // undamaged list.
    for (const ResbufList& damaged :
         damagedCopies(AcDbObjectPointer<AcDbEntity>(board)->xData("KIV_FURPART"))) {
        AcDbObjectPointer<AcDbEntity>(board, AcDb::kForWrite)->setXData(damaged);
        EXPECT_FALSE(CurveBoard().FromObjectId(board)) << testing::PrintToString(damaged);
    }
}
