/*
 * Checks solids and regions against sizes worked out by hand. The helpers at the top build
 * outlines, turn them into regions and extrude these to boards or place drills, and the tests then
 * cut, sweep and transform the results and compare volume and extents with closed formulas. Volume
 * alone would miss a body in the wrong place, so many tests look at the extents too. Bad input is
 * expected to come back as false or as an empty region pointer, while a cut that leaves nothing
 * succeeds and gives a null solid.
 */
#include "platform/solids/solids.h"

#include "platform/geometry/curves.h"

#include <gtest/gtest.h>

namespace {

// Empty if the curve bounds no face. Tests that dereference the result at once rely on a good
// outline.
std::unique_ptr<AcDbRegion> region(const AcDbCurve& curve) { return AcDbRegion::createFromCurves({&curve}); }

// Runs counterclockwise from the origin and sets out along X. The sweeps below rely on that start
// and direction when they place their profile.
AcDbPolyline rectangle(double length, double width) {
    return AcDbPolyline({{{0, 0}}, {{length, 0}}, {{length, width}}, {{0, width}}}, true);
}

// Lies with one corner at the origin and its thickness upwards, from z = 0. EXPECT is used since
// ASSERT can't stand in a function that returns a value.
AcDb3dSolid board(double length, double width, double thickness) {
    AcDb3dSolid solid;
    EXPECT_TRUE(solid.extrude(*region(rectangle(length, width)), thickness));
    return solid;
}

// The cylinder is made around the origin and then moved, so z is the middle of its height: z = 9
// with a height of 18 reaches from 0 to 18, right through a board 18 thick.
AcDb3dSolid cylinderAt(double x, double y, double z, double height, double radius) {
    AcDb3dSolid solid;
    EXPECT_TRUE(solid.createCylinder(height, radius));
    solid.transformBy(AcGeMatrix3d::translation({x, y, z}));
    return solid;
}

// A failed ASSERT leaves only this helper, and the calling test goes on.
void expectExtents(const AcDbEntity& entity, AcGePoint3d min, AcGePoint3d max) {
    AcDbExtents extents;
    ASSERT_TRUE(entity.getGeomExtents(extents));
    EXPECT_LT(extents.minPoint.distanceTo(min), 1e-6) << extents.minPoint.x << ' ' << extents.minPoint.y;
    EXPECT_LT(extents.maxPoint.distanceTo(max), 1e-6) << extents.maxPoint.x << ' ' << extents.maxPoint.y;
}

const double pi = std::numbers::pi;

} // namespace

TEST(Solids, PrimitivesStandCentredAndRefuseSizesBelowZero) {
    AcDb3dSolid solid;
    ASSERT_TRUE(solid.createBox(10, 20, 30));
    EXPECT_NEAR(solid.volume(), 6000, 1e-6);
    expectExtents(solid, {-5, -10, -15}, {5, 10, 15});
    // The same solid is used again: the sphere takes the place of the box, as the extents show.
    ASSERT_TRUE(solid.createSphere(5));
    EXPECT_NEAR(solid.volume(), 4 * pi * 125 / 3, 1e-3);
    expectExtents(solid, {-5, -5, -5}, {5, 5, 5});
    // NaN is neither below nor above zero, so a plain test for size <= 0 would let it through.
    for (double bad : {0.0, -1.0, std::nan("")}) {
        EXPECT_FALSE(solid.createBox(10, bad, 30));
        EXPECT_FALSE(solid.createCylinder(10, bad));
        EXPECT_FALSE(solid.createCylinder(bad, 10));
        EXPECT_FALSE(solid.createSphere(bad));
    }
}

TEST(Solids, OutlinesThatBoundNoFaceGiveNoRegion) {
    // The edges from (0, 0) to (10, 10) and from (10, 0) to (0, 10) cross at (5, 5). The flat
    // outline runs back over its only edge, and the open one lacks the edge that would close it.
    const AcDbPolyline cross({{{0, 0}}, {{10, 10}}, {{10, 0}}, {{0, 10}}}, true);
    const AcDbPolyline flat({{{0, 0}}, {{10, 0}}}, true);
    const AcDbPolyline open({{{0, 0}}, {{10, 0}}, {{10, 10}}}, false);
    for (const AcDbPolyline* bad : {&cross, &flat, &open})
        EXPECT_FALSE(region(*bad));
    EXPECT_FALSE(region(AcDbCircle({}, {0, 0, 1}, 0)));
    EXPECT_FALSE(AcDbRegion::createFromCurves({}));
}

