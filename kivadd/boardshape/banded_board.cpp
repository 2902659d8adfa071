#include "kivadd/boardshape/board_solids.h"
#include "kivadd/model/board.h"
#include "platform/geometry/plane.h"

#include <numbers>

namespace {

struct Contour {
    std::vector<AcGePoint3d> points; // the last one repeats the first
    std::vector<bool> corners;

    // Edge bands count the true corners only. -1 when there aren't so many.
    int indexOfVertex(int number) const {
        for (size_t i = 0; i < corners.size(); i++) {
            if (corners[i] && number-- == 0)
                return int(i);
        }
        return -1;
    }
};

std::unique_ptr<AcDbPolyline> openLine(const std::vector<AcGePoint3d>& points) {
    auto line = std::make_unique<AcDbPolyline>();
    for (const AcGePoint3d& p : points)
        line->addVertex({p.x, p.y});
    return line;
}

// Moves `end` of the line that ends there onto the contour's edge, where that edge turns away gently. At a
// square corner the band keeps its own end.
void pullOntoEdge(AcGePoint3d& end, const AcGePoint3d& neighbour, const AcGeLine3d& edge,
                  const AcGeVector3d& before, const AcGeVector3d& after) {
    constexpr double kDegree = std::numbers::pi / 180, kGentlest = 6 * kDegree,
                     kSteepest = 90 * kDegree - 1e-6;
    double angle = before.angleTo(after);
    if (before.crossProduct(after).z <= 0 || angle <= kGentlest || angle >= kSteepest)
        return;
    AcGePoint3d at;
    if (edge.intersectWith(AcGeLine3d::through(neighbour, end), at))
        end = at;
}

// The contour from one point to another, moved inwards. It may run on past the last point.
std::unique_ptr<AcDbPolyline> innerLine(const std::vector<AcGePoint3d>& contour, int from, int to,
                                        double distance) {
    if (from < 0 || to < 0 || from == to || contour.size() <= 3 || distance <= 0)
        return nullptr;
    std::vector<AcGePoint3d> run;
    if (from < to) {
        run.assign(contour.begin() + from, contour.begin() + to + 1);
    } else {
        run.assign(contour.begin() + from, contour.end());
        run.insert(run.end(), contour.begin() + 1, contour.begin() + to + 1);
    }
    std::vector<std::unique_ptr<AcDbCurve>> moved;
    if (!openLine(run)->getOffsetCurves(-distance, moved) || moved.empty() ||
        !moved[0]->isKindOf(AcDbPolyline::GetThisClass()))
        return nullptr;

    std::vector<AcGePoint3d> line;
    for (const AcDbPolyline::Vertex& vertex : static_cast<AcDbPolyline&>(*moved[0]).vertices)
        line.push_back({vertex.point.x, vertex.point.y, 0});
    size_t n = line.size();
    if (n < 2)
        return nullptr;
    const AcGePoint3d &start = contour[from], &end = contour[to];
    AcGeVector3d entering = start - contour[from > 0 ? from - 1 : contour.size() - 2];
    AcGeVector3d leaving = contour[to + 1 < int(contour.size()) ? to + 1 : 1] - end;
    pullOntoEdge(line[0], line[1], {start, entering}, entering, line[1] - line[0]);
    pullOntoEdge(line[n - 1], line[n - 2], {end, leaving}, line[n - 1] - line[n - 2], leaving);
    return openLine(line);
}

} // namespace

EntityList Board::MakeBoardWithSegEdge() {
    Contour contour;
    if (sealEdge.segments.empty() || !GetContourVertexAtOrgin(contour.points, contour.corners) ||
        contour.points.size() < 2)
        return {};
    for (AcGePoint3d& p : contour.points)
        p.z = 0;
    auto outline = openLine(contour.points);
    outline->vertices.pop_back();
    outline->closed = true;

    EntityList door;
    constexpr std::array<double, 4> kNoBands{};
    if (style == Kiv::Board_Style::Handle)
        door = styleData.handle.MakeDoor(1, L, W, H, kNoBands);
    else if (style == Kiv::Board_Style::HandleDown)
        door = styleData.handleDown.MakeDoor(1, L, W, H, kNoBands);
    else if (style == Kiv::Board_Style::HwithGlass)
        door = styleData.hwithGlass.MakeDoor(1, L, W, H, kNoBands);
    else if (auto raised = RaiseCore(*outline, H))
        door.push_back(std::move(raised));
    if (door.empty() || !door[0]->isKindOf(AcDb3dSolid::GetThisClass()))
        return {};
    auto& core = static_cast<AcDb3dSolid&>(*door[0]);

    // Higher and lower than the board, so that no faces coincide where a band is trimmed.
    auto column = RaiseCore(*outline, 3 * H);
    if (column)
        column->transformBy(AcGeMatrix3d::translation({0, 0, -H}));

    EntityList board;
    std::vector<double> widths;
    CaculateSealWidth(widths);
    for (size_t i = 0; i < sealEdge.segments.size() && i < widths.size();) {
        const tagOneSegEdgeData& segment = sealEdge.segments[i];
        int from = contour.indexOfVertex(segment.from), to = contour.indexOfVertex(segment.to);
        if (from < 0 || to < 0) {
            sealEdge.segments.erase(sealEdge.segments.begin() + i);
            widths.erase(widths.begin() + i);
            continue;
        }
        double w = widths[i++];
        auto section = GetEdgeObjPtr(int(i));
        auto path = section ? innerLine(contour.points, from, to, w) : nullptr;
        if (!path)
            continue;
        AcGePoint3d start = path->getPointAt(0);
        AcGeVector3d intoBoard = AcGeVector3d::kZAxis.crossProduct((path->getPointAt(1) - start).normal());
        AcDbPolyline space({{{0, 0}}, {{0, H}}, {{-w, H}}, {{-w, 0}}}, true);
        if (auto band = SweepSection(*section, start, intoBoard, *path)) {
            DressBand(*band, segment.kind);
            if (column)
                band->booleanOper(AcDb::kBoolIntersect, *column);
            board.push_back(std::move(band));
        }
        if (auto cutter = SweepSection(space, start, intoBoard, *path))
            core.booleanOper(AcDb::kBoolSubtract, *cutter);
    }
    std::move(door.begin(), door.end(), std::back_inserter(board));
    return board;
}
