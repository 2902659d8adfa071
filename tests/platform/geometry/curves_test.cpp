/*
 * Checks Curve against a table of shapes whose length, area, ends and box are known. Each row goes
 * through measuring, finding places, splitting, reversing and transforming, so a new row has to
 * suit all five tests: it needs a length above zero and an area, and its max must be true, because
 * points beyond max serve as places off the curve. The other tests bring shapes of their own for
 * what the table can't hold, such as splines with gaps, curves without size, exact counts of
 * points and the choice of a normal.
 */
#include "near.h"
#include "tests/support/measures.h"

using std::numbers::pi;

namespace {

using Vertices = std::vector<OutlineShape::Vertex>;

// A vertex's bulge shapes the span that begins there: 0 is straight, 1 a half circle to the left
// of centre run counterclockwise, and a negative one runs clockwise. The elevation is measured
// along the normal.
Curve outline(Vertices vertices, bool closed, double elevation = 0,
              AcGeVector3d normal = AcGeVector3d::kZAxis) {
    return {OutlineShape{std::move(vertices), closed, elevation, normal}};
}

// One quadratic span with weights draws a kQuarterBulge circle exactly.
SplineShape quarterCircle(double radius) {
    // The middle control point is the corner where the tangents of both ends meet. Its weight has
    // to be the cosine of half the arc's angle, here 45 degrees, or the curve would leave the
    // circle.
    std::vector<AcGePoint3d> points{{radius, 0, 0}, {radius, radius, 0}, {0, radius, 0}};
    return {2, points, {0, 0, 0, 1, 1, 1}, {1, std::sqrt(0.5), 1}};
}

// Each quarter has weights of its own and begins with the last point of the one before, as some programs
// write it.
SplineShape halfCircleInParts(double radius) {
    SplineShape spline = quarterCircle(radius);
    spline.controlPoints.insert(spline.controlPoints.end(),
                                {{0, radius, 0}, {-radius, radius, 0}, {-radius, 0, 0}});
    // Only the ratio of weights within a quarter matters, and 2, root 2, 2 is the first quarter's
    // doubled. The weight thus jumps from 1 to 2 at the joint, which is why the point there is
    // listed twice.
    spline.weights.insert(spline.weights.end(), {2, std::sqrt(2), 2});
    // The knots become 0, 1 and 2, three times each: nine for six control points of degree 2. With
    // the inner knot threefold, nothing but the repeated point holds the halves together.
    spline.knots.insert(spline.knots.end(), 3, 2);
    return spline;
}

// For an open curve, area is what it encloses with the chord from its end back to its start: the
// path in space has legs of 5 and 3 and so 7.5. A closed curve has the same start and end.
struct Measured {
    const char* what;
    Curve curve;
    AcGePoint3d start, end;
    double length, area;
    AcGePoint3d min, max;
};

std::vector<Measured> measured() {
    AcGeVector3d front{0, -1, 0}; // the plane of an upright board: its x runs along the world's, its y up
    // The arc from 45 to 180 degrees sweeps 0.75 pi, so its length is 7.5 pi, and its box reaches
    // up to 10 because the top of the circle lies within it. The arc from 270 to 90 degrees passes
    // angle 0 and is a half circle, not a negative sweep. Both ellipses have half axes of 4 and 3;
    // their length has no simple formula and stands as a number. The upright outline has elevation
    // 5 along a normal that points to negative y, hence -5.
    return {
        {"line", {LineShape{{1, 2, 3}, {4, 6, 3}}}, {1, 2, 3}, {4, 6, 3}, 5, 0, {1, 2, 3}, {4, 6, 3}},
        {"circle",
         {ArcShape{{10, 10, 5}, {0, 0, 1}, 5}},
         {15, 10, 5},
         {15, 10, 5},
         10 * pi,
         25 * pi,
         {5, 5, 5},
         {15, 15, 5}},
        {"upright circle",
         {ArcShape{{0, 0, 0}, front, 5}},
         {5, 0, 0},
         {5, 0, 0},
         10 * pi,
         25 * pi,
         {-5, 0, -5},
         {5, 0, 5}},
        {"arc past a kQuarterBulge",
         {ArcShape{{}, {0, 0, 1}, 10, pi / 4, pi}},
         {std::sqrt(50), std::sqrt(50), 0},
         {-10, 0, 0},
         7.5 * pi,
         50 * (0.75 * pi - std::sin(0.75 * pi)),
         {-10, 0, 0},
         {std::sqrt(50), 10, 0}},
        {"arc over angle 0",
         {ArcShape{{}, {0, 0, 1}, 10, 1.5 * pi, pi / 2}},
         {0, -10, 0},
         {0, 10, 0},
         10 * pi,
         50 * pi,
         {0, -10, 0},
         {10, 10, 0}},
        {"ellipse",
         {EllipseShape{{1, 1, 0}, {0, 0, 1}, {0, 4, 0}, 0.75}},
         {1, 5, 0},
         {1, 5, 0},
         22.1034921607,
         12 * pi,
         {-2, -3, 0},
         {4, 5, 0}},
        {"ellipse whose major axis is the shorter",
         {EllipseShape{{}, {0, 0, 1}, {3, 0, 0}, 4 / 3.0}},
         {3, 0, 0},
         {3, 0, 0},
         22.1034921607,
         12 * pi,
         {-3, -4, 0},
         {3, 4, 0}},
        {"spline", {quarterCircle(10)}, {10, 0, 0}, {0, 10, 0}, 5 * pi, 25 * pi - 50, {0, 0, 0}, {10, 10, 0}},
        {"spline in parts",
         {halfCircleInParts(10)},
         {10, 0, 0},
         {-10, 0, 0},
         10 * pi,
         50 * pi,
         {-10, 0, 0},
         {10, 10, 0}},
        {"rectangle",
         outline({{{0, 0}}, {{600, 0}}, {{600, 400}}, {{0, 400}}}, true, 18),
         {0, 0, 18},
         {0, 0, 18},
         2000,
         240000,
         {0, 0, 18},
         {600, 400, 18}},
        {"rectangle that repeats its corners",
         outline({{{0, 0}}, {{0, 0}}, {{6, 0}}, {{6, 4}}, {{6, 4}}, {{0, 4}}, {{0, 0}}}, true),
         {0, 0, 0},
         {0, 0, 0},
         20,
         24,
         {0, 0, 0},
         {6, 4, 0}},
        {"two half circles",
         outline({{{10, 0}, 1}, {{-10, 0}, 1}}, true),
         {10, 0, 0},
         {10, 0, 0},
         20 * pi,
         100 * pi,
         {-10, -10, 0},
         {10, 10, 0}},
        {"clockwise half circle with its diameter",
         outline({{{0, 0}, -1}, {{20, 0}}}, true),
         {0, 0, 0},
         {0, 0, 0},
         20 + 10 * pi,
         50 * pi,
         {0, 0, 0},
         {20, 10, 0}},
        {"upright outline",
         outline({{{0, 0}}, {{6, 0}}, {{6, 4}}}, true, 5, front),
         {0, -5, 0},
         {0, -5, 0},
         10 + std::sqrt(52),
         12,
         {0, -5, 0},
         {6, -5, 4}},
        {"path in space",
         {PathShape{{{0, 0, 0}, {0, 0, 5}, {3, 0, 5}}}},
         {0, 0, 0},
         {3, 0, 5},
         8,
         7.5,
         {0, 0, 0},
         {3, 0, 5}},
    };
}

} // namespace

