/*
 * Runs the automatic dowel layout over joint lengths and dowel counts, checking the edge distance
 * and gaps it returns through its reference arguments.
 */
#include "kivhardware/placement/standard_layout.h"

#include <gtest/gtest.h>

TEST(StandardLayout, AutomaticDistancesKeepToTheDrillPitch) {
    // Seeds the outputs, so a distance the count does not need must come back untouched.
    constexpr double kept = -1;
    const struct {
        double length;
        int count;
        // Five on 600: 44 + 160 + 96 + 96 + 160 + 44.
        double L1, L2, L3;
    } cases[] = {
        {600, 1, 300, kept, kept},    {600, 2, 44, 512, kept},
        {600, 3, 44, 256, kept},      {600, 4, 44, 512 / 3.0, 512 / 3.0},
        {600, 5, 44, 160, 96},        {300, 4, 54, 224 / 3.0, 128 / 3.0},
        {300, 5, 54, 64, 32},         {200, 4, 36, 32, 64},
        {300.25, 2, 54.1, 192, kept}, {100, 5, 50, 32, -32},
    };
    for (const auto& [length, count, first, outer, inner] : cases) {
        SCOPED_TRACE(testing::Message() << count << " on " << length);
        double L1 = kept, L2 = kept, L3 = kept;
        CalcBiasDowelAutoLayout(length, count, L1, L2, L3);
        EXPECT_DOUBLE_EQ(L1, first);
        EXPECT_NEAR(L2, outer, 1e-9);
        EXPECT_NEAR(L3, inner, 1e-9);
    }
}
