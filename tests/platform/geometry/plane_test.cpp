#include "near.h"

TEST(Lines, MeetWhereverTheyAreInSpace) {
    struct {
        AcGePoint3d a1, b1, a2, b2;
        bool endless, limited;
        AcGePoint3d at;
    } cases[] = {
        {{0, 0, 0}, {10, 0, 0}, {4, -5, 0}, {4, 5, 0}, true, true, {4, 0, 0}},
        {{0, 0, 0}, {10, 0, 0}, {14, 5, 0}, {14, 2, 0}, true, false, {14, 0, 0}},
        {{0, 0, 0}, {10, 0, 0}, {10, 0, 0}, {10, 0, 8}, true, true, {10, 0, 0}},
        {{0, 0, 0}, {10, 0, 0}, {0, 5, 0}, {10, 5, 0}, false, false, {}},
        {{0, 0, 0}, {10, 0, 0}, {4, -5, 1}, {4, 5, 1}, false, false, {}}, // one passes above the other
        {{3, 3, 3}, {3, 3, 3}, {4, -5, 0}, {4, 5, 0}, false, false, {}},
        {{1e5, 1e5, 0},
         {1e5 + 300, 1e5 + 1, 0},
         {1e5, 1e5 + 2, 0},
         {1e5 + 300, 1e5 + 1, 0},
         true,
         true,
         {1e5 + 300, 1e5 + 1, 0}},
    };
    for (const auto& c : cases) {
        AcGePoint3d at;
        EXPECT_EQ(acdbInters(c.a1, c.b1, c.a2, c.b2, false, at), c.endless);
        EXPECT_THAT(at, Near(c.at));
        EXPECT_EQ(acdbInters(c.a1, c.b1, c.a2, c.b2, true, at), c.limited) << testing::PrintToString(c.at);
    }
}

TEST(Segments, AreNearestAtAnEndWhereThePointLiesBeyond) {
    AcGeLineSeg3d edge{{0, 0, 0}, {10, 0, 0}};
    EXPECT_THAT(edge.closestPointTo({4, 3, 0}), Near(AcGePoint3d{4, 0, 0}));
    EXPECT_THAT(edge.closestPointTo({13, 4, 0}), Near(AcGePoint3d{10, 0, 0}));
    EXPECT_NEAR(edge.distanceTo({13, 4, 0}), 5, 1e-12);
    EXPECT_NEAR(edge.line().distanceTo({13, 4, 0}), 4, 1e-12);
    AcGeLineSeg3d point{{1, 1, 1}, {1, 1, 1}};
    EXPECT_THAT(point.closestPointTo({4, 3, 0}), Near(AcGePoint3d{1, 1, 1}));
}

TEST(Planes, TellSidesFeetAndCrossings) {
    AcGePlane top{{0, 0, 18}, {0, 0, 5}}, side{{600, 0, 0}, {1, 0, 0}};
    EXPECT_NEAR(top.signedDistanceTo({3, 4, 20}), 2, 1e-12);
    EXPECT_NEAR(top.signedDistanceTo({3, 4, 0}), -18, 1e-12);
    EXPECT_THAT(top.orthoProject({3, 4, 0}), Near(AcGePoint3d{3, 4, 18}));

    AcGePoint3d at;
    EXPECT_TRUE(top.intersectWith(AcGeLine3d{{0, 0, 0}, {1, 0, 1}}, at));
    EXPECT_THAT(at, Near(AcGePoint3d{18, 0, 18}));
    EXPECT_FALSE(top.intersectWith(AcGeLine3d{{0, 0, 0}, {1, 0, 0}}, at));

    AcGeLine3d edge;
    ASSERT_TRUE(top.intersectWith(side, edge));
    EXPECT_NEAR(edge.distanceTo({600, 77, 18}), 0, 1e-9);
    EXPECT_FALSE(top.intersectWith(AcGePlane{{0, 0, 0}, {0, 0, -1}}, edge));
}

TEST(BoundedPlanes, RunThroughEachOtherInASegment) {
    AcGeBoundedPlane shelf{{0, 0, 0}, {600, 0, 0}, {0, 400, 0}};
    struct {
        const char* what;
        AcGeBoundedPlane other;
        double length; // 0: they don't
    } cases[] = {
        {"upright through the middle", {{300, 100, -50}, {300, 300, -50}, {300, 100, 50}}, 200},
        {"upright beyond the front edge", {{300, -100, -50}, {300, 300, -50}, {300, -100, 50}}, 300},
        {"upright that stands above", {{300, 100, 1}, {300, 300, 1}, {300, 100, 50}}, 0},
        {"upright beside it", {{700, 100, -50}, {700, 300, -50}, {700, 100, 50}}, 0},
        {"corner that touches the corner", {{600, 400, -50}, {700, 500, -50}, {600, 400, 50}}, 0},
        {"lying in the same plane", {{100, 100, 0}, {300, 100, 0}, {100, 300, 0}}, 0},
        {"without any size", {{100, 100, 0}, {100, 100, 0}, {100, 100, 0}}, 0},
    };
    for (const auto& c : cases) {
        for (bool swapped : {false, true}) {
            AcGeLineSeg3d along;
            bool meet = swapped ? c.other.intersectWith(shelf, along) : shelf.intersectWith(c.other, along);
            EXPECT_EQ(meet, c.length > 0) << c.what;
            EXPECT_NEAR(along.length(), c.length, 1e-9) << c.what;
        }
    }
}