TEST(Curves, AreMeasured) {
    for (const Measured& m : measured()) {
        SCOPED_TRACE(m.what);
        EXPECT_THAT(m.curve.startPoint(), Near(m.start));
        EXPECT_THAT(m.curve.endPoint(), Near(m.end));
        EXPECT_EQ(m.curve.isClosed(), (m.start - m.end).length() < 1e-6);
        EXPECT_NEAR(m.curve.length(), m.length, 1e-6);
        // Starts with a value no area can have, so an area of 0, as the line's, must really have
        // been written.
        double area = -1;
        EXPECT_TRUE(m.curve.area(area));
        // The tolerance grows with the area, since a fixed one would be too strict for the 240000
        // of the rectangle.
        EXPECT_NEAR(area, m.area, 1e-6 * std::max(1.0, m.area));
        AcGePoint3d min, max;
        EXPECT_TRUE(m.curve.extents(min, max));
        EXPECT_THAT(min, Near(m.min));
        EXPECT_THAT(max, Near(m.max));
    }
}

TEST(Curves, FindTheSamePlaceByDistanceAndByParameter) {
    for (const Measured& m : measured()) {
        SCOPED_TRACE(m.what);
        // Half of the rectangle's length of 2000 is exactly its corner at 600,400, so places where
        // the direction jumps are tried too.
        for (double part : {0.0, 0.1, 0.37, 0.5, 0.93}) {
            AcGePoint3d point;
            double param;
            ASSERT_TRUE(m.curve.pointAtDist(m.length * part, point));
            ASSERT_TRUE(m.curve.paramAtPoint(point, param));
            EXPECT_THAT(m.curve.pointAtParam(param), Near(point));
            // The tangent leads to the next point.
            AcGePoint3d next;
            ASSERT_TRUE(m.curve.pointAtDist(m.length * part + 1e-4, next));
            // The small step beyond the parameter makes the derivative that of the side that
            // follows a corner, as next lies on that side. The angle may differ a little because a
            // curve bends between the two points.
            EXPECT_LT(m.curve.firstDeriv(param + 1e-7).angleTo(next - point), 1e-2);
            // Beside the curve, the nearest point is the foot.
            AcGePoint3d beside = point + m.curve.firstDeriv(param + 1e-7).perpVector() * 1e-3;
            // Not an equality: beside a corner another side may be nearer than the point started
            // from.
            EXPECT_LE(m.curve.closestPointTo(beside).distanceTo(beside), 1e-3 + 1e-9);
        }
        AcGePoint3d point;
        // Distances don't wrap around, even on a closed curve.
        EXPECT_FALSE(m.curve.pointAtDist(m.length + 1, point));
        EXPECT_FALSE(m.curve.pointAtDist(-1, point));
        double param;
        EXPECT_FALSE(m.curve.paramAtPoint(m.max + AcGeVector3d{1, 1, 1}, param));
    }
}