// Too short for an edge of their own, they mustn't take the arc beside them away, nor leave the outline open.
TEST(Solids, StepsThatAreNoneLeaveOutlinesWhole) {
    // A bulge is the tangent of a quarter of the arc's angle, so round = tan(90° / 4) makes a
    // quarter circle. The board of 600 x 400 loses a corner of 100 x 100 and gets back a quarter
    // disc of radius 100, which is 2500 pi.
    const double step = 5e-7, round = 0.41421356237309503, whole = 240000 - 10000 + 2500 * pi;
    // A vertex carries the bulge of the segment that starts at it, so the arc goes from corner to
    // end. The points before and behind lie one step off the arc's ends, on the straight edges
    // beside it.
    const AcDbPolyline::Vertex corner{{600, 300}, round}, before{{600, 300 - step}}, end{{500, 400}},
        behind{{500 - step, 400}}, a{{0, 400}}, b{{0, 0}}, c{{600, 0}};
    // The tiny step comes before the arc, after it, several times in a row, with a bulge of its
    // own, and across the seam between last and first vertex. The last outline runs the other way
    // round, so the arc starts at end and its bulge changes sign.
    const std::vector<AcDbPolyline::Vertex> outlines[] = {
        {b, c, before, corner, end, a},
        {b, c, corner, end, behind, a},
        {b, c, {{600, 300 - 3 * step}}, {{600, 300 - 2 * step}}, before, corner, end, behind, a},
        {b, c, {before.point, 0.5}, corner, end, a},
        {corner, end, a, b, c, before},
        {behind, a, b, c, before, corner, end},
        {before, c, b, a, behind, {end.point, -round}, {corner.point}},
    };
    for (const auto& outline : outlines) {
        const auto face = region(AcDbPolyline(outline, true));
        // The difference of the pointers is the index of the outline that failed.
        ASSERT_TRUE(face) << &outline - outlines;
        EXPECT_NEAR(face->area(), whole, 1e-3) << &outline - outlines;
    }
    // But between ends that are as near, an arc of radius 10 can go all the way round.
    const AcDbPolyline ring({{{0, 0}}, {{10, 0}, 40 / step}, {{10, step}}, {{0, 5}}}, true);
    // The radius is chord * (1 + b * b) / (4 * b), for a large bulge nearly chord * b / 4: 5e-7 *
    // 8e7 / 4 = 10. The disc of 100 pi hangs on a triangle with legs of 10 and 5, whose area is
    // 25. Dropping the segment for its short chord would lose the disc.
    EXPECT_NEAR(region(ring)->area(), 25 + 100 * pi, 1e-3);
}

TEST(Solids, RegionsOfAllKindsOfOutline) {
    EXPECT_NEAR(region(rectangle(600, 400))->area(), 240000, 1e-6);
    EXPECT_NEAR(region(AcDbCircle({}, {0, 0, 1}, 10))->area(), 100 * pi, 1e-6);
    // The ratio 0.5 makes the short half axis 10, so the area is pi * 20 * 10.
    EXPECT_NEAR(region(AcDbEllipse({}, {0, 0, 1}, {20, 0, 0}, 0.5))->area(), 200 * pi, 1e-6);
    // Two vertices with half circles, and segments without length between them.
    const AcDbPolyline round({{{0, 0}, 1}, {{10, 0}, 0}, {{10, 0}, 1}}, true);
    EXPECT_NEAR(region(round)->area(), 25 * pi, 1e-6);
    // Four separate lines in any order and direction.
    const AcDbLine a({0, 0, 5}, {10, 0, 5}), b({0, 20, 5}, {10, 20, 5}), c({10, 20, 5}, {10, 0, 5}),
        d({0, 0, 5}, {0, 20, 5});
    // Neighbours in this list needn't touch: a and b are opposite sides. The outline also lies at
    // z = 5, so a region isn't bound to the ground plane.
    EXPECT_NEAR(AcDbRegion::createFromCurves({&a, &b, &c, &d})->area(), 200, 1e-6);
}

