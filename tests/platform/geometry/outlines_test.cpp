#include "near.h"
#include "platform/geometry/plane_segments.h"
#include "tests/support/measures.h"

using std::numbers::pi;

namespace {

using Vertices = std::vector<OutlineShape::Vertex>;

Curve open(Vertices vertices) { return {OutlineShape{std::move(vertices)}}; }
Curve closed(Vertices vertices) { return {OutlineShape{std::move(vertices), true}}; }
Curve rectangle(double l, double w) { return closed({{{0, 0}}, {{l, 0}}, {{l, w}}, {{0, w}}}); }

std::vector<AcGePoint3d> corners(const Curve& curve) {
    std::vector<AcGePoint3d> points;
    for (const auto& v : std::get<OutlineShape>(curve.shape).vertices)
        points.push_back({v.point.x, v.point.y, 0});
    return points;
}

} // namespace

TEST(Offset, GoesToTheRightOfTheTravelAndKeepsTheOrder) {
    struct {
        const char* what;
        Curve curve;
        double distance;
        std::vector<AcGePoint3d> vertices;
    } cases[] = {
        {"two points", open({{{0, 0}}, {{10, 0}}}), 2, {{0, -2, 0}, {10, -2, 0}}},
        {"outer corner is extended",
         open({{{0, 0}}, {{10, 0}}, {{10, 10}}}),
         2,
         {{0, -2, 0}, {12, -2, 0}, {12, 10, 0}}},
        {"inner corner is trimmed",
         open({{{0, 0}}, {{10, 0}}, {{10, 10}}}),
         -2,
         {{0, 2, 0}, {8, 2, 0}, {8, 10, 0}}},
        {"repeated point",
         open({{{0, 0}}, {{10, 0}}, {{10, 0}}, {{10, 10}}}),
         -2,
         {{0, 2, 0}, {8, 2, 0}, {8, 10, 0}}},
        {"points in a row stay",
         open({{{0, 0}}, {{4, 0}}, {{10, 0}}}),
         2,
         {{0, -2, 0}, {4, -2, 0}, {10, -2, 0}}},
        {"counter-clockwise grows",
         rectangle(60, 40),
         1,
         {{-1, -1, 0}, {61, -1, 0}, {61, 41, 0}, {-1, 41, 0}}},
        {"and shrinks", rectangle(60, 40), -1, {{1, 1, 0}, {59, 1, 0}, {59, 39, 0}, {1, 39, 0}}},
        {"clockwise shrinks",
         closed({{{0, 0}}, {{0, 40}}, {{60, 40}}, {{60, 0}}}),
         1,
         {{1, 1, 0}, {1, 39, 0}, {59, 39, 0}, {59, 1, 0}}},
        {"closed by its last point",
         open({{{0, 0}}, {{60, 0}}, {{60, 40}}, {{0, 40}}, {{0, 0}}}),
         -1,
         {{1, 1, 0}, {59, 1, 0}, {59, 39, 0}, {1, 39, 0}, {1, 1, 0}}},
        {"chamfer vanishes",
         closed({{{0, 0}}, {{58, 0}}, {{60, 2}}, {{60, 40}}, {{0, 40}}}),
         -10,
         {{10, 10, 0}, {50, 10, 0}, {50, 30, 0}, {10, 30, 0}}},
        {"fillet vanishes",
         closed({{{0, 0}}, {{54, 0}, kQuarterBulge}, {{60, 6}}, {{60, 40}}, {{0, 40}}}),
         -10,
         {{10, 10, 0}, {50, 10, 0}, {50, 30, 0}, {10, 30, 0}}},
        {"a cut without width",
         open({{{500, -100}}, {{500, 700}}}),
         1e-6,
         {{500.000001, -100, 0}, {500.000001, 700, 0}}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        std::vector<Curve> curves = c.curve.offset(c.distance);
        ASSERT_EQ(curves.size(), 1u);
        std::vector<AcGePoint3d> found = corners(curves[0]);
        ASSERT_EQ(found.size(), c.vertices.size()) << testing::PrintToString(found);
        for (size_t i = 0; i < found.size(); ++i)
            EXPECT_LE(found[i].distanceTo(c.vertices[i]), 1e-8) << testing::PrintToString(found);
        auto marked = [](const Curve& curve) { return std::get<OutlineShape>(curve.shape).closed; };
        EXPECT_EQ(marked(curves[0]), marked(c.curve));
    }
}

TEST(Offset, KeepsArcsRoundAndAtTheirDistance) {
    struct {
        const char* what;
        Curve curve;
        double distance, length;
    } cases[] = {
        {"fillets shrink",
         closed({{{6, 0}},
                 {{54, 0}, kQuarterBulge},
                 {{60, 6}},
                 {{60, 34}, kQuarterBulge},
                 {{54, 40}},
                 {{6, 40}, kQuarterBulge},
                 {{0, 34}},
                 {{0, 6}, kQuarterBulge}}),
         -1, 2 * 48 + 2 * 28 + 10 * pi},
        {"fillets grow", closed({{{6, 0}}, {{54, 0}, 0.414214}, {{60, 6}}, {{60, 40}}, {{0, 40}}, {{0, 0}}}),
         2, 2 * 64 + 2 * 44 - 16 + 4 * pi},
        {"circle of two halves", closed({{{10, 0}, 1}, {{-10, 0}, 1}}), -4, 12 * pi},
        {"corner between line and arc", closed({{{-10, 0}}, {{10, 0}, 1}}), -2,
         // A half disc 2 smaller all round: its straight side lies 2 above the center.
         2 * std::sqrt(60) + 8 * (pi - 2 * std::asin(0.25))},
        {"arc", {ArcShape{{}, {0, 0, 1}, 10, 0, pi}}, 2, 12 * pi},
        {"path in space", {PathShape{{{0, 0, 5}, {10, 0, 5}, {10, 10, 5}}}}, 2, 24},
        {"upright line", {LineShape{{0, 0, 0}, {0, 0, 9}}}, 2, 9},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        std::vector<Curve> curves = c.curve.offset(c.distance);
        ASSERT_EQ(curves.size(), 1u);
        EXPECT_NEAR(curves[0].length(), c.length, 1e-4);
        for (const AcGePoint3d& p : curves[0].points(9))
            EXPECT_GE(c.curve.closestPointTo(p).distanceTo(p), std::abs(c.distance) - 1e-4);
    }
}

TEST(Offset, MayLeaveNothingOrSeveralOutlines) {
    EXPECT_TRUE(rectangle(100, 20).offset(-15).empty());
    EXPECT_TRUE(rectangle(100, 20).offset(-10).empty());
    EXPECT_TRUE(closed({{{10, 0}, 1}, {{-10, 0}, 1}}).offset(-10).empty());
    EXPECT_TRUE(closed({{{10, 0}, 1}, {{-10, 0}, 1}}).offset(-25).empty());
    EXPECT_TRUE((Curve{ArcShape{{}, {0, 0, 1}, 10}}.offset(-10).empty()));
    EXPECT_TRUE((Curve{EllipseShape{{}, {0, 0, 1}, {10, 0, 0}, 0.5}}.offset(-4).empty()));

    // Two rooms with a narrow passage between them.
    Curve rooms = closed({{{0, 0}},
                          {{40, 0}},
                          {{40, 18}},
                          {{60, 18}},
                          {{60, 0}},
                          {{100, 0}},
                          {{100, 40}},
                          {{60, 40}},
                          {{60, 22}},
                          {{40, 22}},
                          {{40, 40}},
                          {{0, 40}}});
    std::vector<Curve> inside = rooms.offset(-5);
    ASSERT_EQ(inside.size(), 2u);
    for (const Curve& room : inside) {
        double area;
        ASSERT_TRUE(room.area(area));
        EXPECT_NEAR(area, 900, 1e-6);
    }
}

TEST(Offset, OfAnEllipseKeepsItsDistance) {
    for (const Curve& board : {Curve{EllipseShape{{300, 200, 0}, {0, 0, 1}, {300, 0, 0}, 2 / 3.0}},
                               Curve{EllipseShape{{200, 200, 0}, {0, 0, 1}, {0, 200, 0}, 1}}}) {
        std::vector<Curve> inside = board.offset(-2);
        ASSERT_EQ(inside.size(), 1u);
        EXPECT_TRUE(inside[0].isClosed());
        for (const AcGePoint3d& p : inside[0].points(3))
            EXPECT_NEAR(board.closestPointTo(p).distanceTo(p), 2, 1e-3);
        AcGePoint3d min, max;
        ASSERT_TRUE(inside[0].extents(min, max));
        EXPECT_NEAR(min.x, 2, 1e-3);
        EXPECT_NEAR(max.y, 398, 1e-3);
    }
}

TEST(Segments, MeetOnThemselvesAndOnTheirExtensions) {
    const double quarter = std::tan(pi / 8);
    const Vertices arc{{{10, 0}, quarter}, {{0, 10}}};
    const struct {
        const char* what;
        Vertices a, b;
        std::vector<std::tuple<double, double, bool, bool>>
            expected; // the point, and whether it lies on each
    } cases[] = {
        {"crossing lines", {{{200, 500}}, {{200, -100}}}, {{{0, 0}}, {{600, 0}}}, {{200, 0, true, true}}},
        {"one ends on the other", {{{0, 0}}, {{5, 0}}}, {{{5, 0}}, {{5, 2}}}, {{5, 0, true, true}}},
        {"short of each other", {{{0, 0}}, {{5, 0}}}, {{{9, 5}}, {{9, 2}}}, {{9, 0, false, false}}},
        {"side by side", {{{0, 0}}, {{5, 0}}}, {{{0, 1}}, {{5, 1}}}, {}},
        {"line and arc", {{{-20, 6}}, {{20, 6}}}, arc, {{-8, 6, true, false}, {8, 6, true, true}}},
        {"touching line", {{{-20, 10}}, {{20, 10}}}, arc, {{0, 10, true, true}}},
        {"line beside the ring", {{{-20, 11}}, {{20, 11}}}, arc, {}},
        {"two arcs",
         {{{5, 0}, quarter}, {{0, 5}}},
         {{{8, 5}, quarter}, {{3, 0}}},
         {{4, 3, true, true}, {4, -3, false, false}}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const PlaneSegment a = segmentsOf(OutlineShape{c.a})[0], b = segmentsOf(OutlineShape{c.b})[0];
        const std::vector<Meeting> found = meetings(a, b);
        ASSERT_EQ(found.size(), c.expected.size());
        for (const auto& [x, y, onA, onB] : c.expected) {
            const auto there = std::ranges::find_if(found, [&](const Meeting& m) {
                return m.point.distanceTo({x, y}) < 1e-7;
            });
            ASSERT_NE(there, found.end()) << x << ',' << y;
            EXPECT_EQ(onSegment(a, there->first), onA);
            EXPECT_EQ(onSegment(b, there->second), onB);
        }
    }
}

TEST(Outlines, AreJoinedFromPiecesInAnyDirection) {
    std::vector<Curve> pieces = {
        {LineShape{{10, 0, 0}, {0, 0, 0}}},
        {ArcShape{{10, 10, 0}, {0, 0, 1}, 10, 1.5 * pi, 2 * pi}},
        {LineShape{{0, 10, 0}, {20, 10, 0}}},
        {LineShape{{0, 10, 0}, {0, 0, 0}}},
    };
    OutlineShape whole, next;
    ASSERT_TRUE(pieces[0].toOutline(whole));
    for (int i : {1, 3, 2}) {
        EXPECT_FALSE(whole.closed);
        ASSERT_TRUE(pieces[i].toOutline(next));
        ASSERT_TRUE(joinOutline(whole, next)) << i;
    }
    EXPECT_TRUE(whole.closed);
    EXPECT_EQ(whole.vertices.size(), 4u);
    double area;
    ASSERT_TRUE((Curve{whole}.area(area)));
    EXPECT_NEAR(area, 100 + 25 * pi, 1e-6);

    ASSERT_TRUE(Curve{(LineShape{{50, 0, 0}, {60, 0, 0}})}.toOutline(next));
    OutlineShape apart;
    ASSERT_TRUE(pieces[0].toOutline(apart));
    EXPECT_FALSE(joinOutline(apart, next));
    next.vertices[0].point = {10, 0};
    next.elevation = 5;
    EXPECT_FALSE(joinOutline(apart, next));
    EXPECT_EQ(apart.vertices.size(), 2u);
}

TEST(Outlines, ThatCrossThemselvesAreTold) {
    struct {
        const char* what;
        Curve curve;
        bool crosses;
    } cases[] = {
        {"rectangle", rectangle(60, 40), false},
        {"with repeated corners",
         closed({{{0, 0}}, {{0, 0}}, {{6, 0}}, {{6, 4}}, {{6, 4}}, {{0, 4}}, {{0, 0}}}), false},
        {"almost straight edge", closed({{{428.7, 0}, 1e-6}, {{-191.2, 331.2}}, {{-103.8, -179.7}}}), false},
        {"two half circles", closed({{{10, 0}, 1}, {{-10, 0}, 1}}), false},
        {"groove in an edge", closed({{{0, 0}}, {{0, 18}}, {{-6, 18}}, {{-6, 12}, -1}, {{-6, 6}}, {{-6, 0}}}),
         false},
        {"bow tie", closed({{{0, 0}}, {{10, 10}}, {{10, 0}}, {{0, 10}}}), true},
        {"corner on an edge", closed({{{0, 0}}, {{10, 0}}, {{10, 10}}, {{5, 0}}, {{0, 10}}}), true},
        {"there and back", closed({{{0, 0}}, {{10, 0}}, {{4, 0}}}), true},
        {"arc over the far side", closed({{{0, 0}, 1}, {{10, 0}}, {{10, 2}}, {{0, 2}}}), false},
        {"arc through the far side", closed({{{0, 0}, -1}, {{10, 0}}, {{10, 2}}, {{0, 2}}}), true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(crossesItself(std::get<OutlineShape>(c.curve.shape)), c.crosses) << c.what;
}

TEST(Outlines, LoseTheirEmptySegments) {
    OutlineShape shape{
        {{{0, 0}, 1}, {{0, 0}, 0}, {{6, 0}, kQuarterBulge}, {{6, 4}, 0}, {{6, 4}, 0.5}, {{0, 0}, 0}}, true};
    dropEmptySegments(shape);
    ASSERT_EQ(shape.vertices.size(), 3u);
    EXPECT_EQ(shape.vertices[0].bulge, 0);
    EXPECT_EQ(shape.vertices[1].bulge, kQuarterBulge);
    EXPECT_EQ(shape.vertices[2].bulge, 0.5);
}
