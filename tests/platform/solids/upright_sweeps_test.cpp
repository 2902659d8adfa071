/*
 * Sweeps a flat bar along paths of level and upright legs and checks that one sound body comes
 * out. Many paths go two ways, through SweepUpright with the bare profile and through
 * extrudeAlongPath with the profile placed as a region, and both must agree with the same volume
 * and extents. The later tests take paths without a simple exact volume, so they allow a margin or
 * ask only for soundness.
 */
#include "platform/solids/upright_sweeps.h"

#include "platform/drawing/curve_entities.h"
#include "platform/solids/solids.h"
#include "platform/solids/soundness.h"

#include <gtest/gtest.h>

namespace {

// 40 wide and 20 high, lying on its path.
const std::vector<AcGePoint2d> kBar = {{-20, 0}, {20, 0}, {20, 20}, {-20, 20}};
constexpr double kBarArea = 800;

// The bar as a region, at the start of a path that sets out along X or upwards.
std::unique_ptr<AcDb3dSolid> barAlong(const std::vector<AcGePoint3d>& path) {
    // Looks at X alone, so the path needs two points, and a first leg along Y would be taken for a
    // climb.
    const bool climbs = path[1].x == path[0].x;
    std::vector<AcGePoint3d> corners;
    // On a level start the bar's width lies along Y and its height along Z. On a climb the height
    // turns to negative X, the side it would have after a bend up from a leg along X.
    for (const auto [x, y] : kBar)
        corners.push_back(path[0] + (climbs ? AcGeVector3d{-y, x, 0} : AcGeVector3d{0, x, y}));
    const AcDb3dPolyline section(corners, true);
    auto solid = std::make_unique<AcDb3dSolid>();
    const bool made =
        solid->extrudeAlongPath(*AcDbRegion::createFromCurves({&section}), AcDb3dPolyline(path, false));
    // A failed sweep becomes a null pointer, so that it can be tested like the result of
    // SweepUpright.
    return made ? std::move(solid) : nullptr;
}

TEST(UprightSweep, MakesOneSoundSolid) {
    // Volume is length * 800. The bar's middle runs 10 above the path, so a bend round its lower
    // side adds 20: the gate has two, 2600 + 40. In the dip, the level legs give 500 + 470, and
    // the filled block of 30 x 120 counts as 30 * 120 / 20 = 180 more. In the last case the wall
    // is 20 thick and swallows the short leg, so only its height of 300 counts, and it reaches
    // back to x = -15.
    const struct {
        const char* name;
        std::vector<AcGePoint3d> path;
        double length; // of the way that the bar's middle takes
        AcGePoint3d min, max;
    } cases[] = {
        {"straight, with a point twice",
         {{}, {400, 0, 0}, {400, 0, 0}, {1000, 0, 0}},
         1000,
         {0, -20, 0},
         {1000, 20, 20}},
        {"a gate round a corner",
         {{}, {0, 0, 500}, {1000, 0, 500}, {1000, 600, 500}, {1000, 600, 0}},
         2600 + 2 * 20,
         {-20, -20, 0},
         {1020, 620, 520}},
        {"a step lower than the bar",
         {{}, {500, 0, 0}, {500, 0, 5}, {1000, 0, 5}},
         1005,
         {0, -20, 0},
         {1000, 20, 25}},
        {"back again upside down",
         {{0, 0, 300}, {500, 0, 300}, {500, 0, 0}, {}},
         1300 + 2 * 20,
         {0, -20, -20},
         {520, 20, 320}},
        // The two walls of the dip fill it up to the top of the bar.
        {"a dip narrower than two bars",
         {{0, 0, 100}, {500, 0, 100}, {500, 0, 0}, {530, 0, 0}, {530, 0, 100}, {1000, 0, 100}},
         970 + 30 * 120 / 20.0,
         {0, -20, 0},
         {1000, 20, 120}},
        {"a short leg before a wall", {{}, {5, 0, 0}, {5, 0, 300}}, 300, {-15, -20, 0}, {5, 20, 300}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // Both makers must return the same type, or the list couldn't be deduced.
        for (const auto& solid : {SweepUpright(kBar, c.path), barAlong(c.path)}) {
            ASSERT_TRUE(solid);
            EXPECT_TRUE(isSound(*solid));
            // Legs that merely lie against each other could have the right volume, too.
            EXPECT_EQ(pieceCount(*solid), 1);
            EXPECT_NEAR(solid->volume(), c.length * kBarArea, 1e-3);
            AcDbExtents box;
            solid->getGeomExtents(box);
            EXPECT_TRUE(box.minPoint.isEqualTo(c.min, {1e-6})) << testing::PrintToString(box.minPoint);
            EXPECT_TRUE(box.maxPoint.isEqualTo(c.max, {1e-6})) << testing::PrintToString(box.maxPoint);
        }
    }
}

TEST(UprightSweep, DoesNotLeanAfterAStepWhereTheWayTurns) {
    const auto solid = barAlong({{}, {500, 0, 0}, {500, 0, 300}, {1000, 100, 300}, {1400, 400, 300}});
    ASSERT_TRUE(solid);
    EXPECT_TRUE(isSound(*solid));
    AcDbExtents box;
    solid->getGeomExtents(box);
    // The last legs lie at z = 300 and the bar is 20 high. A bar that leans would rise above 320
    // with one of its edges.
    EXPECT_NEAR(box.maxPoint.z, 320, 1e-6);
    const double length = 500 + 300 + std::hypot(500, 100) + 500;
    EXPECT_NEAR(solid->volume(), length * kBarArea, 0.02 * length * kBarArea);
}

TEST(UprightSweep, ATwistedLegKeepsItsBodyWhicheverWayItTwists) {
    // The last leg is 500 long and turns off to either side, so the profile has to twist on its
    // way up.
    for (const double toLeft : {300, -300}) {
        const auto solid = SweepUpright(kBar, {{}, {400, 0, 0}, {400, 0, 1000}, {800, toLeft, 1000}});
        ASSERT_TRUE(solid);
        EXPECT_NEAR(solid->volume() / kBarArea, 400 + 1000 + 500, 100) << toLeft;
    }
}

TEST(UprightSweep, SlopesAreLeftToTheModellerWhoseResultIsChecked) {
    const auto ramp = barAlong({{}, {500, 0, 0}, {900, 0, 300}, {900, 500, 300}});
    ASSERT_TRUE(ramp);
    EXPECT_TRUE(isSound(*ramp));
    const auto dip =
        barAlong({{0, 0, 100}, {500, 0, 100}, {501, 0, 0}, {511, 0, 0}, {512, 0, 100}, {1000, 50, 100}});
    // The modeller may refuse this narrow dip with its slanted walls, but a body that does come
    // out must be sound.
    EXPECT_TRUE(!dip || isSound(*dip));
}

// The first piece crosses itself, and ends in a short leg before a wall.
TEST(UprightSweep, LosesNothingWhereItsPiecesCannotBeUnited) {
    // The leg at x = 300 crosses the first one at y = 0.
    const auto solid = SweepUpright(
        kBar,
        {{}, {500, 0, 0}, {500, 200, 0}, {300, 200, 0}, {300, -200, 0}, {300, -205, 0}, {300, -205, 300}});
    ASSERT_TRUE(solid);
    EXPECT_TRUE(isSound(*solid));
    // The legs add up to 1605. The crossing of 40 x 40 is worth 40 of length, so it may count once
    // or twice, but a lost wall of 300 would show.
    EXPECT_NEAR(solid->volume() / kBarArea, 1605, 60);
}

TEST(UprightSweep, RefusesWhatMakesNoBody) {
    const std::vector<AcGePoint3d> level = {{}, {500, 0, 0}};
    // The first edge and the third cross. The next profile has its points in one line and so no
    // area.
    EXPECT_FALSE(SweepUpright({{0, 0}, {10, 10}, {10, 0}, {0, 20}}, level));
    EXPECT_FALSE(SweepUpright({{0, 0}, {10, 0}, {20, 0}}, level));
    EXPECT_FALSE(SweepUpright({}, level));
    EXPECT_FALSE(SweepUpright(kBar, {}));
    // Without a level leg nothing in the path tells which way the bar should face.
    EXPECT_FALSE(SweepUpright(kBar, {{}, {0, 0, 500}}));
}

} // namespace