TEST(Solids, ExtrusionFollowsTheOutlinesNormal) {
    // The same rectangle wound the other way must still grow upwards for a positive height and
    // downwards for a negative one.
    AcDbPolyline clockwise({{{0, 0}}, {{0, 400}}, {{600, 400}}, {{600, 0}}}, true);
    for (const AcDbPolyline& outline : {rectangle(600, 400), clockwise}) {
        AcDb3dSolid solid;
        ASSERT_TRUE(solid.extrude(*region(outline), 18));
        EXPECT_NEAR(solid.volume(), 600 * 400 * 18, 1e-3);
        expectExtents(solid, {0, 0, 0}, {600, 400, 18});
        ASSERT_TRUE(solid.extrude(*region(outline), -18));
        EXPECT_NEAR(solid.volume(), 600 * 400 * 18, 1e-3);
        expectExtents(solid, {0, 0, -18}, {600, 400, 0});
        EXPECT_FALSE(solid.extrude(*region(outline), 0));
    }
    AcDb3dSolid tapered;
    ASSERT_TRUE(tapered.extrude(*region(rectangle(100, 50)), 10, std::atan(0.1)));
    // Sides leaning in by 0.1 over a height of 10 move by 1 each, so the top is 98 x 48 and the
    // middle 99 x 49. That gives 10 / 6 * (5000 + 4 * 4851 + 4704) = 48513 1/3.
    EXPECT_NEAR(tapered.volume(), 48513 + 1.0 / 3, 1e-6);
    // The long sides are 50 apart and would meet at a height of 25 / tan(0.5), about 46, far below
    // 1000.
    EXPECT_FALSE(tapered.extrude(*region(rectangle(100, 50)), 1000, 0.5));
    const AcDbCircle peg({50, 7, 0}, {0, 0, 1}, 1);
    ASSERT_TRUE(tapered.extrude(*region(peg), 10, std::atan(0.05)));
    // A cone's stump with radius 1 below and 0.5 above: pi * 10 / 3 * (1 + 0.5 + 0.25).
    EXPECT_NEAR(tapered.volume(), std::numbers::pi * 10 / 3 * 1.75, 1e-6);
    // The radius of 1 is used up at a height of about 33.
    EXPECT_FALSE(tapered.extrude(*region(peg), 2020, 0.03));
}

TEST(Solids, CutsAreWorkedOutTogetherAndMissesAreNoFailure) {
    // The holes are 8 wide and 45 apart, from x = 40 to x = 895, so none overlap and their volumes
    // simply add up.
    AcDb3dSolid solid = board(1000, 600, 18);
    for (int i = 0; i < 20; ++i)
        ASSERT_TRUE(solid.booleanOper(AcDb::kBoolSubtract, cylinderAt(40 + 45 * i, 300, 9, 18, 4)));
    // This drill hangs far above the board. The call must succeed, and the volume below still
    // counts 20 holes.
    ASSERT_TRUE(solid.booleanOper(AcDb::kBoolSubtract, cylinderAt(0, 0, 5000, 18, 4)));
    // The copy has to keep its own state, as its volume is asked for again after the original has
    // grown.
    const AcDb3dSolid before = solid;
    EXPECT_NEAR(solid.volume(), 1000 * 600 * 18 - 20 * 16 * pi * 18, 0.01);
    expectExtents(solid, {0, 0, 0}, {1000, 600, 18});

    AcDb3dSolid knob;
    ASSERT_TRUE(knob.createBox(10, 10, 10));
    // The knob reaches from z = 18 to 28 and touches the board's top in a face without overlap,
    // clear of the holes at y = 300. Uniting therefore adds exactly its 1000.
    ASSERT_TRUE(knob.transformBy(AcGeMatrix3d::translation({500, 100, 23})));
    ASSERT_TRUE(solid.booleanOper(AcDb::kBoolUnite, knob));
    EXPECT_NEAR(solid.volume() - before.volume(), 1000, 0.01);
    ASSERT_TRUE(solid.booleanOper(AcDb::kBoolIntersect, knob));
    EXPECT_NEAR(solid.volume(), 1000, 0.01);
    // The solid is by now just the knob's shape, so nothing remains. That counts as success with a
    // null solid.
    ASSERT_TRUE(knob.booleanOper(AcDb::kBoolSubtract, solid));
    EXPECT_TRUE(knob.isNull());
}

