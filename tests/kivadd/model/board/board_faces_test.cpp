#include "kivadd/model/board/board.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

#include <gmock/gmock.h>

namespace {

// 600 x 400 x 18, with its axes along x, y and z, or turned into the given ones.
struct TestBoard : Board {
    explicit TestBoard(const AcGePoint3d& origin = {}, const AcGeVector3d& ex = {1, 0, 0},
                       const AcGeVector3d& ey = {0, 1, 0}) {
        SetValue(600, 400, 18, origin, origin + ex * 100, origin + ey * 100,
                 origin + ex.crossProduct(ey) * 100);
    }
};

} // namespace

TEST(BoardFaces, FramesAndSizes) {
    struct Face {
        int number;
        AcGePoint3d origin, x, y, out;
        double width, height;
    };
    const Face faces[] = {
        {1, {0, 0, 0}, {600, 0, 0}, {0, 0, 18}, {0, -400, 0}, 600, 18},
        {2, {600, 0, 0}, {600, 400, 0}, {600, 0, 18}, {1200, 0, 0}, 400, 18},
        {3, {0, 400, 0}, {600, 400, 0}, {0, 400, 18}, {0, 800, 0}, 600, 18},
        {4, {0, 0, 0}, {0, 400, 0}, {0, 0, 18}, {-600, 0, 0}, 400, 18},
        {5, {0, 0, 18}, {600, 0, 18}, {0, 400, 18}, {0, 0, 36}, 600, 400},
        {6, {0, 0, 0}, {600, 0, 0}, {0, 400, 0}, {0, 0, -18}, 600, 400},
        {7, {300, 0, 0}, {300, 400, 0}, {300, 0, 18}, {900, 0, 0}, 0, 0},
        {8, {0, 200, 0}, {600, 200, 0}, {0, 200, 18}, {0, -200, 0}, 0, 0},
        {9, {0, 0, 9}, {600, 0, 9}, {0, 400, 9}, {0, 0, 27}, 0, 0},
    };
    TestBoard board;
    for (const Face& f : faces) {
        SCOPED_TRACE(f.number);
        AcGePoint3d origin, x, y, out;
        ASSERT_TRUE(board.GetFaceNoCords(f.number, origin, x, y, out));
        EXPECT_THAT((std::array{origin, x, y, out}), testing::ElementsAre(f.origin, f.x, f.y, f.out));
        double width = 0, height = 0;
        EXPECT_EQ(board.GetFaceNo_Dim(f.number, width, height), f.number <= 6);
        EXPECT_EQ(width, f.width);
        EXPECT_EQ(height, f.height);
    }
    AcGePoint3d p;
    EXPECT_FALSE(board.GetFaceNoCords(0, p, p, p, p) || board.GetFaceNoCords(10, p, p, p, p));
}

TEST(BoardFaces, DrillEntersTheFaceThatItMeets) {
    TestBoard upright({100, 0, 0}, {0, 0, 1}, {0, 1, 0}); // its thickness runs along -x
    const AcGeVector3d drills[] = {{0, 1, 0}, {0, 0, -1}, {0, -1, 0}, {0, 0, 1}, {1, 0, 0}, {-1, 0, 0}};
    for (int i = 0; i < 6; i++) {
        int face = 0;
        EXPECT_TRUE(upright.GetHoleFaceNo({5, 5, 5}, AcGePoint3d{5, 5, 5} + drills[i] * 30, face));
        EXPECT_EQ(face, i + 1);
    }
    int face = 0;
    EXPECT_FALSE(upright.GetHoleFaceNo({0, 0, 0}, {1, 1, 0}, face));
}

