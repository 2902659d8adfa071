// The cutting size for every range of edges on every style. The test finds it in a way of its own: it walks
// along the inner side of each band and notes which points no other band covers.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/shape/plan_drawing.h"
#include "platform/drawing/curve_entities.h"
#include "tests/kivadd/shell/drawing.h"
#include "tests/support/measures.h"

namespace {

// One edge of the outline with the band on it. The formulas need an outline that runs
// counter-clockwise, so that inwards is to the left of the way. The band stays 0 until expectCut
// sets it.
struct WalkedEdge {
    AcGePoint2d start, end;
    double sweep; // 0: straight, above 0: bent outwards
    double band = 0;
    double runsOnBefore = 0, runsOnAfter = 0; // how far its band reaches beyond its ends

    double chord() const { return start.distanceTo(end); }
    // A quarter circle with a chord of 565.7 gives 282.8 / sin 45° = 400. A straight edge would
    // divide by zero, so callers have to tell it apart by its sweep.
    double radius() const { return chord() / 2 / std::sin(sweep / 2); } // below 0 where it is bent inwards
    double length() const { return sweep == 0 ? chord() : radius() * sweep; }
    AcGeVector2d way(double part) const { return (end - start).normal().rotateBy((part - 0.5) * sweep); }
    AcGePoint2d centre() const { return start + way(0).perpVector() * radius(); }

    AcGePoint2d behindBand(double part) const {
        const AcGeVector2d inwards = way(part).perpVector();
        return sweep == 0 ? start + (end - start) * part + inwards * band
                          : centre() + inwards * (band - radius());
    }

    // Whether the point lies in its band, or outside of the board there.
    bool covers(const AcGePoint2d& point) const {
        // The slack keeps a point on the inner side of a band from being covered by that very
        // band, as its depth equals the band's thickness but for rounding.
        constexpr double kOutside = 15, kSlack = 1e-6;
        double along = (point - start).dotProduct(way(0)), depth = way(0).crossProduct(point - start);
        if (sweep != 0) {
            // On an arc, along is counted from the middle, which keeps atan2 away from its jump at
            // 180°. For an edge bent inwards the radius and the angle both change sign, so along
            // still grows from start to end, and a point 302 from the centre of a radius of -300
            // has the depth -300 + 302 = 2.
            const AcGeVector2d middle = behindBand(0.5) - centre(), out = point - centre();
            along = length() / 2 + radius() * std::atan2(middle.crossProduct(out), middle.dotProduct(out));
            depth = radius() - std::copysign(out.length(), sweep);
        }
        return along > kSlack - runsOnBefore && along < length() + runsOnAfter - kSlack &&
               depth > -kOutside && depth < band - kSlack;
    }
};

// A band runs on until it leaves the board: beyond an outer corner, and from a straight edge into a rounding.
double runOn(const WalkedEdge& edge, const WalkedEdge& neighbour, double turn) {
    constexpr double kFarEnough = 30;
    // turn is the sine of the angle between the two ways: above 0 at an outer corner, below 0 at
    // an inner one, where the band stops, and about 0 where the edges join smoothly.
    return turn > 1e-6 || (turn > -1e-6 && edge.sweep == 0 && neighbour.sweep > 0) ? kFarEnough : 0;
}

std::vector<WalkedEdge> edgesOf(const AcDbPolyline& line) {
    std::vector<WalkedEdge> edges;
    for (int i = 0; i < line.numVerts(); i++) {
        const auto &from = line.vertices[i], &to = line.vertices[(i + 1) % line.numVerts()];
        // Two equal points would give an edge without a direction. The bulge is the tangent of a
        // quarter of the sweep, hence the factor 4 below.
        if (!from.point.isEqualTo(to.point))
            edges.push_back({from.point, to.point, 4 * std::atan(from.bulge)});
    }
    for (size_t i = 0; i < edges.size(); i++) {
        WalkedEdge &edge = edges[i], &next = edges[(i + 1) % edges.size()];
        const double turn = edge.way(1).crossProduct(next.way(0));
        edge.runsOnAfter = runOn(edge, next, turn);
        next.runsOnBefore = runOn(next, edge, turn);
    }
    return edges;
}

AcDbExtents walk(const std::vector<WalkedEdge>& edges) {
    constexpr int kHalvings = 20;
    AcDbExtents extents;
    for (const WalkedEdge& edge : edges) {
        // Besides answering, this adds each free point to the extents, so the halving below also
        // widens them up to the end of the free stretch.
        const auto isFree = [&](double part) {
            const AcGePoint2d point = edge.behindBand(part);
            const bool free =
                std::ranges::none_of(edges, [&](const WalkedEdge& e) { return e.covers(point); });
            if (free)
                extents.addPoint({point.x, point.y, 0});
            return free;
        };
        // A straight edge has its extremes at the ends of its free stretches, so a few steps do. A
        // wide arc can have one in between and needs finer steps. On an edge of 600, a step of 75
        // halved 20 times finds the end to within 0.0001.
        const int steps = std::abs(edge.radius()) > 100 && edge.sweep != 0 ? 200 : 8;
        bool wasFree = isFree(0);
        for (int i = 1; i <= steps; i++) {
            const bool free = isFree(double(i) / steps);
            double before = (i - 1.0) / steps, behind = double(i) / steps;
            for (int k = 0; free != wasFree && k < kHalvings; k++) { // to where a band begins to cover it
                const double middle = (before + behind) / 2;
                (isFree(middle) == free ? behind : before) = middle;
            }
            wasFree = free;
        }
    }
    return extents;
}

struct CuttingSizes : Drawing {
    // The setting is global, so the destructor puts it to false for the tests that follow.
    CuttingSizes() { kiv_pd_SetPlanDrawWithNoSealEdge(true); }
    ~CuttingSizes() override { kiv_pd_SetPlanDrawWithNoSealEdge(false); }