// The corners of slanted plans are rounded, so they lie a hair beside the edge they are meant for.
TEST(Solids, ANotchBeginsAtASlantedEdge) {
    // Coarse and fine rounding, each over many angles, put the corners now a little inside the
    // edge and now a little outside.
    for (double unit : {1e-2, 1e-3, 1e-4, 1e-5, 1e-6}) {
        for (int degrees = 1; degrees < 90; degrees += 2) {
            const double angle = degrees * pi / 180;
            // Makes a block over a rectangle that is turned about the origin, with its corners
            // rounded to the unit as in a stored plan. Board and notch pass through the same
            // rounding but have different corners, so their shared edge no longer matches exactly.
            const auto solidOver = [&](double left, double right, double depth) {
                std::vector<AcDbPolyline::Vertex> corners;
                for (const auto& [x, y] : {std::pair{left, 0.0}, {right, 0.0}, {right, depth}, {left, depth}})
                    corners.push_back({{std::round((x * cos(angle) - y * sin(angle)) / unit) * unit,
                                        std::round((x * sin(angle) + y * cos(angle)) / unit) * unit}});
                AcDb3dSolid solid;
                EXPECT_TRUE(solid.extrude(*region(AcDbPolyline(corners, true)), 18));
                return solid;
            };
            AcDb3dSolid solid = solidOver(0, 1200, 600);
            ASSERT_TRUE(solid.booleanOper(AcDb::kBoolSubtract, solidOver(300, 700, 200)));
            // The notch is worth 400 * 200 * 18 = 1440000, so a cut that is lost or goes wrong
            // stands out far beyond the 500 allowed for rounding.
            EXPECT_NEAR(solid.volume(), (1200 * 600 - 400 * 200) * 18, 500) << unit << ' ' << degrees;
        }
    }
}

TEST(Solids, TransformedSolidsKeepTheirCutsInPlace) {
    AcDb3dSolid solid = board(100, 50, 18);
    solid.transformBy(AcGeMatrix3d::translation({1000, 0, 0}));
    ASSERT_TRUE(solid.booleanOper(AcDb::kBoolSubtract, cylinderAt(1010, 10, 9, 18, 4)));
    // A quarter turn takes (x, y) to (-y, x), so the hole at (1010, 10) comes to (-10, 1010).
    // Cutting there again must remove nothing, which proves that the first hole moved along with
    // the board.
    solid.transformBy(AcGeMatrix3d::rotation(pi / 2, {0, 0, 1}));
    expectExtents(solid, {-50, 1000, 0}, {0, 1100, 18});
    const double whole = 100 * 50 * 18, hole = 16 * pi * 18;
    EXPECT_NEAR(solid.volume(), whole - hole, 1e-3);
    ASSERT_TRUE(solid.booleanOper(AcDb::kBoolSubtract, cylinderAt(-10, 1010, 9, 18, 4)));
    EXPECT_NEAR(solid.volume(), whole - hole, 1e-3); // the same hole again
    solid.transformBy(AcGeMatrix3d::mirroring({0, 0, 0}, {1, 0, 0}));
    expectExtents(solid, {0, 1000, 0}, {50, 1100, 18});
    // Stretching only X makes the round hole an ellipse, and both board and hole double in volume.
    solid.transformBy(AcGeMatrix3d::scaling(AcGeScale3d{2, 1, 1}));
    EXPECT_NEAR(solid.volume(), 2 * (whole - hole), 0.5);
    // A factor of 0 would flatten the body, so it is refused.
    EXPECT_FALSE(solid.transformBy(AcGeMatrix3d::scaling(AcGeScale3d{0, 1, 1})));
}

