/*
 * Runs the plane helpers over tables of named cases: the side of a loop on which a point lies, the
 * direction of a loop or polyline, the cutting of a loop into triangles and the box around some
 * points. Each table row carries a name that is streamed into the expectation, so a failure tells
 * which row broke. The loops share two shapes, which are reversed, moved or stood upright to show
 * that the answer doesn't hang on how a shape is given.
 */
#include "kivadd/shell/drawing/plane_geometry.h"

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

#include <gmock/gmock.h>

namespace {

using Loop = std::vector<AcGePoint2d>;

// Runs counter-clockwise and repeats its first point at the end. That repetition is what makes a
// loop closed: without it kiv_PointInRegion answers Undecided, while kiv_Triangulate takes both
// forms.
const Loop square = {{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}};
// An L of 20 x 10 plus 10 x 10, so its area is 300. The corner at (10, 10) points inwards, which a
// simple fan of triangles from an arbitrary corner would get wrong.
const std::vector<AcGePoint3d> corner = {{0, 0}, {20, 0}, {20, 10}, {10, 10}, {10, 20}, {0, 20}, {0, 0}};

Loop movedBy(Loop loop, double distance) {
    for (AcGePoint2d& point : loop)
        point = point + AcGeVector2d{distance, distance};
    return loop;
}

// Four numbers in faces make one triangle: three vertex numbers counted from 1, hence the - 1, and
// a fourth that is skipped here. A number outside the vertices makes at() throw. Areas are added
// without sign, so overlapping triangles make the sum too large instead of cancelling out.
double area(const std::vector<AcGePoint3d>& vertices, const std::vector<int>& faces) {
    double sum = 0;
    for (size_t i = 0; i + 3 < faces.size(); i += 4) {
        const AcGePoint3d &a = vertices.at(faces[i] - 1), &b = vertices.at(faces[i + 1] - 1),
                          &c = vertices.at(faces[i + 2] - 1);
        sum += (b - a).crossProduct(c - a).length() / 2;
    }
    return sum;
}

} // namespace

// The slope row has its point at a tenth of the way, 30 of 300 and 10 of 100. The point in the
// notch lies within the 20 x 20 extent of the shape but outside its outline, and (15, 10) lies on
// the extension of the upper edge, which ends at x = 10.
TEST(PlaneGeometry, PointsLieInsideOutsideOrOnTheEdgeOfALoop) {
    const struct {
        const char* name;
        Loop loop;
        AcGePoint2d point;
        LoopSide side;
    } cases[] = {
        {"inside", square, {5, 5}, LoopSide::Inside},
        {"clockwise", {square.rbegin(), square.rend()}, {5, 5}, LoopSide::Inside},
        {"outside", square, {15, 5}, LoopSide::Outside},
        {"in line with an edge", square, {15, 10}, LoopSide::Outside},
        {"on an edge", square, {10, 5}, LoopSide::OnEdge},
        {"on a corner", square, {10, 10}, LoopSide::OnEdge},
        {"on a slope", {{0, 0}, {300, 100}, {0, 100}, {0, 0}}, {30, 10}, LoopSide::OnEdge},
        {"far away from the origin", movedBy(square, 1e5), {1e5 + 10, 1e5 + 5}, LoopSide::OnEdge},
        {"in the notch of a corner",
         {{0, 0}, {20, 0}, {20, 10}, {10, 10}, {10, 20}, {0, 20}, {0, 0}},
         {15, 15},
         LoopSide::Outside},
        {"not closed", {square.begin(), square.end() - 1}, {5, 5}, LoopSide::Undecided},
        {"no loop", {}, {5, 5}, LoopSide::Undecided},
    };
    for (const auto& [name, loop, point, side] : cases)
        EXPECT_EQ(kiv_PointInRegion(loop, point), side) << name;
}

// A loop without area gives -1 just as a clockwise one does, so -1 alone doesn't prove a
// direction. At 1e9 the products of raw coordinates reach 1e18, where neighbouring doubles are 128
// apart, too coarse for a doubled area of 200.
TEST(PlaneGeometry, LoopsRunCounterClockwiseOrClockwise) {
    const struct {
        const char* name;
        Loop loop;
        int direction;
    } cases[] = {
        {"square", square, 1},
        {"back", {square.rbegin(), square.rend()}, -1},
        {"far away from the origin", movedBy(square, 1e9), 1},
        {"there and back", {{0, 0}, {10, 0}, {0, 0}}, -1},
        {"nothing", {}, -1},
    };
    for (const auto& [name, loop, direction] : cases)
        EXPECT_EQ(kiv_LoopDirection(loop), direction) << name;
}