    static void addBand(Board& board, int from, int to, double thickness) {
        tagEdgeMat& band = board.edgeMats.emplace_back();
        band.from = from;
        band.to = to;
        band.thicknessFromMaterial = false;
        band.bandThickness = thickness;
    }

    static void expectCut(Board& board, std::vector<WalkedEdge> edges, double area) {
        // Walked while the bands are still 0, so this is the size of the uncut board.
        const AcDbExtents whole = walk(edges);
        for (const tagEdgeMat& band : board.edgeMats) {
            int i = band.from;
            // The range leaves out `to` and may pass the end of the list: of 4 edges, 3 to 1 takes
            // 3 and 0. If both are equal it takes all the edges, which is why the check comes
            // last.
            do {
                WalkedEdge& edge = edges[i];
                // A rounding with a radius no larger than the band vanishes behind it: at a radius
                // of 1, a band of 2 leaves no arc to walk along.
                edge.band = edge.sweep > 0 && edge.radius() <= band.bandThickness ? 0 : band.bandThickness;
                area -= edge.band * edge.length();
            } while ((i = (i + 1) % edges.size()) != band.to);
        }
        const AcDbExtents cut = walk(edges);
        const AcGeVector3d low = cut.minPoint - whole.minPoint, high = whole.maxPoint - cut.maxPoint;

        AcDbObjectId line;
        // Fills contourOffset as well as line, so it has to run before either is compared.
        board.GetContourOffsetEx(line);
        EXPECT_NEAR(board.contourOffset.x, low.x, 0.01);
        EXPECT_NEAR(board.contourOffset.y, low.y, 0.01);
        EXPECT_NEAR(board.contourOffset.length, board.L - low.x - high.x, 0.01);
        EXPECT_NEAR(board.contourOffset.width, board.W - low.y - high.y, 0.01);
        double cutArea = 0;
        AcDbObjectPointer<AcDbCurve>(line)->getArea(cutArea);
        // For 600 * 400 with a band of 2 all round, area is 240,000 - 2 * 2000 = 236,000, while
        // 596 * 396 = 236,016: each corner was taken off twice.
        EXPECT_NEAR(cutArea, area, 80); // but for the corners and the ends of the bands
    }

    // With nothing on the other edges, and with a thinner band there. `stretch` is that of a drawn outline.
    static void expectAllRanges(const char* what, Board& board, int corners,
                                const AcGeScale3d& stretch = {}) {
        ASSERT_TRUE(board.Rebuild()) << what;
        AcDbObjectId id;
        board.GetStyleLineId(id);
        AcDbPolyline outline = *AcDbObjectPointer<AcDbPolyline>(id);
        outline.transformBy(AcGeMatrix3d::scaling(stretch));
        double area = 0;
        outline.getArea(area);
        const std::vector<WalkedEdge> edges = edgesOf(outline);
        std::vector<AcGePoint3d> numbered;
        board.GetRealRandomContourVertex(numbered);
        ASSERT_EQ(int(edges.size()), corners) << what;
        ASSERT_EQ(int(numbered.size()), corners + 1) << what;

        for (int from = 0; from < corners; from++) {
            for (int to = 0; to < corners; to++) {
                SCOPED_TRACE(testing::Message() << what << ", from " << from + 1 << " to " << to + 1);
                board.edgeMats.clear();
                addBand(board, from, to, 2);
                expectCut(board, edges, area);
                if (from == to)
                    continue;
                SCOPED_TRACE("with a thinner band");
                addBand(board, to, from, 0.5);
                expectCut(board, edges, area);
            }
        }
    }