// A band 1 thick and 18 high, outside of a board's outline.
TEST(Solids, BandsSweptAroundBoards) {
    // The profile stands upright at the given point, which must be where the path starts, and
    // reaches 1 to the outside.
    const auto band = [](AcGePoint3d at, AcGeVector3d outwards) {
        const AcGeVector3d up{0, 0, 18};
        return AcDb3dPolyline({at, at + outwards, at + outwards + up, at + up}, true);
    };
    AcDb3dSolid solid;
    ASSERT_TRUE(solid.extrudeAlongPath(*region(band({0, 0, 0}, {0, -1, 0})), rectangle(1000, 600)));
    // The corners are full squares and not rounded off: 1002 * 602 - 1000 * 600 = 3204 of area,
    // times 18.
    EXPECT_NEAR(solid.volume(), (1002 * 602 - 1000 * 600) * 18, 1e-3);
    expectExtents(solid, {-1, -1, 0}, {1001, 601, 18});

    // With the start in the middle of an edge, the seam must close flush and the volume stay the
    // same.
    const AcDbPolyline startsMidEdge({{{500, 0}}, {{1000, 0}}, {{1000, 600}}, {{0, 600}}, {{0, 0}}}, true);
    ASSERT_TRUE(solid.extrudeAlongPath(*region(band({500, 0, 0}, {0, -1, 0})), startsMidEdge));
    EXPECT_NEAR(solid.volume(), (1002 * 602 - 1000 * 600) * 18, 1e-3);

    // The inner corners have a radius of 0.1, much less than the band's width of 1, and the outer
    // ones 1.1.
    const double r = 0.1, quarter = std::tan(pi / 8);
    const AcDbPolyline tinyCorners({{{r, 0}},
                                    {{1000 - r, 0}, quarter},
                                    {{1000, r}},
                                    {{1000, 600 - r}, quarter},
                                    {{1000 - r, 600}},
                                    {{r, 600}, quarter},
                                    {{0, 600 - r}},
                                    {{0, r}, quarter}},
                                   true);
    ASSERT_TRUE(solid.extrudeAlongPath(*region(band({r, 0, 0}, {0, -1, 0})), tinyCorners));
    // Rounding four corners with radius r takes (4 - pi) * r * r from a rectangle, here once for
    // the outer outline and once for the inner one.
    const double ring = 1002 * 602 - (4 - pi) * 1.1 * 1.1 - (1000 * 600 - (4 - pi) * r * r);
    EXPECT_NEAR(solid.volume(), ring * 18, 0.01);

    ASSERT_TRUE(
        solid.extrudeAlongPath(*region(band({100, 0, 0}, {1, 0, 0})), AcDbCircle({}, {0, 0, 1}, 100)));
    EXPECT_NEAR(solid.volume(), pi * (101 * 101 - 100 * 100) * 18, 0.01);
    ASSERT_TRUE(solid.extrudeAlongPath(*region(band({0, 0, 0}, {0, -1, 0})), AcDbLine({}, {500, 0, 0})));
    EXPECT_NEAR(solid.volume(), 500 * 18, 1e-3);
    EXPECT_FALSE(solid.extrudeAlongPath(*region(band({0, 0, 0}, {0, -1, 0})), AcDbLine({}, {})));
    // Along its own plane a profile sweeps nothing.
    EXPECT_FALSE(solid.extrudeAlongPath(*region(rectangle(10, 10)), AcDbLine({}, {500, 0, 0})));
}

