#include "kivadd/boardshape/board_styles.h"
#include "platform/drawing/database.h"
#include "platform/solids/solids.h"
#include "tests/support/measures.h"

#include <gmock/gmock.h>

#include <numbers>

namespace {

constexpr int kStrip = 6;

const AcDb3dSolid& solid(const EntityList& entities, size_t index) {
    return dynamic_cast<const AcDb3dSolid&>(*entities.at(index));
}

double volume(const EntityList& entities) {
    double sum = 0;
    for (size_t i = 0; i < entities.size(); i++)
        sum += solid(entities, i).volume();
    return sum;
}

AcDbExtents extents(const EntityList& entities) {
    AcDbExtents all;
    for (const auto& entity : entities) {
        AcDbExtents one;
        if (entity->getGeomExtents(one))
            all.addExt(one);
    }
    return all;
}

// A plain strip outside of x = 0.
AcDbPolyline strip(double t) {
    return AcDbPolyline({{{0, 0}}, {{0, kThick}}, {{-t, kThick}}, {{-t, 0}}}, true);
}

BdSty_FilletRect rounded(double L, double W, double r1, double r2, double r3, double r4) {
    BdSty_FilletRect style;
    style.SetBoardDim(L, W, kThick);
    style.SetValue(r1, r2, r3, r4);
    return style;
}

BdSty_Circle circle(double diameter) {
    BdSty_Circle style;
    style.SetBoardDim(diameter, kThick);
    return style;
}

BdSty_Ellipse ellipse(double L, double W) {
    BdSty_Ellipse style;
    style.SetBoardDim(L, W, kThick);
    return style;
}

BdSty_BossDesk desk(double a, double b, double c, double ang) {
    BdSty_BossDesk style;
    style.SetBoardDim(kThick);
    style.SetValue(a, b, c, ang);
    return style;
}

BdSty_PillarSide pillarSide(double L, double W) {
    BdSty_PillarSide style;
    style.SetBoardDim(L, W, kThick);
    return style;
}

template <class Style> void expectSizes(Style style, double t, double area, double circumference) {
    double gotArea = 0, gotCircumference = 0;
    style.GetAreaCircum(t, gotArea, gotCircumference, t > 0);
    EXPECT_NEAR(gotArea, area, 1e-6);
    EXPECT_NEAR(gotCircumference, circumference, 1e-6);
}

// The outline in the drawing encloses the area that the reports get.
template <class Style> void expectOutline(Style style, double tolerance) {
    double area = 0, circumference = 0, drawn = 0;
    style.GetAreaCircum(0, area, circumference, false);
    AcDbObjectId id;
    style.GetStyleLineId(id);
    AcDbObjectPointer<AcDbCurve> outline(id);
    ASSERT_TRUE(outline && outline->isClosed() && outline->getArea(drawn));
    EXPECT_NEAR(std::abs(drawn), area * 1e6, tolerance);
}

// Core and band together fill the outline: nothing is lost or counted twice where they meet. The band may
// round the corners off, which costs some area and makes the board that much smaller.
template <class Style>
void expectFilled(Style style, double t, double areaTolerance, double rounding = 1e-6) {
    double area = 0, circumference = 0;
    style.GetAreaCircum(0, area, circumference, false);
    double full = area * 1e6 * kThick;
    AcDbPolyline section = strip(t);
    EntityList plain = style.MakeBoard(0, 0, nullptr), banded = style.MakeBoard(kStrip, t, &section);
    ASSERT_EQ(plain.size(), 1u);
    ASSERT_EQ(banded.size(), 2u);
    EXPECT_NEAR(volume(plain), full, areaTolerance * kThick);
    EXPECT_NEAR(volume(banded), full, areaTolerance * kThick);
    EXPECT_LT(solid(banded, 0).volume(), full - t * 1000 * kThick);
    AcDbExtents outer = extents(banded), board = extents(plain);
    EXPECT_TRUE(outer.minPoint.isEqualTo(board.minPoint, {rounding, 0}));
    EXPECT_TRUE(outer.maxPoint.isEqualTo(board.maxPoint, {rounding, 0}));
}

} // namespace

// Square metres and metres, worked out by hand.
TEST(StyleShapes, AreaAndCircumference) {
    expectSizes(circle(1000), 0, 0.785398, 3.141593);
    expectSizes(circle(1000), 10, 0.754296, 3.078761);
    expectSizes(rounded(600, 400, 20, 20, 20, 20), 0, 0.239657, 1.965664);
    expectSizes(rounded(600, 400, 0, 100, 0, 0), 0, 0.237854, 1.957080);
    expectSizes(ellipse(600, 400), 0, 0.188496, 1.586544);
    expectSizes(ellipse(400, 600), 0, 0.188496, 1.586544);
    expectSizes(pillarSide(600, 700), 0, 0.274560, 0.996);
    expectSizes(pillarSide(600, 700), 2, 0.272568, 0.996);
    // Two trapezoids of depth 1000: sides 1800 and 1976.328, and 1000 and 1176.327.
    expectSizes(desk(1000, 1800, 1000, 70), 0, 2.976327, 7.952654);
}