    static void shape(Board& board, Kiv::Board_Style style, double L = 600, double W = 400) {
        board.SetValue(L, W, kThick, {}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
        board.style = style;
    }

    static void drawOutline(Board& board, std::vector<AcDbPolyline::Vertex> vertices) {
        shape(board, Kiv::Board_Style::Random);
        board.styleData.random.SetValue(
            AcDbDatabase::working().append(std::make_unique<AcDbPolyline>(vertices, true)), false);
    }
};

} // namespace

TEST_F(CuttingSizes, OfTheStyles) {
    using enum Kiv::Board_Style;
    const struct {
        const char* what;
        Kiv::Board_Style style;
        double L, W;
        int corners;
    } cases[] = {{"rectangle", Rectangle, 600, 400, 4}, {"door", Handle, 600, 400, 4},
                 {"circle", Circle, 600, 600, 2},       {"rounded", FilletRect, 600, 400, 8},
                 {"desk", BossDesk, 2400, 1400, 10},    {"pillar", PillarSide, 600, 700, 10}};
    for (const auto& [what, style, L, W, corners] : cases) {
        Board board;
        shape(board, style, L, W);
        expectAllRanges(what, board, corners);
    }
}

TEST_F(CuttingSizes, OfRoundingsOfAllSizes) {
    // A radius of 0 adds no arc, so the first case has 4 + 2 edges. In the last one, two roundings
    // of 200 use up each side of 400, which leaves 2 straight edges and 4 arcs.
    const std::pair<std::array<double, 4>, int> cases[] = {
        {{0, 0, 50, 50}, 6}, {{1, 2, 3, 150}, 8}, {{200, 200, 200, 200}, 6}};
    for (const auto& [radii, corners] : cases) {
        Board board;
        shape(board, Kiv::Board_Style::FilletRect);
        board.styleData.filletRect.SetValue(radii[0], radii[1], radii[2], radii[3]);
        expectAllRanges(testing::PrintToString(radii).c_str(), board, corners);
    }
}

TEST_F(CuttingSizes, OfDrawnOutlines) {
    // The bulge of 1/6 bows the edge out by 300 / 6 = 50, down to y = 0, and -0.2 hollows the
    // other by 60. The bevel is 1.41 long, less than the thickness of the band of 2.
    const std::pair<const char*, std::vector<AcDbPolyline::Vertex>> cases[] = {
        {"a vertex in an edge", {{{0, 0}}, {{200, 0}}, {{600, 0}}, {{600, 400}}, {{0, 400}}}},
        {"triangle", {{{0, 0}}, {{600, 0}}, {{100, 400}}}},
        {"L", {{{0, 0}}, {{600, 0}}, {{600, 200}}, {{300, 200}}, {{300, 400}}, {{0, 400}}}},
        {"a tiny bevel", {{{0, 0}}, {{599, 0}}, {{600, 1}}, {{600, 400}}, {{0, 400}}}},
        {"bowed and hollow edges", {{{0, 50}, 1.0 / 6}, {{600, 50}}, {{600, 400}, -0.2}, {{0, 400}}}},
        {"quarter circle", {{{0, 0}}, {{400, 0}, kQuarterBulge}, {{0, 400}}}}};
    for (const auto& [what, vertices] : cases) {
        Board board;
        drawOutline(board, vertices);
        expectAllRanges(what, board, int(vertices.size()));
    }
}

TEST_F(CuttingSizes, OfAStretchedOutline) {
    Board board;
    // 100 wide and 200 high on a board of 600 * 400, hence the scale of 6 and 2. The edges are
    // straight, as such a scale would turn an arc into part of an ellipse.
    drawOutline(board, {{{10, 10}}, {{110, 10}}, {{50, 210}}});
    board.styleData.random.SameSize = false;
    expectAllRanges("triangle", board, 3, {6, 2, 1});
}