TEST(Curves, HaveABoxThatHoldsAllOfASpline) {
    // The doubled inner knot parts this spline of degree 1 in two: it ends at 10,0 and goes on at
    // 10,5. The box has to hold both parts.
    SplineShape apart{1, {{0, 0, 0}, {10, 0, 0}, {10, 5, 0}, {20, 5, 0}}, {0, 0, 1, 1, 2, 2}, {}};
    SplineShape longOne{1, {}, {0}, {}}; // with a single peak
    // One control point in 3000 stands 5 high, and degree 1 makes the curve go through it. A box
    // taken from a few sample points would miss it.
    for (int i = 0; i < 3000; ++i) {
        longOne.controlPoints.push_back({i / 150.0, i == 777 ? 5.0 : 0, 0});
        longOne.knots.push_back(i);
    }
    longOne.knots.push_back(2999);
    longOne.controlPoints.back().x = 20;
    for (const SplineShape& spline : {apart, longOne}) {
        AcGePoint3d min, max;
        EXPECT_TRUE(Curve{spline}.extents(min, max));
        EXPECT_THAT(min, Near(AcGePoint3d{0, 0, 0}));
        EXPECT_THAT(max, Near(AcGePoint3d{20, 5, 0}));
    }
}

TEST(Curves, WithoutSizeAnswerHarmlessly) {
    // These have nothing to measure: a line between equal points, too few control points or
    // vertices, or values that aren't finite. 1e300 is finite, but its square overflows, so a
    // check of the input alone wouldn't do.
    Curve curves[] = {{},
                      {LineShape{{1, 1, 1}, {1, 1, 1}}},
                      {ArcShape{}},
                      {EllipseShape{}},
                      {SplineShape{}},
                      {SplineShape{3, {{0, 0, 0}, {1, 0, 0}}, {0, 1}, {}}},
                      outline({}, true),
                      outline({{{5, 5}, 1}}, true),
                      outline({{{5, 5}}, {{5, 5}}, {{5, 5}}}, false),
                      {PathShape{}},
                      // As a damaged file may give them.
                      {LineShape{{0, 0, 0}, {HUGE_VAL, 0, 0}}},
                      {ArcShape{{NAN, 0, 0}, {0, 0, 1}, 5}},
                      {EllipseShape{{}, {0, 0, 1}, {1e300, 0, 0}, 0.5}},
                      {SplineShape{1, {{0, 0, 0}, {NAN, 0, 0}}, {0, 0, 1, 1}, {}}},
                      {SplineShape{1, {{}, {1, 0, 0}, {1, 0, 0}, {}}, {0, 0, 1, 1, 2, 2}, {1, 1, 0, 1}}},
                      outline({{{0, 0}}, {{1e300, 0}, 1}}, true)};
    for (Curve& curve : curves) {
        SCOPED_TRACE(curve.shape.index());
        AcGePoint3d point;
        double number;
        EXPECT_EQ(curve.length(), 0);
        EXPECT_FALSE(curve.isClosed() || curve.isPlanar());
        EXPECT_FALSE(curve.area(number) || curve.pointAtDist(0, point));
        EXPECT_TRUE(curve.offset(5).empty());
        EXPECT_TRUE(curve.splitAtParams({0.5}).empty());
        EXPECT_TRUE(curve.points(12).empty());
        // Nothing is checked of these calls but that they come back.
        curve.reverse();
        curve.transformBy(AcGeMatrix3d::scaling(2));
        curve.startPoint();
    }
    // The line without length was still moved: its point 1,1,1 is scaled to 2,2,2.
    EXPECT_THAT(curves[1].endPoint(), Near(AcGePoint3d{2, 2, 2}));
}

