/*
 * Checks how drawn curves become outlines scaled to a board, inset paths, lists of contour points
 * and edge profiles. The kiv_ functions take ids, so their curves are first appended to the
 * working drawing, while closedOutline and GetSelfDefEdgeLine are handed the shape itself. Results
 * are judged mainly by bounding box and area, which together show a wrong place, a wrong size or
 * an arc that was lost. No fixture empties the drawing between these tests, so entities are
 * compared with a snapshot taken just before the call.
 */
#include "kivadd/shell/drawing/contour_geometry.h"

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

#include <gmock/gmock.h>

#include <numbers>

namespace {

using Vertices = std::vector<AcDbPolyline::Vertex>;
// Steps for round parts: the whole circle below becomes a polygon of 12 corners, and each half
// circle of the slot adds 12 points to a contour.
constexpr int kSteps = 12;

AcDbDatabase& drawing() { return AcDbDatabase::working(); }

// The polyline is closed, and the drawing owns it from here on; callers keep the id. With normal
// -1 the z axis points down and the x axis turns round with it, so a vertex at (-1000, 500) lies
// at (1000, 500) in the world.
AcDbObjectId draw(Vertices vertices, double normal = 1) {
    auto line = std::make_unique<AcDbPolyline>(std::move(vertices), true);
    line->normal = {0, 0, normal};
    return drawing().append(std::move(line));
}

// Clockwise, 300 x 200 with its corner at (1000, 500).
const Vertices clockwise = {{{1000, 500}}, {{1000, 700}}, {{1300, 700}}, {{1300, 500}}};
// The same seen from below, where x runs the other way.
const Vertices fromBelow = {{{-1000, 500}}, {{-1000, 700}}, {{-1300, 700}}, {{-1300, 500}}};
// A slot: 300 long without its round ends, 200 wide.
const Vertices slot = {{{0, 0}}, {{300, 0}, 1}, {{300, 200}}, {{0, 200}, 1}};

// The first corner has to be the lower left one and the second the upper right one, since they are
// held against minPoint and maxPoint.
struct Box {
    double x1, y1, x2, y2;
};
// GoogleTest finds this by its name and the namespace of Box, so it must stay next to the struct;
// failures then show coordinates instead of raw bytes.
void PrintTo(const Box& box, std::ostream* out) {
    *out << box.x1 << "," << box.y1 << " " << box.x2 << "," << box.y2;
}
// Accepts plain and owning pointers alike. A null pointer or a curve without extents is a mismatch
// and no crash, so callers need not check first. The largest of the four deviations counts; z is
// not looked at.
MATCHER_P(Covers, box, "covers " + testing::PrintToString(box)) {
    AcDbExtents e;
    return arg && arg->getGeomExtents(e) &&
           std::max({std::abs(e.minPoint.x - box.x1), std::abs(e.minPoint.y - box.y1),
                     std::abs(e.maxPoint.x - box.x2), std::abs(e.maxPoint.y - box.y2)}) < 1e-6;
}

// The result of getArea is dropped: if it writes nothing, 0 remains, which none of the expected
// areas equals.
double area(const AcDbCurve& curve) {
    double area = 0;
    curve.getArea(area);
    return area;
}

} // namespace

TEST(ContourGeometry, CopiesLeaveOutRepeatedVertices) {
    // The bulge sits on the second of the two vertices at (10, 0). Whichever of the pair is left
    // out, the arc to (10, 10) has to survive at index 1. The last vertex repeats the first
    // although the polyline is closed as well.
    const AcDbObjectId id = draw({{{0, 0}}, {{10, 0}}, {{10, 0}, 0.5}, {{10, 10}}, {{0, 0}}});
    int count = 0;
    const auto copy = kiv_CopyAcDbPolyline(id, count, false);
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->numVerts(), 4);
    // One less than the vertices of the copy: the corners are (0, 0), (10, 0) and (10, 10).
    EXPECT_EQ(count, 3);
    EXPECT_EQ(copy->vertices[1].bulge, 0.5) << "the arc stays an arc";
    EXPECT_TRUE(copy->closed);

    // A single vertex makes no outline, and an entity that is no polyline is refused in the same
    // way, with a null result.
    EXPECT_FALSE(kiv_CopyAcDbPolyline(draw({{{0, 0}}}), count, false));
    EXPECT_FALSE(kiv_CopyAcDbPolyline(drawing().append(std::make_unique<AcDbLine>()), count, false));
}

