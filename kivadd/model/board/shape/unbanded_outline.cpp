#include "kivadd/material/vertex_ranges.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/shape/plan_drawing.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/entity_makers.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/output.h"
#include "platform/geometry/curves.h"
#include "platform/geometry/uneven_offset.h"

#include <numbers>
#include <numeric>

// A board is cut smaller than it will be by the bands that are glued to its edges.

namespace {

// The outline's band width edge by edge; none when a band runs past the outline's corners.
std::vector<double> bandWidths(const std::vector<tagEdgeMat>& bands, int edges) {
    std::vector<double> widths(edges);
    for (auto band = bands.rbegin(); band != bands.rend(); ++band) { // of two on one edge the first counts
        if (!isWithin({band->from, band->to}, edges))
            return {};
        for (const VertexRange& range : plainRanges({band->from, band->to}, edges))
            std::fill(widths.begin() + range.from, widths.begin() + range.to,
                      std::max(band->thicknessOfBand(), 0.0));
    }
    return widths;
}

// The outline that bands are glued to, counter-clockwise.
struct BandedOutline {
    Curve curve;
    std::vector<int> edgeOf; // for each of its segments the edge that it belongs to, as bands count them
};

BandedOutline asDrawn(const Curve& drawn) {
    BandedOutline outline{edgeByEdge(drawn), {0, 1}}; // an ellipse's halves
    if (const auto* shape = std::get_if<OutlineShape>(&outline.curve.shape)) {
        outline.edgeOf.resize(shape->vertices.size());
        std::iota(outline.edgeOf.begin(), outline.edgeOf.end(), 0);
    }
    return outline;
}

// A drawn outline as it is stretched for its board: its arcs are straight steps then.
BandedOutline asStretched(Board& board) {
    std::vector<AcGePoint3d> points;
    std::vector<bool> corners;
    board.GetContourVertexAtOrgin(points, corners);
    OutlineShape shape{{}, true};
    std::vector<int> edgeOf;
    int edge = -1;
    for (size_t i = 0; i + 1 < points.size(); i++) {
        shape.vertices.push_back({{points[i].x, points[i].y}});
        edgeOf.push_back(edge += corners[i]);
    }
    return {Curve{shape}, edgeOf};
}

// An ellipse in short arcs, from the end of its length on.
BandedOutline inArcs(const Curve& ellipse) {
    constexpr int kArcs = 64;
    AcGePoint3d low, high;
    ellipse.extents(low, high);
    const AcGeVector3d half = (high - low) / 2;
    const auto at = [&](double step) {
        const double angle = step * 2 * std::numbers::pi / kArcs;
        return AcGePoint2d{low.x + half.x * (1 + std::cos(angle)), low.y + half.y * (1 + std::sin(angle))};
    };
    OutlineShape shape{{}, true};
    std::vector<int> edgeOf;
    for (int i = 0; i < kArcs; i++) {
        const AcGeVector2d first = at(i + 0.5) - at(i), second = at(i + 1) - at(i + 0.5);
        shape.vertices.push_back({at(i), std::tan(turnBetween(first, second) / 2)});
        edgeOf.push_back(2 * i / kArcs);
    }
    return {Curve{shape}, edgeOf};
}

// Nothing when the bands leave nothing of the outline, or don't fit it.
std::optional<Curve> withoutBands(BandedOutline outline, const std::vector<tagEdgeMat>& bands) {
    if (outline.edgeOf.empty())
        return {};
    const std::vector<double> widths = bandWidths(bands, outline.edgeOf.back() + 1);
    if (widths.empty())
        return {};
    if (std::ranges::min(widths) == std::ranges::max(widths)) {
        const std::vector<Curve> inner = outline.curve.offset(-widths[0]);
        return inner.size() == 1 ? std::optional(inner[0]) : std::nullopt;
    }
    if (std::holds_alternative<EllipseShape>(outline.curve.shape))
        outline = inArcs(outline.curve);
    std::vector<double> distances;
    for (int edge : outline.edgeOf)
        distances.push_back(widths[edge]);
    const auto* shape = std::get_if<OutlineShape>(&outline.curve.shape);
    const auto inner = shape ? pulledIn(*shape, distances) : std::nullopt;
    return inner ? std::optional(Curve{*inner}) : std::nullopt;
}

std::array<double, 4> gapsAround(const Curve& inner, const Curve& outer) {
    AcGePoint3d low, high, innerLow, innerHigh;
    outer.extents(low, high);
    inner.extents(innerLow, innerHigh);
    return {innerLow.y - low.y, high.x - innerHigh.x, high.y - innerHigh.y, innerLow.x - low.x};
}

} // namespace

std::optional<std::array<double, 4>> bandWidthsAround(const Curve& outline,
                                                      const std::vector<tagEdgeMat>& bands) {
    const BandedOutline banded = asDrawn(outline);
    const std::optional<Curve> inner = withoutBands(banded, bands);
    return inner ? std::optional(gapsAround(*inner, banded.curve)) : std::nullopt;
}

std::optional<Curve> Board::unbandedOutline() {
    const std::optional<Curve> whole = outline();
    contourOffset = {0, 0, L, W};
    if (!IsPlanDrawWithNoSealEdge() || edgeMats.empty() || !whole)
        return whole;
    const BandedOutline banded = IsStretchedOutline() ? asStretched(*this) : asDrawn(*whole);
    const std::optional<Curve> inner = withoutBands(banded, edgeMats);
    if (!inner) {
        acedAlert("無法生成板件 " + GetName() + " " + GetPartNo() +
                  " 不含封邊的外形線，請檢查此板件封邊材料指定是否存在問題");
        return whole;
    }
    const auto [below, right, above, left] = gapsAround(*inner, banded.curve);
    contourOffset = {left, below, L - left - right, W - below - above};
    return inner;
}

void Board::GetContourOffsetEx(AcDbObjectId& line) { line = drawHidden(unbandedOutline()); }