// Only curved spans are divided into steps; a straight one gives just its ends. The rectangle has
// its four corners and the first again, 5 whatever the steps. The open outline has two points for
// its straight span and 5 more along the arc, so 7.
TEST(Curves, AreDividedIntoPointsWithTheFirstOneAgainAtTheEnd) {
    struct {
        Curve curve;
        int steps;
        size_t count;
    } cases[] = {
        {outline({{{0, 0}}, {{600, 0}}, {{600, 400}}, {{0, 400}}}, true), 12, 5},
        {outline({{{0, 0}}, {{10, 0}, kQuarterBulge}, {{20, 10}}}, false), 5, 7},
        {{ArcShape{{}, {0, 0, 1}, 5}}, 20, 21},
        {{EllipseShape{{}, {0, 0, 1}, {5, 0, 0}, 0.5}}, 20, 21},
        {{quarterCircle(5)}, 8, 9},
        {{LineShape{{}, {1, 1, 1}}}, 8, 2},
    };
    for (const auto& c : cases) {
        std::vector<AcGePoint3d> points = c.curve.points(c.steps);
        ASSERT_EQ(points.size(), c.count);
        EXPECT_THAT(points.front(), Near(c.curve.startPoint()));
        EXPECT_THAT(points.back(), Near(c.curve.endPoint()));
    }
    // In two steps, the third point is the middle of the arc around 10,10 with radius 10, at 45
    // degrees below its centre: root 50 to the right and root 50 down.
    double diagonal = std::sqrt(50);
    EXPECT_THAT(cases[1].curve.points(2)[2], Near(AcGePoint3d{10 + diagonal, 10 - diagonal, 0}));
}

TEST(Curves, AreNearestAtAnEndWhereThePointLiesBeyond) {
    // The endless line would give -7,0 and the whole circle a point on its left side, neither of
    // which is on the curve. Of the arc's ends, 0,10 is about 22 away and 10,0 about 30.
    Curve line{LineShape{{}, {10, 0, 0}}}, arc{ArcShape{{}, {0, 0, 1}, 10, 0, pi / 2}};
    EXPECT_THAT(line.closestPointTo({-7, 3, 0}), Near(AcGePoint3d{0, 0, 0}));
    EXPECT_THAT(arc.closestPointTo({-20, 1, 0}), Near(AcGePoint3d{0, 10, 0}));
}