TEST(ContourGeometry, CopiesLieWhereTheirOriginalLies) {
    int count = 0;
    const AcDbObjectId id = draw(fromBelow, -1);
    // With true the copy covers the place where the original is seen in the world. With false it
    // keeps the bare numbers of the vertices, which for a normal pointing down are mirrored in x.
    EXPECT_THAT(kiv_CopyAcDbPolyline(id, count, true), Covers(Box{1000, 500, 1300, 700}));
    EXPECT_THAT(kiv_CopyAcDbPolyline(id, count, false), Covers(Box{-1300, 500, -1000, 700}));
}

TEST(ContourGeometry, CurvesAreScaledToTheBoard) {
    // The centre lies off the origin and above the plane, so the result is right only if it has
    // been moved. Each call appends a circle of its own.
    const auto circle = [] {
        return drawing().append(
            std::make_unique<AcDbCircle>(AcGePoint3d{70, 80, 9}, AcGeVector3d::kZAxis, 50));
    };
    // Twelve triangles with two sides of 50 and an angle of 30 degrees between them: 12 * 2500 *
    // 0.5 / 2 = 7500, against some 7854 for the true circle.
    const double polygon = 12 * 2500 * std::sin(std::numbers::pi / 6) / 2;
    // Length and width are both what is passed in and what is expected back. The slot is 300 plus
    // two round ends of radius 100, so 500 long, and its area is 300 * 200 plus a full circle of
    // radius 100. As areas are compared to 1e-6, its arcs must stay arcs at their own size. The
    // circle stretched to 200 x 100 doubles the polygon to 15000.
    const struct {
        const char* name;
        AcDbObjectId curve;
        bool keepSize;
        double length, width, area;
    } cases[] = {
        {"scaled", draw(clockwise), false, 600, 400, 240000},
        {"own size", draw(clockwise), true, 300, 200, 60000},
        {"seen from below", draw(fromBelow, -1), true, 300, 200, 60000},
        {"own size with arcs", draw(slot), true, 500, 200, 60000 + std::numbers::pi * 10000},
        {"circle as a polygon", circle(), true, 100, 100, polygon},
        {"stretched circle", circle(), false, 200, 100, polygon * 2},
    };
    for (const auto& [name, curve, keepSize, length, width, expected] : cases) {
        // Sizes that cannot occur, so an output that was never written fails the comparison.
        double gotLength = -1, gotWidth = -1;
        const auto outline = kiv_ScaleCurve(curve, keepSize, length, width, kSteps, gotLength, gotWidth);
        ASSERT_TRUE(outline) << name;
        // Wherever the curve was drawn, its outline starts at the origin.
        EXPECT_THAT(outline, Covers(Box{0, 0, length, width})) << name;
        EXPECT_NEAR(area(*outline), expected, 1e-6) << name;
        EXPECT_EQ(gotLength, length) << name;
        EXPECT_EQ(gotWidth, width) << name;
    }
}

TEST(ContourGeometry, ThePickedCurveStaysWhereItIs) {
    const AcDbObjectId id = draw(clockwise);
    double length, width;
    kiv_ScaleCurve(id, true, 0, 0, kSteps, length, width);
    // The entity is opened afresh from the drawing and compared vertex by vertex, so neither
    // moving to the origin nor a change of direction may reach it.
    EXPECT_EQ(AcDbObjectPointer<AcDbPolyline>(id)->vertices, clockwise);
}

TEST(ContourGeometry, NothingIsMadeOfCurvesWithoutArea) {
    // The clockwise outline is sound in itself; there it is the board length of 0 that leaves no
    // area. The last row passes a null id.
    const struct {
        const char* name;
        AcDbObjectId curve;
        double length;
    } cases[] = {
        {"a line", drawing().append(std::make_unique<AcDbLine>(AcGePoint3d{}, AcGePoint3d{10, 0})), 600},
        {"a flat outline", draw({{{0, 0}}, {{10, 0}}, {{5, 0}}}), 600},
        {"a board without length", draw(clockwise), 0},
        {"nothing", {}, 600},
    };
    for (const auto& [name, curve, length] : cases) {
        // The ids themselves are kept, not just their number: a refused call may neither leave a
        // helper behind nor remove the picked curve.
        const AcDbObjectIdArray before = drawing().entities();
        double gotLength, gotWidth;
        AcGePoint3d corner;
        AcDbObjectId path;
        std::vector<AcGePoint3d> points;
        std::vector<bool> isVertex;
        EXPECT_FALSE(kiv_ScaleCurve(curve, false, length, 400, kSteps, gotLength, gotWidth)) << name;
        EXPECT_FALSE(kiv_GetOwnDrawPathId(curve, false, length, 400, true, 1, kSteps, path, gotLength,
                                          gotWidth, corner))
            << name;
        EXPECT_FALSE(kiv_GetSelfDefContourVertex(curve, false, length, 400, kSteps, true, gotLength, gotWidth,
                                                 points, isVertex))
            << name;
        EXPECT_EQ(drawing().entities(), before) << name;
    }
}

