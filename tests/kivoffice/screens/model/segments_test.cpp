/*
 * Changes one thing at a time in a copy of a segment and checks both comparisons against the
 * original: the operator, which asks whether they are the same furniture, and KestrelEqual, which
 * also minds which face is which.
 */
#include "kivoffice/screens/model/segments.h"

#include <gtest/gtest.h>

#include <functional>

TEST(ScreenSegments, AreEqualAsFurnitureOrAsTheyStand) {
    ScrSegment original(1200, 900);
    // The faces must differ, or turning the segment round would change nothing.
    original.side1.emplace_back(300, ScrLay::Glass);
    original.side1[0].text1 = "Blue";
    // The centre is left at the origin, so the radius is 1000. A centre at 1000,1000,70 keeps that
    // radius in plan and compares equal; one at 1,0,0 makes it 999 and doesn't.
    original.unit = {.startPt = {1000, 0, 0}, .isArc = true};
    const struct {
        const char* change;
        std::function<void(ScrSegment&)> make;
        bool asFurniture, asItStands;
    } cases[] = {
        {"turned round", [](ScrSegment& s) { s.ExchangeSide(); }, true, false},
        {"both faces alike", [](ScrSegment& s) { s.CopySide1ToSide2(); }, false, false},
        {"other capitals", [](ScrSegment& s) { s.side1[0].text1 = "BLUE"; }, true, true},
        {"a hair higher", [](ScrSegment& s) { s.side1[0].height += 1e-9; }, false, false},
        {"values that don't count", [](ScrSegment& s) { s.side1[0].extValue1 = 5; }, true, true},
        {"elsewhere",
         [](ScrSegment& s) {
             s.unit.centerPt = {1000, 1000, 70};
         },
         true, true},
        {"another radius",
         [](ScrSegment& s) {
             s.unit.centerPt = {1, 0, 0};
         },
         false, false},
        {"another product", [](ScrSegment& s) { s.product.type = "PF-12"; }, false, false},
        {"a cut-out", [](ScrSegment& s) { s.caves.emplace_back(); }, false, true},
    };
    for (const auto& [change, make, asFurniture, asItStands] : cases) {
        ScrSegment changed = original;
        make(changed);
        EXPECT_EQ(changed == original, asFurniture) << change;
        EXPECT_EQ(changed.KestrelEqual(original), asItStands) << change;
    }
}