TEST(BoardFaces, OutlineOfARectangleAndAnEllipse) {
    size_t before = AcDbDatabase::working().entities().size();
    TestBoard board({0, 0, 50}, {0, 1, 0}, {-1, 0, 0});
    std::vector<AcGePoint3d> points;
    ASSERT_TRUE(board.GetRealRandomContourVertex(points));
    EXPECT_THAT(points, testing::ElementsAre(AcGePoint3d(0, 0, 50), AcGePoint3d(0, 600, 50),
                                             AcGePoint3d(-400, 600, 50), AcGePoint3d(-400, 0, 50),
                                             AcGePoint3d(0, 0, 50)));
    board.style = Kiv::Board_Style::Ellipse;
    std::vector<bool> corners;
    ASSERT_TRUE(board.GetContourVertexAtOrgin(points, corners));
    ASSERT_EQ(points.size(), 21u);
    EXPECT_EQ(points[0], AcGePoint3d(600, 200, 0));
    EXPECT_EQ(points[5], AcGePoint3d(300, 400, 0));
    EXPECT_EQ(points[20], points[0]);
    EXPECT_EQ(std::count(corners.begin(), corners.end(), true), 3);
    board.style = Kiv::Board_Style::FilletRect; // not built yet
    ASSERT_TRUE(board.GetContourVertexAtOrgin(points, corners));
    EXPECT_EQ(std::count(points.begin(), points.end(), AcGePoint3d(580, 400, 0)), 1);
    EXPECT_EQ(AcDbDatabase::working().entities().size(), before);
}

TEST(BoardFaces, TwoParallelBoards) {
    using enum Board::RelativePosition;
    TestBoard board;
    struct Case {
        double z;
        Board::RelativePosition seen; // the other board, from this one
        double gap;
    };
    for (auto [z, seen, gap] : {Case{118, InFront, 100}, Case{18, InFront, 0}, Case{10, Overlapping, 8},
                                Case{0, Overlapping, 0}, Case{-18, Behind, 0}, Case{-118, Behind, 100}}) {
        SCOPED_TRACE(z);
        TestBoard other({5, 5, z});
        EXPECT_TRUE(other.isParallelTo(board));
        EXPECT_EQ(other.RelativePosWith(board), seen);
        double distance = 0;
        EXPECT_TRUE(board.Distance_To_AnotherBoard(other, Board::BetweenFaces, distance));
        EXPECT_NEAR(distance, gap, 1e-9);
        EXPECT_TRUE(board.Distance_To_AnotherBoard(other, Board::BetweenMiddles, distance));
        EXPECT_NEAR(distance, std::abs(z), 1e-9);
        EXPECT_TRUE(board.Distance_To_AnotherBoard(other, Board::BetweenOuterFaces, distance));
        EXPECT_NEAR(distance, std::abs(z) + 18, 1e-9);
    }
    TestBoard upright({}, {1, 0, 0}, {0, 0, 1});
    double distance = 0;
    EXPECT_TRUE(upright.isPerpendicularTo(board));
    EXPECT_EQ(upright.RelativePosWith(board), NotParallel);
    EXPECT_FALSE(upright.Distance_To_AnotherBoard(board, Board::BetweenFaces, distance));
}

TEST(BoardFaces, EdgeBandsOfASegment) {
    TestBoard board;
    for (int kind : {kSealNone, kSealStrip, kSealHalfRound}) {
        board.sealEdge.segments[kind == kSealNone ? 0 : kind == kSealStrip ? 1 : 2].kind = kind;
    }
    std::vector<double> widths;
    board.CaculateSealWidth(widths);
    EXPECT_THAT(widths, testing::ElementsAre(0, 2, 9, 0));
    double height = 0;
    EXPECT_TRUE(board.GetSealHeight(1, height));
    EXPECT_EQ(height, 18);
    EXPECT_FALSE(board.GetSealHeight(4, height) || board.GetSealHeight(-1, height));
    EXPECT_EQ(height, 0);
    EXPECT_TRUE(board.GetEdgeObjPtr(2) && board.GetEdgeObjPtr(3));
    EXPECT_FALSE(board.GetEdgeObjPtr(0) || board.GetEdgeObjPtr(1) || board.GetEdgeObjPtr(5));
    EXPECT_TRUE(board.EdgeValueSame(1, 4));
    EXPECT_FALSE(board.EdgeValueSame(1, 2) || board.EdgeValueSame(0, 0) || board.EdgeValueSame(1, 5));
}