TEST(Solids, FreeCurvesAreMeasuredAsExactlyAsRoundOnes) {
    // A closed wave about a circle.
    SplineShape wave;
    wave.degree = 3;
    // The angle is divided by 20 and not 21, so the last control point falls on the first and the
    // wave closes.
    constexpr int kPoints = 21;
    for (int i = 0; i < kPoints; ++i) {
        const double angle = 2 * pi * i / (kPoints - 1), radius = i % 2 ? 360 : 300;
        wave.controlPoints.push_back({radius * std::cos(angle), radius * std::sin(angle), 0});
        // Gives 0 four times and then 1 to 17. With the four knots of 18 added after the loop
        // there are 25, which is 21 points + degree + 1, and the curve starts and ends on its
        // outer control points.
        wave.knots.push_back(std::clamp(i - 3, 0, kPoints - 3));
    }
    wave.knots.insert(wave.knots.end(), 4, kPoints - 3);
    const auto outline = AcDbCurve::create(Curve{wave});
    // The area by the shoelace formula over a fine polyline, as a measure independent of the
    // modeller. It is positive since the wave runs counterclockwise.
    double area = 0;
    const std::vector<AcGePoint3d> points = outline->points(20000);
    for (size_t i = 1; i < points.size(); ++i)
        area += (points[i - 1].x * points[i].y - points[i].x * points[i - 1].y) / 2;
    AcDb3dSolid solid;
    ASSERT_TRUE(solid.extrude(*region(*outline), 18));
    EXPECT_NEAR(solid.volume() / (area * 18), 1, 1e-6);

    // A half round bar bent into a ring.
    const AcDbPolyline bar({{{0, 0}}, {{0, 18}, 1}}, true);
    const auto section = region(bar);
    // Stands the section up at the start of the circle: its Y becomes Z, and its X points to the
    // centre. The arc bulges towards the section's negative X and so away from the centre.
    section->transformBy(AcGeMatrix3d().setCoordSystem({2000, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 1, 0}));
    ASSERT_TRUE(solid.extrudeAlongPath(*section, AcDbCircle({}, {0, 0, 1}, 2000)));
    // Area times the way of its centroid. A half disc of radius 9 has its centroid 4 * 9 / (3 *
    // pi) = 12 / pi from the straight side, here outwards.
    EXPECT_NEAR(solid.volume() / (81 * pi / 2 * 2 * pi * (2000 + 12 / pi)), 1, 1e-9);
}

TEST(Solids, TakenFromItselfNothingIsLeft) {
    AcDb3dSolid solid = board(100, 50, 18);
    // The solid is its own operand, so booleanOper mustn't change it before it has read the
    // argument.
    ASSERT_TRUE(solid.booleanOper(AcDb::kBoolUnite, solid));
    EXPECT_NEAR(solid.volume(), 100 * 50 * 18, 1e-3);
    ASSERT_TRUE(solid.booleanOper(AcDb::kBoolSubtract, solid));
    EXPECT_TRUE(solid.isNull());
}

// A strip 3 wide round outlines whose arcs meet in corners: its middle line is longer than the outline by
// half the width times all turns, a corner counting 2 tan(angle / 2).
TEST(Solids, SweepsRoundCornersOfArcsAreWhole) {
    const AcDbPolyline outlines[] = {
        AcDbPolyline({{{400, 0}, 0.3}, {{0, 0}}}, true),
        AcDbPolyline({{{0, 0}, 0.4}, {{400, 0}, 0.3}}, true),
    };
    // An arc turns by 4 atan(bulge). The two corners share what is missing to a full turn, so each
    // turns by pi - 2 atan(0.3) in the first outline.
    const double turns[] = {4 * std::atan(0.3) + 4 * std::tan(pi / 2 - std::atan(0.3)),
                            4 * (std::atan(0.3) + std::atan(0.4)) +
                                4 * std::tan(pi / 2 - std::atan(0.3) - std::atan(0.4))};
    for (int i = 0; i < 2; ++i) {
        const Curve outline = outlines[i].curve();
        const AcGePoint3d at = outline.startPoint();
        // The direction of travel crossed with Z points to the right, which is outside as both
        // outlines run counterclockwise.
        const AcGeVector3d out = outline.firstDeriv(0).crossProduct({0, 0, 1}).normal() * 3, up{0, 0, 18};
        AcDb3dSolid strip;
        ASSERT_TRUE(strip.extrudeAlongPath(
            *region(AcDb3dPolyline({at, at + out, at + out + up, at + up}, true)), outlines[i]));
        // The middle line lies 1.5 outside. For the first outline that adds about 1.5 * 14.5 =
        // 21.7 to a length of some 824, so even one missing corner would exceed the tolerance.
        const double volume = 3 * 18 * (outline.length() + 1.5 * turns[i]);
        EXPECT_NEAR(strip.volume() / volume, 1, 2e-3) << i;
    }
}