TEST(Curves, SplitIntoPiecesThatFollowEachOther) {
    for (const Measured& m : measured()) {
        SCOPED_TRACE(m.what);
        // The cuts lie at 0.8, 0.5 and 0.2 of the length, so they come in falling order and
        // splitAt has to sort them. The fourth is off the curve and must be passed over, which
        // leaves four pieces.
        std::vector<AcGePoint3d> cuts(3);
        for (int i = 0; i < 3; ++i)
            ASSERT_TRUE(m.curve.pointAtDist(m.length * (0.8 - 0.3 * i), cuts[i]));
        cuts.push_back(m.max + AcGeVector3d{5, 5, 5}); // not on the curve
        std::vector<Curve> pieces = splitAt(m.curve, cuts);
        ASSERT_EQ(pieces.size(), 4u);
        double sum = 0;
        // Follows the pieces from start to end, so a gap, a piece run backwards or a wrong order
        // fails here. A closed curve is also opened at its start: its last piece isn't joined to
        // the first.
        AcGePoint3d at = m.start;
        for (const Curve& piece : pieces) {
            EXPECT_THAT(piece.startPoint(), Near(at));
            at = piece.endPoint();
            sum += piece.length();
        }
        EXPECT_THAT(at, Near(m.end));
        EXPECT_NEAR(sum, m.length, 1e-6);
    }
}

TEST(Curves, SplitAtTheirCornersWithoutEmptyPieces) {
    Curve board = outline({{{0, 0}}, {{600, 0}}, {{600, 400}}, {{0, 400}}}, true);
    // The cut at 0,0 falls on the place where the outline starts and ends, and must not add a
    // piece without length. The edges follow the outline, so the first is the lower one and the
    // last the left one.
    std::vector<Curve> edges = splitAt(board, {{600, 0, 0}, {600, 400, 0}, {0, 400, 0}, {0, 0, 0}});
    ASSERT_EQ(edges.size(), 4u);
    EXPECT_NEAR(edges[0].length(), 600, 1e-9);
    EXPECT_NEAR(edges[3].length(), 400, 1e-9);
    // A cut without width still leaves two edges two millionths apart.
    EXPECT_EQ(splitAt(board, {{300, 0, 0}, {300.000002, 0, 0}}).size(), 3u);
}

TEST(Curves, ReversedRunTheSameWayBack) {
    for (const Measured& m : measured()) {
        SCOPED_TRACE(m.what);
        Curve back = m.curve;
        back.reverse();
        EXPECT_THAT(back.startPoint(), Near(m.end));
        for (double part : {0.1, 0.4, 0.8}) {
            AcGePoint3d there, here;
            ASSERT_TRUE(m.curve.pointAtDist(m.length * part, there));
            // What lies a tenth along the curve lies nine tenths along the reversed one.
            ASSERT_TRUE(back.pointAtDist(m.length * (1 - part), here));
            EXPECT_NEAR(here.distanceTo(there), 0, 1e-5);
        }
    }
}

TEST(Curves, GoWhereAMatrixTakesThem) {
    AcGeMatrix3d matrices[] = {
        AcGeMatrix3d::translation({5, 6, 7}),
        AcGeMatrix3d::rotation(1, {1, 2, 3}, {4, 5, 6}),
        AcGeMatrix3d::mirroring({3, 0, 0}, {1, 0, 0}),
        AcGeMatrix3d::mirroring({0, 0, 0}, {0, 0, 1}),
        AcGeMatrix3d::rotation(2, {1, 0, 0}) * AcGeMatrix3d::mirroring({1, 1, 1}, {1, 1, 0}),
        AcGeMatrix3d::mirroring({1, 1, 1}, {1, 2, 3}) * AcGeMatrix3d::scaling(2.5),
        AcGeMatrix3d::scaling(AcGeScale3d{3, -1, 2}),
    };
    for (const AcGeMatrix3d& matrix : matrices) {
        // The last matrix stretches each axis differently, so shapes don't stay similar. It is
        // known by its place in the array, so this index has to follow if the array changes.
        bool similar = &matrix != &matrices[6];
        for (const Measured& m : measured()) {
            SCOPED_TRACE(m.what);
            Curve moved = m.curve;
            auto shape = std::get_if<OutlineShape>(&m.curve.shape);
            bool arcs = shape && std::any_of(shape->vertices.begin(), shape->vertices.end(),
                                             [](auto& v) { return v.bulge != 0; });
            // A circle stretched like this can become an ellipse, but a bulge describes only
            // circular arcs, so an outline that has one refuses.
            ASSERT_EQ(moved.transformBy(matrix), similar || !arcs);
            if (!similar && arcs)
                continue;
            // Compares places rather than parameters, since a moved curve may start or count
            // differently and still be right.
            for (const AcGePoint3d& p : m.curve.points(7))
                EXPECT_LE(moved.closestPointTo(matrix * p).distanceTo(matrix * p), 1e-6);
            if (similar) {
                // Only a similar shape has its length multiplied by one factor. scale() has to be
                // positive for mirrorings too.
                EXPECT_NEAR(moved.length(), m.length * matrix.scale(), 1e-5);
            }
        }
    }
}

