/*
 * Checks how a board is divided into edge bands and a core. OutlinedBoard replaces the board's
 * contour with given points, band() adds segments to sealEdge, and MakeBoardWithSegEdge turns both
 * into solids. Most results are compared as areas in plan, worked out by hand from the outline and
 * the band widths; the last tests look at the section and the extents of a single band.
 */
#include "kivadd/model/board/board.h"
#include "platform/solids/solids.h"
#include "tests/support/measures.h"

#include <gmock/gmock.h>

namespace {

// The segment kind whose width is taken from style6.
constexpr int kStrip = 6;

// A board with a given outline and strips of given widths.
struct OutlinedBoard : Board {
    std::vector<AcGePoint3d> outline;

    OutlinedBoard(std::vector<AcGePoint3d> points) : outline(std::move(points)) {
        // The contour is closed by repeating its first point, so the valid indices of a
        // four-cornered outline run from 0 to 4.
        outline.push_back(outline[0]);
        SetDimension(600, std::ranges::max(outline, {}, &AcGePoint3d::y).y, kThick);
        // Drops whatever segments a new board has, so that only those added by band() count.
        sealEdge.segments.clear();
    }

    bool GetContourVertexAtOrgin(std::vector<AcGePoint3d>& points, std::vector<bool>& corners) override {
        points = outline;
        corners.assign(points.size(), true);
        return true;
    }

    // A width of 0 gives kind 0, an edge that is named but has no band.
    void band(int from, int to, double width) {
        tagOneSegEdgeData segment;
        segment.from = from;
        segment.to = to;
        segment.kind = width > 0 ? kStrip : 0;
        segment.styles.style6.width = width;
        sealEdge.segments.push_back(segment);
    }

    // Bands in their order, then the core; divided by the thickness.
    std::vector<double> areas() {
        std::vector<double> all;
        // The cast to a reference throws if an entity is no solid, so a wrong type can't pass as
        // an area.
        for (const auto& entity : MakeBoardWithSegEdge())
            all.push_back(dynamic_cast<const AcDb3dSolid&>(*entity).volume() / kThick);
        return all;
    }
};

const std::vector<AcGePoint3d> kRectangle{{0, 0, 0}, {600, 0, 0}, {600, 400, 0}, {0, 400, 0}};
const std::vector<AcGePoint3d> kRail{{0, 0, 0}, {600, 0, 0}, {600, 20, 0}, {0, 20, 0}};
// The bevel cuts off a triangle of 100 x 100 / 2, which leaves 235000.
const std::vector<AcGePoint3d> kBevelled{{0, 0, 0}, {500, 0, 0}, {600, 100, 0}, {600, 400, 0}, {0, 400, 0}};
const std::vector<AcGePoint3d> kChipped{{0, 0, 0}, {595, 0, 0}, {600, 5, 0}, {600, 400, 0}, {0, 400, 0}};
// Vertex 3 at (300, 200) is the inner corner; the area is 240000 - 300 * 200 = 180000.
const std::vector<AcGePoint3d> kNotched{{0, 0, 0},     {600, 0, 0},   {600, 200, 0},
                                        {300, 200, 0}, {300, 400, 0}, {0, 400, 0}};

} // namespace