// Steps of some hundredths, as other programs leave them at corners, are no reason to refuse an outline.
TEST(ContourGeometry, AnOutlineCrossesItselfOnlyInEarnest) {
    // Runs about 0.02 past the corner at (90, 620), 0.04 back through it and 0.02 to the corner
    // again, all on one slanting line.
    const Vertices step = {{{90, 620}}, {{90.018, 620.013}}, {{89.982, 619.987}}, {{90, 620}}, {{640, 620}}};
    // An L with six corners, whose inner corner the caller supplies: the given vertices have to
    // lead from about (90, 620) to (640, 620). Its area is 90 * 710 + 550 * 90 = 113400.
    const auto leg = [](Vertices inner) { // 90 wide
        inner.insert(inner.begin(), {{{0, 710}}, {{0, 0}}, {{90, 0}}});
        inner.push_back({{640, 710}});
        return inner;
    };
    // At 0.001 the edges of the loop shrink to 0.014 and less, shorter than the step that is
    // accepted. It must still be refused, so a fixed length alone cannot tell the two apart.
    const auto scaled = [](Vertices vertices, double factor) {
        for (auto& vertex : vertices)
            vertex.point = AcGePoint2d{vertex.point.x * factor, vertex.point.y * factor};
        return vertices;
    };
    Vertices fromWithin = leg(step);
    // Five places on, the outline begins at (89.982, 619.987), in the middle of the step, so the
    // repair has to work across the join of last and first vertex.
    std::ranges::rotate(fromWithin, fromWithin.begin() + 5);
    const Vertices spike = {{{90, 620}}, {{350, 620}}, {{350, 600}}, {{350, 620}}, {{640, 620}}},
                   loop = {{{90, 620}}, {{95, 625}}, {{95, 615}}, {{85, 625}}, {{640, 620}}},
                   round = {
                       {{90, 620}}, {{90.03, 620}, 0.8}, {{89.98, 620}, -0.5}, {{90, 620}}, {{640, 620}}};
    const struct {
        const char* what;
        Vertices outline;
        double area; // 0: refused
    } cases[] = {
        {"a step", leg(step), 113400},
        {"a step where it begins", fromWithin, 113400},
        {"a round step", leg(round), 113400},
        {"edges that run past their corner", leg({{{90, 620.03}}, {{89.97, 620}}, {{640, 620}}}), 113400},
        {"a way there and back", leg(spike), 0},
        {"a loop", leg(loop), 0},
        {"a loop, drawn in metres", scaled(leg(loop), 0.001), 0},
        {"twice round", {{{0, 0}}, {{60, 0}}, {{60, 40}}, {{0, 0.02}}, {{60, 0}}, {{60, 40}}}, 0},
    };
    for (const auto& [what, outline, expected] : cases) {
        const auto closed = closedOutline(AcDbPolyline(outline, true).curve());
        // An expected area of 0 stands for no result at all. The assertion also keeps the area
        // check below from passing just because an outline was wrongly refused.
        ASSERT_EQ(closed.has_value(), expected > 0) << what;
        double area = 0;
        EXPECT_TRUE(!closed || (closed->area(area) && std::abs(area - expected) < 0.001)) << what << area;
    }
    // No edge is left of a step.
    const Vertices aslant =
        leg({{{90, 619.985}}, {{90, 620}}, {{90, 619.99}}, {{89.992, 620.004}}, {{640, 620}}});
    const auto closed = closedOutline(AcDbPolyline(aslant, true).curve());
    ASSERT_TRUE(closed);
    // leg adds four vertices to the five given here. Of these nine, just the six corners of the L
    // may remain.
    EXPECT_EQ(std::get<OutlineShape>(closed->shape).vertices.size(), 6u);
    // Where nothing crosses, small steps are meant.
    const Curve chamfered =
        AcDbPolyline({{{0.04, 0}}, {{60, 0}}, {{60, 40}}, {{0, 40}}, {{0, 0.04}}}, true).curve();
    // The cut corner is a mere 0.06 long, yet the curve has to come back equal in all its parts.
    EXPECT_EQ(closedOutline(chamfered), chamfered);
}