TEST(StyleShapes, OutlineEnclosesTheArea) {
    expectOutline(circle(1000), 1);
    expectOutline(rounded(600, 400, 0, 30, 60, 90), 1);
    expectOutline(ellipse(600, 400), 1);
    expectOutline(desk(1000, 1800, 1000, 70), 1);
    expectOutline(desk(600, 900, 500, 45), 1);
    expectOutline(pillarSide(600, 700),
                  2 * 20 * 20 * (1 - kPi / 4) + 1); // its report leaves the notch square
}

TEST(StyleShapes, CoreAndBandFillTheOutline) {
    expectFilled(circle(1000), 5, 1);
    expectFilled(rounded(600, 400, 20, 30, 40, 50), 5, 1);
    expectFilled(ellipse(800, 500), 5, 150); // the core is an ellipse too, which isn't at equal distance
    expectFilled(desk(1000, 1800, 1000, 70), 5, 4 * 5.1 * 5.1 * (1 - kPi / 4) + 1e-6, 3);
}

TEST(StyleShapes, SharpCornersGrowToTheBand) {
    BdSty_FilletRect style = rounded(600, 400, 1, 2, 0, 20);
    AcDbPolyline section = strip(2);
    EntityList board = style.MakeBoard(kStrip, 2, &section);
    ASSERT_EQ(board.size(), 2u);
    double r[4];
    style.GetValue(r[0], r[1], r[2], r[3]);
    EXPECT_THAT(r, testing::ElementsAre(2, 2, 0, 20));
    EXPECT_NEAR(solid(board, 0).volume(), (596 * 396 - 18 * 18 * (1 - kPi / 4)) * kThick, 1);
}

TEST(StyleShapes, PillarSideHasThreeStraightBands) {
    AcDbPolyline section = strip(2);
    EntityList board = pillarSide(600, 700).MakeBoard(1, 2, &section);
    ASSERT_EQ(board.size(), 4u);
    EXPECT_NEAR(solid(board, 1).volume(), 700 * 2 * kThick, 1e-3);
    EXPECT_NEAR(solid(board, 2).volume(), 148 * 2 * kThick, 1e-3);
    EXPECT_NEAR(solid(board, 3).volume(), 148 * 2 * kThick, 1e-3);
    AcDbExtents all = extents(board);
    EXPECT_TRUE(all.minPoint.isEqualTo({0, 0, 0}, {1e-6, 0}));
    EXPECT_TRUE(all.maxPoint.isEqualTo({600, 700, kThick}, {1e-6, 0}));
}

TEST(StyleShapes, ImpossibleSizesGiveNoBoard) {
    AcDbPolyline section = strip(30);
    EXPECT_TRUE(circle(50).MakeBoard(1, 30, &section).empty());
    EXPECT_TRUE(ellipse(400, 50).MakeBoard(1, 30, &section).empty());
    EXPECT_TRUE(circle(0).MakeBoard(0, 0, nullptr).empty());
    EXPECT_TRUE(BdSty_Random().MakeBoard(1, 30, &section).empty());
}

TEST(StyleShapes, HandleIsCutOutOfTheDoor) {
    const double panel = 400 * 700 * 18, groove = 100 * 20 * 10, slot = 400 * 3 * 3;
    BdSty_HandleDown down;
    BdSty_Handle up;
    BdSty_HwithGlass glass;
    EXPECT_NEAR(volume(down.MakeDoor(1, 400, 700, 18, {})), panel - groove - slot, 1);
    EXPECT_NEAR(volume(up.MakeDoor(-1, 400, 700, 18, {})), panel - groove - slot, 1);
    EXPECT_NEAR(volume(up.MakeDoor(1, 400, 700, 18, {1, 2, 3, 4})),
                394 * 696 * 18 - 100 * 17 * 10 - 394 * 3 * 3, 150);

    EntityList door = glass.MakeDoor(1, 400, 700, 18, {});
    ASSERT_GE(door.size(), 3u);
    EXPECT_NEAR(solid(door, 0).volume(), panel - groove - slot - 280 * 580 * 18, 1);
    AcDbExtents pane;
    ASSERT_TRUE(door[1]->getGeomExtents(pane));
    EXPECT_EQ(pane.minPoint, AcGePoint3d(60, 60, 9));
    EXPECT_EQ(pane.maxPoint, AcGePoint3d(340, 640, 9));

    up.h = up.k = 0;
    EXPECT_NEAR(volume(up.MakeDoor(1, 400, 700, 18, {})), panel, 1e-3);
}