// The direction is that within the polyline's own plane, so turning the normal round doesn't
// change it. A bulge of 1 or -1 is a half circle; with two vertices the straight chords enclose
// nothing, and the direction comes from the bulges alone.
TEST(PlaneGeometry, PolylinesRunInTheirOwnPlane) {
    using Vertices = std::vector<AcDbPolyline::Vertex>;
    const struct {
        const char* name;
        Vertices vertices;
        AcGeVector3d normal;
        int direction;
    } cases[] = {
        {"triangle", {{{0, 0}}, {{10, 0}}, {{0, 10}}}, {0, 0, 1}, 1},
        {"seen from below", {{{0, 0}}, {{10, 0}}, {{0, 10}}}, {0, 0, -1}, 1},
        {"clockwise", {{{0, 0}}, {{0, 10}}, {{10, 0}}}, {0, 0, 1}, -1},
        {"circle of two arcs", {{{0, 0}, 1}, {{10, 0}, 1}}, {0, 0, 1}, 1},
        {"the same, clockwise", {{{0, 0}, -1}, {{10, 0}, -1}}, {0, 0, 1}, -1},
        {"without vertices", {}, {0, 0, 1}, 0},
    };
    AcDbDatabase& drawing = AcDbDatabase::working();
    for (const auto& [name, vertices, normal, direction] : cases) {
        auto line = std::make_unique<AcDbPolyline>(vertices, true);
        line->normal = normal;
        EXPECT_EQ(kiv_LoopDirection(drawing.append(std::move(line))), direction) << name;
    }
    // What isn't a polyline, and an id that names nothing, give 0, neither direction.
    EXPECT_EQ(kiv_LoopDirection(drawing.append(std::make_unique<AcDbLine>())), 0);
    EXPECT_EQ(kiv_LoopDirection(AcDbObjectId()), 0);
}

TEST(PlaneGeometry, LoopsAreCutIntoTriangles) {
    // Stands the loop in the plane x = 7. Seen from above it is a mere line, so the cutting has to
    // find the plane of the loop by itself.
    const auto upright = [](std::vector<AcGePoint3d> loop) {
        for (AcGePoint3d& point : loop)
            point = {7, point.x, point.y};
        return loop;
    };
    // Corners are those left once the closing point and points along an edge are dropped; n of
    // them give n - 2 triangles. The comb is 50 x 30 less two gaps, 10 x 18 and 10 x 20: 1500 -
    // 380 = 1120.
    const struct {
        const char* name;
        std::vector<AcGePoint3d> loop;
        size_t corners, triangles;
        double area;
    } cases[] = {
        {"square", {{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}}, 4, 2, 100},
        {"not closed", {{0, 0}, {10, 0}, {10, 10}, {0, 10}}, 4, 2, 100},
        {"triangle", {{0, 0}, {10, 0}, {0, 5}, {0, 0}}, 3, 1, 25},
        {"with a point on an edge", {{0, 0}, {5, 0}, {10, 0}, {0, 5}, {0, 0}}, 3, 1, 25},
        {"corner", corner, 6, 4, 300},
        {"clockwise corner", {corner.rbegin(), corner.rend()}, 6, 4, 300},
        {"upright corner", upright(corner), 6, 4, 300},
        {"comb",
         {{0, 0},
          {50, 0},
          {50, 30},
          {40, 30},
          {40, 12},
          {30, 12},
          {30, 30},
          {20, 30},
          {20, 10},
          {10, 10},
          {10, 30},
          {0, 30}},
         12,
         10,
         1120},
        {"points on a line", {{0, 0}, {5, 5}, {10, 10}, {0, 0}}, 0, 0, 0},
        {"a single point", {{1, 1}, {1, 1}}, 0, 0, 0},
        {"nothing", {}, 0, 0, 0},
    };
    for (const auto& [name, loop, corners, triangles, expected] : cases) {
        // Both results start with old contents, so the sizes below also show that these are
        // replaced, even where the loop yields nothing.
        std::vector<AcGePoint3d> vertices = {{1, 2, 3}};
        std::vector<int> faces = {1, 2, 3, 0};
        kiv_Triangulate(loop, vertices, faces);
        EXPECT_EQ(vertices.size(), corners) << name;
        EXPECT_EQ(faces.size(), 4 * triangles) << name;
        EXPECT_NEAR(area(vertices, faces), expected, 1e-9) << name;
    }
}

TEST(PlaneGeometry, ABoxNeedsThreePoints) {
    double x = -1, y = -1;
    EXPECT_TRUE(kiv_GetOutRect({{0, 0}, {5, 5}}, x, y).empty());
    // With too few points the result is empty and x keeps its old value.
    EXPECT_EQ(x, -1);
    // From x -2 to 3 and y 0 to 4 come the sizes 5 and 4. The box is closed, so it has five
    // points.
    EXPECT_THAT(kiv_GetOutRect({{3, 1, 9}, {-2, 4}, {0, 0}}, x, y),
                testing::ElementsAre(AcGePoint3d{-2, 0}, AcGePoint3d{-2, 4}, AcGePoint3d{3, 4},
                                     AcGePoint3d{3, 0}, AcGePoint3d{-2, 0}));
    EXPECT_EQ(x, 5);
    EXPECT_EQ(y, 4);
}