// The band is taken off on all sides: 600 x 400 with a band of 18 leaves 18 to 582 by 18 to 382,
// that is 564 x 364. The outlines are drawn clockwise or seen from below, so inside must not
// depend on the direction of drawing.
TEST(ContourGeometry, APathRunsInsideTheOutlineByTheBand) {
    const struct {
        const char* name;
        AcDbObjectId curve;
        bool keepSize, offset;
        double band;
        Box box;
        double area;
    } cases[] = {
        {"plain", draw(clockwise), false, false, 0, {0, 0, 600, 400}, 240000},
        {"with a band", draw(clockwise), false, true, 18, {18, 18, 582, 382}, 564 * 364},
        {"own size", draw(clockwise), true, true, 18, {18, 18, 282, 182}, 264 * 164},
        {"seen from below", draw(fromBelow, -1), true, true, 18, {18, 18, 282, 182}, 264 * 164},
        {"own size without a band",
         draw(slot),
         true,
         false,
         0,
         {0, 0, 500, 200},
         60000 + std::numbers::pi * 1e4},
    };
    for (const auto& [name, curve, keepSize, offset, band, box, expected] : cases) {
        const size_t before = drawing().entities().size();
        AcDbObjectId path;
        double length, width;
        AcGePoint3d corner;
        // The board size of 600 x 400 is passed in the rows with their own size too, where the
        // expected boxes show that it has no influence.
        ASSERT_TRUE(kiv_GetOwnDrawPathId(curve, keepSize, 600, 400, offset, band, kSteps, path, length, width,
                                         corner))
            << name;
        // The path alone is added; outlines made on the way to it must not stay in the drawing.
        EXPECT_EQ(drawing().entities().size(), before + 1) << name;
        const AcDbObjectPointer<AcDbPolyline> line(path);
        ASSERT_TRUE(line) << name;
        EXPECT_THAT(line.get(), Covers(box)) << name;
        EXPECT_EQ(line->normal, AcGeVector3d::kZAxis) << name << ": the board's core rises along it";
        EXPECT_NEAR(area(*line), expected, 1e-6) << name;
    }
}

TEST(ContourGeometry, ANeckNarrowerThanItsBandsMakesNoPath) {
    // Two squares of 100 joined by a neck from y 45 to 55, so 10 high. Bands of 4 on both sides
    // leave 2 of it, while bands of 6 need 12 and would cut the path in two.
    const AcDbObjectId dumbbell = draw({{{0, 0}},
                                        {{100, 0}},
                                        {{100, 45}},
                                        {{200, 45}},
                                        {{200, 0}},
                                        {{300, 0}},
                                        {{300, 100}},
                                        {{200, 100}},
                                        {{200, 55}},
                                        {{100, 55}},
                                        {{100, 100}},
                                        {{0, 100}}});
    const size_t before = drawing().entities().size();
    AcDbObjectId path;
    double length, width;
    AcGePoint3d corner;
    EXPECT_TRUE(kiv_GetOwnDrawPathId(dumbbell, true, 0, 0, true, 4, 1, path, length, width, corner));
    EXPECT_FALSE(kiv_GetOwnDrawPathId(dumbbell, true, 0, 0, true, 6, 1, path, length, width, corner));
    // One more for the band of 4, none for the refused band of 6.
    EXPECT_EQ(drawing().entities().size(), before + 1);
}