TEST(BandedBoard, EveryRunGetsItsBand) {
    struct Case {
        const char* what;
        std::vector<AcGePoint3d> outline;
        std::vector<std::array<double, 3>> bands; // from, to, width
        // Empty if no solids can be made, as when the bands leave no core.
        std::vector<double> areas;                // the bands, then the core
    };
    // Bands lie inside the outline. From 3 to 1 a width of 2 gives 400 * 2 + 600 * 2 less the
    // shared corner of 4, so 1996. Beside the bevel the end is slanted, which adds 10 * 10 / 2 to
    // 500 * 10. Four separate bands keep their full lengths and overlap by 2 x 3 at each corner,
    // so the areas add up to 24 more than the board. Round the inner corner one band also fills
    // the square of 100 that two separate bands leave to the core.
    const Case cases[] = {
        {"one edge", kRectangle, {{0, 1, 2}}, {1200, 240000 - 1200}},
        {"round the start", kRectangle, {{3, 1, 2}}, {1996, 240000 - 1996}},
        {"opposite edges", kRectangle, {{0, 1, 2}, {2, 3, 5}}, {1200, 3000, 240000 - 4200}},
        {"unbanded edge between", kRectangle, {{0, 1, 2}, {1, 2, 0}, {2, 3, 5}}, {1200, 3000, 240000 - 4200}},
        {"up to a bevel", kBevelled, {{0, 1, 10}}, {5050, 235000 - 5050}},
        {"from a bevel", kBevelled, {{2, 3, 10}}, {3050, 235000 - 3050}},
        {"all but a tiny bevel", kChipped, {{2, 1, 10}}, {240000 - 12.5 - 580 * 380, 580 * 380}},
        {"edges banded apart",
         kRectangle,
         {{0, 1, 2}, {1, 2, 3}, {2, 3, 2}, {3, 0, 3}},
         {1200, 1200, 1200, 1200, 594 * 396}},
        {"into an inner corner", kNotched, {{2, 3, 10}}, {3000, 180000 - 3000}},
        {"both sides of an inner corner", kNotched, {{2, 3, 10}, {3, 4, 10}}, {3000, 2000, 180000 - 5000}},
        {"round an inner corner", kNotched, {{2, 4, 10}}, {5100, 180000 - 5100}},
        {"wider than the board", kRectangle, {{0, 1, 250}, {2, 3, 250}}, {}},
        {"wider than a rail, on its end", kRail, {{1, 2, 40}}, {800, 12000 - 800}},
        {"wider than a rail, along it", kRail, {{0, 1, 20}}, {}},
        {"vertex that doesn't exist", kRectangle, {{0, 7, 2}, {2, 3, 5}}, {3000, 240000 - 3000}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        OutlinedBoard board(c.outline);
        // The array holds doubles for the sake of the width, so the vertex numbers are converted
        // back.
        for (auto [from, to, width] : c.bands)
            board.band(int(from), int(to), width);
        EXPECT_THAT(board.areas(), testing::Pointwise(testing::DoubleNear(0.01), c.areas));
    }
}

TEST(BandedBoard, SegmentWithoutVerticesIsForgotten) {
    OutlinedBoard board(kRectangle);
    board.band(0, 7, 2);
    board.band(2, 3, 5);
    // Called for its side effect: it removes the segment whose vertex 7 the outline doesn't have
    // from sealEdge itself.
    board.MakeBoardWithSegEdge();
    ASSERT_EQ(board.sealEdge.segments.size(), 1u);
    EXPECT_EQ(board.sealEdge.segments[0].from, 2);
}

// A rounding of 3 and the half circle of a decorative groove, which would cut it in two.
TEST(BandedBoard, ABandAsWideAsItsGrooveIsDeepHoldsTogether) {
    constexpr int kGroove = 2;
    OutlinedBoard board(kRectangle);
    board.band(0, 1, 1);
    // band() made a plain strip; the kind and its style are replaced here, and the width given
    // above no longer matters.
    board.sealEdge.segments[0].kind = kSealOneRound;
    board.sealEdge.segments[0].styles.style1.SetValue(3, kThick, true, kGroove, false, 0);
    const std::vector<double> areas = board.areas();
    // One band and the core; a band cut in two by its groove would not give this.
    ASSERT_EQ(areas.size(), 2u);
    // Volume divided by the length of 600 is the area of the section. The rounding takes (1 - pi /
    // 4) * 3 * 3 = 1.9 from it and the half circle pi * 3 * 3 / 2 = 14.1, with a radius equal to
    // the band's width.
    EXPECT_NEAR(areas[0] * kThick / 600, 3 * kThick - 1.9 - 14.1, 0.6);
}

TEST(BandedBoard, ADeepBandIsTrimmedOnlySideways) {
    OutlinedBoard board(kBevelled);
    board.band(1, 2, 1);
    tagOneSegEdgeData& segment = board.sealEdge.segments[0];
    segment.kind = kSealOneRound;
    segment.styles.style1.SetValue(5, 60, false, 0, false, 0);
    AcDbExtents extents;
    ASSERT_TRUE(board.MakeBoardWithSegEdge().at(0)->getGeomExtents(extents));
    // The band is 60 deep, measured down from the board's upper face, and must not be cut off at
    // the underside. In plan it still ends at y = 0, where the neighbouring edge runs.
    EXPECT_NEAR(extents.minPoint.z, kThick - 60, 1e-6);
    EXPECT_NEAR(extents.minPoint.y, 0, 1e-6);
}
