#include "kivhardware/model/standard_layout.h"

#include <gtest/gtest.h>

TEST(StandardLayout, AutomaticDistancesKeepToTheDrillPitch) {
    constexpr double kept = -1;
    const struct {
        double length;
        int count;
        double L1, L2, L3;
    } cases[] = {
        {600, 1, 300, kept, kept},    {600, 2, 44, 512, kept},
        {600, 3, 44, 256, kept},      {600, 4, 44, 512 / 3.0, 512 / 3.0},
        {600, 5, 44, 160, 96},        {300, 4, 54, 224 / 3.0, 128 / 3.0},
        {300, 5, 54, 64, 32},         {200, 4, 36, 32, 64},
        {300.25, 2, 54.1, 192, kept}, {100, 5, 50, 32, -32},
        {100, 2, 34, 32, kept},       {60, 2, 14, 32, kept},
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

// Whatever is wished for, every fitting has a place of its own in the joint, with wood around it.
TEST(StandardLayout, WhatIsProposedFitsTheJoint) {
    for (const LayoutStyle style :
         {LayoutStyle::EccentricsAndDowels, LayoutStyle::Eccentrics, LayoutStyle::Dowels}) {
        for (int length = 24; length < 700; ++length) {
            for (int wished = 1; wished <= 5; ++wished) {
                const int count = countWithRoom(style, length, wished);
                // The dowels beside a single eccentric keep to the drill pitch as long as they can.
                const double ofWood = count == 1 && length >= 72 ? kHalfHole : 12;
                double L1 = 0, L2 = 0, L3 = 0, last = 0;
                CalcBiasDowelAutoLayout(length, count, L1, L2, L3);
                bool apart = true;
                FittingKind before{};
                for (const LayoutRow& row : standardRows(style, count, length, L1, L2, L3, 9)) {
                    const bool oneHole =
                        row.increment == 0 && row.kind == FittingKind::Dowel && row.kind == before;
                    apart = apart && (row.increment >= ofWood || oneHole);
                    last += row.increment;
                    before = row.kind;
                }
                ASSERT_TRUE(apart && length - last >= ofWood - 0.3)
                    << wished << " wished in style " << int(style) << " on " << length;
            }
        }
    }
    EXPECT_EQ(standardRows(LayoutStyle::EccentricsAndDowels, 1, 80, 40, 0, 0, 9).front().increment, 8);
    EXPECT_EQ(standardRows(LayoutStyle::EccentricsAndDowels, 1, 70, 35, 0, 0, 9).front().increment, 12);
    EXPECT_EQ(countWithRoom(LayoutStyle::EccentricsAndDowels, 60, 3), 1);
    EXPECT_EQ(countWithRoom(LayoutStyle::Dowels, 60, 3), 2);
    EXPECT_EQ(countWithRoom(LayoutStyle::EccentricsAndDowels, 600, 5), 5);
}