TEST(ContourGeometry, ContourVerticesRunCounterClockwise) {
    // The list is closed by repeating its first point, so four corners give five points. For the
    // slot it is the start, the ends of two straight edges and 12 points for each arc, 27 in all,
    // of which still five count as corners. Away from the origin the lower left corner stays at
    // (1000, 500) and the board grows from there to (1600, 900).
    const struct {
        const char* name;
        AcDbObjectId curve;
        bool keepSize, atOrigin;
        Box box;
        size_t points, corners;
    } cases[] = {
        {"at the origin", draw(clockwise), false, true, {0, 0, 600, 400}, 5, 5},
        {"where it was drawn", draw(clockwise), false, false, {1000, 500, 1600, 900}, 5, 5},
        {"own size", draw(clockwise), true, true, {0, 0, 300, 200}, 5, 5},
        {"with arcs", draw(slot), true, true, {0, 0, 500, 200}, 1 + 2 + 2 * kSteps, 5},
    };
    for (const auto& [name, curve, keepSize, atOrigin, box, count, corners] : cases) {
        double length = 0, width = 0;
        std::vector<AcGePoint3d> points;
        std::vector<bool> isVertex;
        ASSERT_TRUE(kiv_GetSelfDefContourVertex(curve, keepSize, 600, 400, kSteps, atOrigin, length, width,
                                                points, isVertex))
            << name;
        ASSERT_EQ(points.size(), count) << name;
        ASSERT_EQ(isVertex.size(), count) << name;
        EXPECT_EQ(std::count(isVertex.begin(), isVertex.end(), true), corners) << name;
        EXPECT_TRUE(isVertex.front() && isVertex.back()) << name;
        EXPECT_EQ(points.front(), points.back()) << name;
        // A polyline made of the points, just so that Covers can measure them.
        AcDbPolyline line;
        for (const AcGePoint3d& point : points)
            line.addVertex({point.x, point.y});
        EXPECT_THAT(&line, Covers(box)) << name;
        // Sum of cross products, twice the signed area: positive means counterclockwise, though
        // each outline here is drawn the other way or has arcs.
        double twice = 0;
        for (size_t i = 1; i < points.size(); i++)
            twice += points[i - 1].x * points[i].y - points[i].x * points[i - 1].y;
        EXPECT_GT(twice, 0) << name;
    }
}

// The profile is 6 wide and 36 high, with a slope from its upper left corner to the middle of its lower edge.
TEST(ContourGeometry, ProfilesLieAgainstTheEdge) {
    using Scale = EdgeProfile::Scale;
    // The last vertex dents the left side halfway up. As it comes last, its place in the result
    // can be read from the back of the vertices.
    const Vertices drawn = {{{100, 100}}, {{106, 100}}, {{106, 136}}, {{100, 136}}, {{103, 118}}};
    // Middle of the right side; placed by it, the profile has this point at (0, 9), half the
    // board's thickness up.
    const AcGePoint3d base{106, 118};
    struct Placing {
        bool atCorner = true;
        Scale scale = Scale::None;
        bool centred = false, fromBottom = false, mirror = false;
    };
    // The right side goes to x = 0. From the top, y 136 goes to 18, the upper face of the board;
    // from the bottom, y 100 goes to 0; centred, 36 around 9 gives -9 to 27. Scaling to the board
    // is 18 / 36, so 3 x 18; to the band it is 12 / 36, so 2 x 12, hanging from 18 down to 6. By
    // the base point, fromBottom makes no difference.
    const struct {
        const char* name;
        Placing placing;
        Box box;
        AcGePoint2d notch;
    } cases[] = {
        {"top", {}, {-6, -18, 0, 18}, {-3, 0}},
        {"bottom", {.fromBottom = true}, {-6, 0, 0, 36}, {-3, 18}},
        {"centred", {.centred = true}, {-6, -9, 0, 27}, {-3, 9}},
        {"centred from the bottom", {.centred = true, .fromBottom = true}, {-6, -9, 0, 27}, {-3, 9}},
        {"as high as the board", {.scale = Scale::ToBoardThickness}, {-3, 0, 0, 18}, {-1.5, 9}},
        {"as high as the band", {.scale = Scale::ToBandHeight}, {-2, 6, 0, 18}, {-1, 12}},
        {"by its base point", {.atCorner = false}, {-6, -9, 0, 27}, {-3, 9}},
        {"by its base point, mirrored", {.atCorner = false, .mirror = true}, {0, -9, 6, 27}, {3, 9}},
        {"by its base point, scaled",
         {.atCorner = false, .scale = Scale::ToBoardThickness, .fromBottom = true},
         {-3, 0, 0, 18},
         {-1.5, 9}},
    };
    for (const auto& [name, placing, box, notch] : cases) {
        EdgeProfile profile;
        profile.curve = AcDbPolyline(drawn, true).curve();
        profile.atCorner = placing.atCorner;
        // Set in the corner cases too, where it must be ignored. The profile just points at base,
        // which therefore has to outlive the call.
        profile.basePoint = &base;
        profile.scale = placing.scale;
        profile.bandHeight = 12;
        profile.boardThickness = 18;
        profile.centred = placing.centred;
        profile.fromBottom = placing.fromBottom;
        profile.mirror = placing.mirror;
        const auto line = GetSelfDefEdgeLine(profile);
        ASSERT_TRUE(line) << name;
        EXPECT_THAT(line, Covers(box)) << name;
        // The box alone would not show a dent on the wrong side; mirrored, the notch must change
        // from -3 to 3 and still be the last vertex.
        EXPECT_NEAR(line->vertices.back().point.distanceTo(notch), 0, 1e-9) << name;
    }
}
