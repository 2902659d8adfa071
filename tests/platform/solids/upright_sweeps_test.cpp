#include "platform/solids/upright_sweeps.h"

#include "platform/solids/solids.h"
#include "platform/solids/soundness.h"

#include <gtest/gtest.h>

namespace {

// 40 wide and 20 high, lying on its path.
const std::vector<AcGePoint2d> kBar = {{-20, 0}, {20, 0}, {20, 20}, {-20, 20}};
constexpr double kBarArea = 800;

TEST(UprightSweep, MakesOneSoundSolid) {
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
        const auto solid = SweepUpright(kBar, c.path);
        ASSERT_TRUE(solid);
        EXPECT_TRUE(isSound(*solid));
        EXPECT_EQ(pieceCount(*solid), 1);
        EXPECT_NEAR(solid->volume(), c.length * kBarArea, 1e-3);
        AcDbExtents box;
        solid->getGeomExtents(box);
        EXPECT_TRUE(box.minPoint.isEqualTo(c.min, {1e-6})) << testing::PrintToString(box.minPoint);
        EXPECT_TRUE(box.maxPoint.isEqualTo(c.max, {1e-6})) << testing::PrintToString(box.maxPoint);
    }
}

TEST(UprightSweep, DoesNotLeanAfterAStepWhereTheWayTurns) {
    const auto solid =
        SweepUpright(kBar, {{}, {500, 0, 0}, {500, 0, 300}, {1000, 100, 300}, {1400, 400, 300}});
    ASSERT_TRUE(solid);
    EXPECT_TRUE(isSound(*solid));
    AcDbExtents box;
    solid->getGeomExtents(box);
    EXPECT_NEAR(box.maxPoint.z, 320, 1e-6);
    const double length = 500 + 300 + std::hypot(500, 100) + 500;
    EXPECT_NEAR(solid->volume(), length * kBarArea, 0.02 * length * kBarArea);
}

TEST(UprightSweep, RefusesWhatMakesNoBody) {
    const std::vector<AcGePoint3d> level = {{}, {500, 0, 0}};
    EXPECT_FALSE(SweepUpright({{0, 0}, {10, 10}, {10, 0}, {0, 20}}, level));
    EXPECT_FALSE(SweepUpright({{0, 0}, {10, 0}, {20, 0}}, level));
    EXPECT_FALSE(SweepUpright({}, level));
    EXPECT_FALSE(SweepUpright(kBar, {}));
    EXPECT_FALSE(SweepUpright(kBar, {{}, {0, 0, 500}}));
}

} // namespace
