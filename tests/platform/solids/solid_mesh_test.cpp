// Meshes of solids: others see the same body, without gaps or overlaps.

#include "platform/drawing/curve_entities.h"
#include "platform/geometry/matrix.h"
#include "platform/solids/solid_mesh.h"
#include "platform/solids/solids.h"

#include <gtest/gtest.h>
#include <random>

namespace {

// The volume is signed and the area is not: a face turned the wrong way lowers the first but
// leaves the second.
struct Measures {
    double volume = 0, area = 0;
};

Measures measure(const SolidMesh& mesh) {
    Measures sum;
    // Vertex numbers start at 1, and their sign is dropped.
    auto corner = [&](int number) { return mesh.vertices[std::abs(number) - 1] - AcGePoint3d{}; };
    for (const SolidMesh::Face& face : mesh.faces) {
        // Fans out from corner 0; a fourth number of 0 means a triangle, which gives a single
        // round.
        for (int i = 1; i + 1 < (face[3] ? 4 : 3); ++i) {
            AcGeVector3d a = corner(face[0]), b = corner(face[i]), c = corner(face[i + 1]);
            sum.volume += a.dotProduct(b.crossProduct(c)) / 6;
            sum.area += (b - a).crossProduct(c - a).length() / 2;
        }
    }
    return sum;
}

void expectSameBody(const AcDb3dSolid& solid) {
    Measures mesh = measure(meshOf(solid, 0.01));
    // A body that could not be made stops here, before it is divided by.
    ASSERT_GT(solid.volume(), 0);
    EXPECT_NEAR(mesh.volume / solid.volume(), 1, 1e-3);
    EXPECT_NEAR(mesh.area / solid.surfaceArea(), 1, 1e-2);
}

// The cylinder is 100 high and centred on the given point. At z = 0 it goes right through a board
// of 18; at z = 60 it begins at 10 and leaves a hole 8 deep.
void drill(AcDb3dSolid& board, const AcGePoint3d& at, double radius) {
    AcDb3dSolid drill;
    drill.createCylinder(100, radius);
    drill.transformBy(AcGeMatrix3d::translation(at - AcGePoint3d{}));
    board.booleanOper(AcDb::kBoolSubtract, drill);
}

// Without a region the solid stays empty, which expectSameBody reports.
AcDb3dSolid board(const std::vector<AcDbPolyline::Vertex>& outline) {
    AcDbPolyline curve(outline, true);
    AcDb3dSolid solid;
    if (auto region = AcDbRegion::createFromCurves({&curve}))
        solid.extrude(*region, 18);
    return solid;
}

// A board of 800 by 500 with a notch from the top. The half circle rises into the notch from y =
// 300 to 400, and the left edge swells outwards by 0.2 x 250 = 50.
const std::vector<AcDbPolyline::Vertex> notched{{{0, 0}, 0},     {{800, 0}, 0},   {{800, 500}, 0},
                                                {{500, 500}, 0}, {{500, 300}, 1}, {{300, 300}, 0},
                                                {{300, 500}, 0}, {{0, 500}, 0.2}};

TEST(SolidMesh, HolesInRowsAndColumns) {
    AcDb3dSolid side = board(notched);
    for (int row : {37, 101, 165}) {
        for (int i = 0; i < 22; ++i)
            drill(side, {37.0 + 32 * i, double(row), i % 2 ? 0.0 : 60.0}, 2.5); // every other one is blind
    }
    expectSameBody(side);
    // A reflection reverses the sense of each face, so the volume would turn negative if the mesh
    // did not allow for it. The turn then takes the faces out of the axis planes.
    side.transformBy(AcGeMatrix3d::mirroring({}, {1, 0, 0}));
    side.transformBy(AcGeMatrix3d::rotation(1, {1, 2, 3}));
    expectSameBody(side);
}

TEST(SolidMesh, HolesAnywhere) {
    std::mt19937 random(1);
    // Even the widest hole, of radius 15, stays at least 5 away from the edges and the notch, so
    // holes meet only each other. The first panel has none, the last has 36.
    std::uniform_real_distribution<double> x(20, 780), y(20, 280), r(1, 15);
    for (int i = 0; i < 10; ++i) {
        AcDb3dSolid panel = board(notched);
        for (int k = 0; k < 4 * i; ++k)
            drill(panel, {x(random), y(random), 0}, r(random)); // some run into each other
        expectSameBody(panel);
    }
}

TEST(SolidMesh, RoundBodies) {
    AcDb3dSolid ball, bar;
    ball.createSphere(50);
    expectSameBody(ball);
    bar.createCylinder(500, 20);
    AcDb3dSolid across = bar;
    across.transformBy(AcGeMatrix3d::rotation(std::numbers::pi / 2, {1, 0, 0}));
    bar.booleanOper(AcDb::kBoolUnite, across);
    expectSameBody(bar);
}

int sharpEdges(const AcDb3dSolid& solid) {
    const SolidMesh mesh = meshOf(solid, 0.1, true);
    // Counts the edges that are not soft; the last argument asks for the edges along with the
    // mesh.
    return int(std::ranges::count(mesh.edges, false, &SolidMesh::Edge::isSoft));
}

// The window draws the sharp ones.
TEST(SolidMesh, AHugeBodyHasNoMoreVerticesThanALargeOne) {
    AcDb3dSolid sphere, cylinder;
    // At a fixed precision the number of facets would grow with the radius. These limits hold only
    // if it is kept in bounds, while the ball's volume may still be no more than 1 % off.
    sphere.createSphere(1e5);
    cylinder.createCylinder(10, 1e9);
    EXPECT_LT(meshOf(cylinder).vertices.size(), 500u);
    const SolidMesh mesh = meshOf(sphere);
    EXPECT_LT(mesh.faces.size(), 32767u);
    EXPECT_NEAR(measure(mesh).volume / sphere.volume(), 1, 0.01);
}

TEST(SolidMesh, SurfacesMeetInSharpAndSoftEdges) {
    AcDb3dSolid box, bar;
    box.createBox(600, 400, 18);
    // The joints between the facets of a round wall are soft, so a cylinder has just its two rims.
    EXPECT_EQ(sharpEdges(box), 12);
    bar.createCylinder(500, 20);
    EXPECT_EQ(sharpEdges(bar), 2);

    // A strip goes round a door and ends where it began, in the middle of an edge.
    const AcDbPolyline way({{{300, 0}, 0}, {{600, 0}, 0}, {{600, 400}, 0}, {{0, 400}, 0}, {{0, 0}, 0}}, true);
    AcDbPolyline section({{{0, 0}, 0}, {{20, 0}, 0}, {{20, 10}, 0}, {{0, 10}, 0}}, true);
    // The section stands upright at the start of the path, facing along it, and reaches 20 inwards
    // from the door's edge.
    section.transformBy(AcGeMatrix3d{}.setCoordSystem({300, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 0, 0}));
    const auto region = AcDbRegion::createFromCurves({&section});
    AcDb3dSolid strip;
    ASSERT_TRUE(region && strip.extrudeAlongPath(*region, way));
    // The start in the middle of an edge makes five pieces with four long edges each. A corner
    // adds its inner and outer upright edge; across the flat top and bottom the joints are soft,
    // and the seam at the start adds none: 28 in all.
    EXPECT_EQ(sharpEdges(strip), 5 * 4 + 4 * 2); // along each piece, and upright in the corners
}

} // namespace