TEST(Curves, MirroredInTheirPlaneKeepTheirNormalAndTurnTheirBulges) {
    // Mirroring turns the sense of rotation. It could be kept by turning the normal over, but the
    // normal has to stay upright, so the bulge changes its sign instead. The mirror lies at y 9,
    // which takes 0 to 18.
    Curve handle = outline({{{0, 0}}, {{10, 0}, kQuarterBulge}, {{20, 10}}}, false);
    ASSERT_TRUE(handle.transformBy(AcGeMatrix3d::mirroring({0, 9, 0}, {0, 1, 0})));
    const auto& shape = std::get<OutlineShape>(handle.shape);
    EXPECT_THAT(shape.normal, Near(AcGeVector3d::kZAxis));
    EXPECT_NEAR(shape.vertices[1].bulge, -kQuarterBulge, 1e-12);
    EXPECT_NEAR(shape.vertices[1].point.y, 18, 1e-12);

    Curve hole{ArcShape{{5, 5, 0}, {0, 0, 1}, 2}};
    ASSERT_TRUE(hole.transformBy(AcGeMatrix3d::mirroring({}, {1, 0, 0})));
    EXPECT_THAT(std::get<ArcShape>(hole.shape).normal, Near(AcGeVector3d::kZAxis));
}

TEST(Curves, NameTheirPlane) {
    // A line lies in many planes, and the one chosen is level where that is possible; an upright
    // line gets the front plane. A path takes the upward normal even if it runs clockwise, while
    // an outline keeps the normal it was given, even one that points down.
    struct {
        Curve curve;
        bool planar;
        AcGeVector3d normal;
    } cases[] = {
        {{LineShape{{0, 0, 5}, {10, 3, 5}}}, true, {0, 0, 1}},
        {{LineShape{{0, 0, 0}, {10, 0, 10}}}, true, {-std::sqrt(0.5), 0, std::sqrt(0.5)}},
        {{LineShape{{0, 0, 0}, {0, 0, 10}}}, true, {0, -1, 0}},
        {{PathShape{{{0, 0, 0}, {0, 5, 0}, {5, 5, 0}}}}, true, {0, 0, 1}}, // though it runs clockwise
        {{PathShape{{{0, 0, 0}, {5, 0, 0}, {5, 0, 5}}}}, true, {0, -1, 0}},
        {{PathShape{{{0, 0, 0}, {5, 0, 0}, {5, 5, 0}, {5, 5, 5}}}}, false, {}},
        {{quarterCircle(4)}, true, {0, 0, 1}},
        {outline({{{0, 0}}, {{1, 0}}}, false, 3, {0, 0, -1}), true, {0, 0, -1}},
    };
    for (const auto& c : cases) {
        // Starts without a normal, so the path that isn't flat also shows that a refusal leaves
        // the plane untouched.
        AcGePlane plane{{}, {}};
        EXPECT_EQ(c.curve.isPlanar(&plane), c.planar);
        EXPECT_THAT(plane.normal, Near(c.normal));
    }
}
