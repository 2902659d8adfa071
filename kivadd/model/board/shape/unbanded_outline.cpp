#include "kivadd/material/vertex_ranges.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/shape/plan_drawing.h"
#include "kivadd/shell/drawing/contour_geometry.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/drawing/plane_geometry.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/curve_entities.h"
#include "platform/geometry/curves.h"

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

// Extends or trims a run of edges to start or to end at the point.
bool moveEnd(Curve& run, bool start, const AcGePoint3d& point) {
    double param;
    if (!run.paramAtPoint(point, param))
        return run.extendTo(start, point);
    const std::vector<Curve> parts = run.splitAtParams({param});
    if (parts.size() == 2)
        run = start ? parts[1] : parts[0];
    return true;
}

bool makeMeet(Curve& run, Curve& next) {
    const std::vector<AcGePoint3d> meetings = run.intersectWith(next, true, true);
    const AcGePoint3d end = run.endPoint();
    const auto nearest =
        std::min_element(meetings.begin(), meetings.end(), [&](const AcGePoint3d& a, const AcGePoint3d& b) {
            return a.distanceTo(end) < b.distanceTo(end);
        });
    return nearest != meetings.end() && moveEnd(run, false, *nearest) && moveEnd(next, true, *nearest);
}

// Moves neighbouring edges of one width inwards together, then joins what has been moved apart.
bool pullIn(OutlineShape& outline, const std::vector<double>& widths) {
    const size_t edges = widths.size();
    size_t first = 0; // an edge whose band differs from the one before
    while (widths[first] == widths[(first + edges - 1) % edges])
        first++;

    std::vector<Curve> runs;
    for (size_t i = first; i < first + edges;) {
        const double width = widths[i % edges];
        OutlineShape run{{}, false, outline.elevation, outline.normal};
        for (; i < first + edges && widths[i % edges] == width; i++)
            run.vertices.push_back(outline.vertices[i % edges]);
        run.vertices.push_back({outline.vertices[i % edges].point});
        const std::vector<Curve> moved = width > 0 ? Curve{run}.offset(-width) : std::vector{Curve{run}};
        if (moved.size() > 1)
            return false;
        runs.insert(runs.end(), moved.begin(), moved.end()); // a small rounding vanishes below its band
    }

    for (size_t i = 0; i < runs.size(); i++)
        if (runs.size() < 2 || !makeMeet(runs[i], runs[(i + 1) % runs.size()]))
            return false;
    outline.vertices.clear();
    for (const Curve& run : runs) {
        const auto& vertices = std::get<OutlineShape>(run.shape).vertices;
        outline.vertices.insert(outline.vertices.end(), vertices.begin(), vertices.end() - 1);
    }
    return outline.vertices.size() > 1 && !crossesItself(outline);
}

// Null when the bands leave nothing of the outline, or don't fit it.
std::unique_ptr<AcDbCurve> withoutBands(AcDbObjectId id, const std::vector<tagEdgeMat>& bands) {
    const AcDbObjectPointer<AcDbCurve> drawn(id);
    const AcDbObjectPointer<AcDbPolyline> line(id);
    Curve curve = line ? seenFromAbove(*line)->curve() : drawn->curve();
    auto* shape = std::get_if<OutlineShape>(&curve.shape);
    if (shape) {
        shape->closed = true;
        dropEmptySegments(*shape);
    }
    constexpr int kArcSteps = 16;
    if (ChainOrientation(curve.points(kArcSteps)) < 0)
        curve.reverse();

    const int edges = shape ? int(shape->vertices.size()) : 2; // an ellipse has two halves
    const std::vector<double> widths = bandWidths(bands, edges);
    if (widths.empty())
        return nullptr;
    if (std::adjacent_find(widths.begin(), widths.end(), std::not_equal_to()) != widths.end())
        return shape && pullIn(*shape, widths) ? AcDbCurve::create(curve) : nullptr;
    const std::vector<Curve> inner = widths[0] > 0 ? curve.offset(-widths[0]) : std::vector{curve};
    return inner.size() == 1 ? AcDbCurve::create(inner[0]) : nullptr;
}

} // namespace

void Board::GetContourOffsetEx(AcDbObjectId& line) {
    line = {};
    GetStyleLineId(line);
    contourOffset = {0, 0, L, W};
    if (!IsPlanDrawWithNoSealEdge() || edgeMats.empty() || line.isErased())
        return;
    auto inner = withoutBands(line, edgeMats);
    if (!inner) {
        messageBox("無法生成板件 " + GetName() + " " + GetPartNo() +
                   " 不含封邊的外形線，請檢查此板件封邊材料指定是否存在問題");
        return;
    }
    AcDbExtents before, after;
    const AcDbObjectPointer<AcDbCurve> outline(line);
    outline->getGeomExtents(before);
    inner->getGeomExtents(after);
    // A drawn outline may have another size than the board for which it is stretched.
    const auto shrunk = (before.maxPoint - before.minPoint) - (after.maxPoint - after.minPoint);
    const AcGeVector3d moved = after.minPoint - before.minPoint;
    contourOffset = {moved.x, moved.y, L - shrunk.x, W - shrunk.y};
    inner->setPropertiesFrom(*outline);
    kiv_DeleteObj(line);
    kiv_addToModelSpace(line, std::move(inner), true);
}
