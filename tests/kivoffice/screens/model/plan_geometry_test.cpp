/*
 * Checks the plan geometry that screens are laid out with, on numbers that can be followed by
 * hand: points along arcs, corners between two directions, shortened paths and the inward points
 * at the ends of a unit.
 */
#include "kivoffice/screens/model/plan_geometry.h"

#include "tests/support/measures.h"

#include <gtest/gtest.h>

namespace {

// With 8 chords to a quarter, 0.3 pi takes 4.8 chords, rounded up to 5, hence 6 points. Of the ten
// full turns in 20.3 pi one is kept, which adds 32.
TEST(PlanGeometry, AnArcEndsAtItsLength) {
    const struct {
        double angle;
        bool clockwise;
        size_t points;
    } cases[] = {{0.3 * kPi, false, 6},
                 {kPi / 2, false, 9},
                 {kPi / 2, true, 9},
                 {0.01, true, 2},
                 {20.3 * kPi, false, 32 + 6}};
    for (const auto& c : cases) {
        const PlanPoints arc = GetArcPoints({1300, 50}, {100, 50}, c.clockwise, 1200 * c.angle, 8);
        ASSERT_EQ(arc.size(), c.points);
        EXPECT_EQ(arc.front(), (AcGePoint2d{1300, 50}));
        EXPECT_EQ(arc.back(), (AcGePoint2d{100 + 1200 * std::cos(c.angle),
                                           50 + (c.clockwise ? -1200 : 1200) * std::sin(c.angle)}));
    }
    EXPECT_EQ(GetArcPoints({}, {}, false, 500, 8).size(), 1u); // no radius
    EXPECT_EQ(GetArcPoints({100, 0}, {}, false, 100, 0).size(), 2u);
}

TEST(PlanGeometry, ACornerTurnsAboutTheInnerEdges) {
    for (const double left : {1, -1}) {
        // The first four points give just the directions; the corner begins at the last one, the
        // origin, and not where the lines would meet. Half the thickness, 25, is the radius about
        // the inner edge.
        const ScreenCorner corner = kiv_CaculateCornerArc({-9, 0}, {-5, 0}, {7, 7}, {7, 7 + left}, 50, {});
        ASSERT_FALSE(corner.noCorner);
        EXPECT_EQ(corner.innerPt, (AcGePoint2d{0, 25 * left}));
        EXPECT_EQ(corner.start, (AcGePoint2d{25, 25 * left}));
        EXPECT_EQ(corner.outerPt, (AcGePoint2d{50, -25 * left}));
        ASSERT_EQ(corner.centreArc.size(), 5u);
        EXPECT_EQ(corner.centreArc.front(), AcGePoint2d{});
        EXPECT_EQ(corner.outerArc.front(), (AcGePoint2d{0, -25 * left}));
        EXPECT_EQ(corner.outerArc.back(), (AcGePoint2d{50, 25 * left}));
    }
    // Straight on, straight back and no direction at all: none makes a corner, and the start stays
    // as given.
    for (const AcGePoint2d ahead : {AcGePoint2d{5, 0}, {-5, 0}, {0, 0}}) {
        const ScreenCorner none = kiv_CaculateCornerArc({}, {1, 0}, {}, ahead, 50, {3, 4});
        EXPECT_TRUE(none.noCorner);
        EXPECT_EQ(none.start, (AcGePoint2d{3, 4}));
    }
}

TEST(PlanGeometry, APathLosesItsEnds) {
    const PlanPoints bent = {{0, 0}, {50, 0}, {50, 50}};
    EXPECT_EQ(SubtractAtTwoEnds(bent, 40, 40), (PlanPoints{{40, 0}, {50, 0}, {50, 10}}));
    EXPECT_EQ(SubtractAtTwoEnds(bent, 50, 0), (PlanPoints{{50, 0}, {50, 50}}));
    EXPECT_EQ(SubtractAtTwoEnds(bent, 0, 0), bent);
    // The path is 100 long; the 1 that would remain counts as nothing.
    EXPECT_TRUE(SubtractAtTwoEnds(bent, 50, 49).empty());
    EXPECT_TRUE(SubtractAtTwoEnds({}, 0, 0).empty());
}

TEST(PlanGeometry, TheEndsOfAnArcFollowItsTangents) {
    SegUnit unit{{500, 0, 25}, {0, -500, 25}, true, {0, 0, 25}, 1};
    // An arc's inward point lies 1000 along the tangent, into the arc from either end. For a
    // straight unit it is the other end.
    EXPECT_EQ(startOf(unit).inward, (AcGePoint3d{500, -1000, 25}));
    EXPECT_EQ(finishOf(unit).inward, (AcGePoint3d{1000, -500, 25}));
    unit.isArc = false;
    EXPECT_EQ(startOf(unit).inward, unit.endPt);
    EXPECT_EQ(finishOf(unit).end, unit.endPt);
}

} // namespace
