#include "kivoffice/screens/runs/centre_line.h"

#include "kivadd/shell/drawing/coordinate_systems.h"
#include "platform/geometry/curves.h"

#include <utility>

namespace {

// In world coordinates, with a last vertex of its own when it is closed.
std::vector<OutlineShape::Vertex> planVertices(const Curve& curve) {
    OutlineShape plan;
    if (const auto* line = std::get_if<LineShape>(&curve.shape)) {
        plan.vertices = {{kiv_Point3dTo2d(line->startPoint)}, {kiv_Point3dTo2d(line->endPoint)}};
    } else if (const auto* outline = std::get_if<OutlineShape>(&curve.shape)) {
        for (int i = 0; const OutlineShape::Vertex& vertex : outline->vertices) {
            const double bulge = outline->normal.z < 0 ? -vertex.bulge : vertex.bulge;
            plan.vertices.push_back({kiv_Point3dTo2d(curve.pointAtParam(i++)), bulge});
        }
        if (outline->closed && !plan.vertices.empty())
            plan.vertices.push_back(plan.vertices.front());
    }
    dropEmptySegments(plan);
    return plan.vertices;
}

// Whichever way the piece runs; but one that comes back to the very start would leave no direction.
bool continues(const tagDirSeg& direction, const AcGePoint2d& from, const AcGePoint2d& to) {
    const AcGePoint3d start = kiv_Point2dTo3d(direction.vertex), joint = kiv_Point2dTo3d(from),
                      end = kiv_Point2dTo3d(to);
    return !direction.isArc && (joint - start).isParallelTo(end - joint) && start.distanceTo(end) > 1e-6;
}

// A direction on the way, and the point that the run has reached on it.
struct Walker {
    tagDirSeg direction;
    AcGeVector2d chord;
    AcGePoint2d at;

    Walker(const tagDirSeg& from, const tagDirSeg& to)
        : direction(from), chord(to.vertex - from.vertex), at(from.vertex) {}

    AcGePoint2d ahead() const {
        return direction.isArc ? kiv_GetArcTangent(at, direction.centerPt, direction.arcDir) : at + chord;
    }

    // An arc keeps its radius.
    void shiftTo(const AcGePoint2d& start) {
        direction.centerPt = direction.centerPt + (start - at);
        direction.vertex = at = start;
    }

    PlanPoints advance(double length, int chords) {
        PlanPoints points = direction.isArc
                                ? GetArcPoints(at, direction.centerPt, direction.arcDir, length, chords)
                                : PlanPoints{at, at + chord.normal() * length};
        at = points.back();
        return points;
    }
};

} // namespace

CentreLine ReadPath(const Curve& curve) {
    const std::vector<OutlineShape::Vertex> vertices = planVertices(curve);
    if (vertices.size() < 2)
        return {};
    CentreLine line{.z = curve.startPoint().z};
    for (size_t i = 0; i + 1 < vertices.size(); ++i) {
        const AcGePoint2d &from = vertices[i].point, &to = vertices[i + 1].point;
        BulgeArc arc;
        const bool isArc = bulgeArc(from, to, vertices[i].bulge, arc);
        line.pieceLengths.push_back(isArc ? arc.radius * std::abs(arc.sweep) : from.distanceTo(to));
        if (i > 0 && !isArc && continues(line.m_dirSegs.back(), from, to)) {
            ++line.piecesPerDir.back();
        } else {
            line.m_dirSegs.push_back({from, isArc, arc.center, arc.sweep < 0});
            line.piecesPerDir.push_back(1);
        }
    }
    line.m_dirSegs.push_back({vertices.back().point});
    return line;
}

std::vector<PlacedSegment> walkRun(const CentreLine& line, const std::vector<int>& segNumPerDir,
                                   const std::vector<ScrSegment>& segments, const ScreenSizes& sizes) {
    std::vector<PlacedSegment> placed;
    Walker walker(line.m_dirSegs[0], line.m_dirSegs[1]);
    walker.advance(sizes.outCoverThick, sizes.arcNum);
    for (size_t k = 0; k < segNumPerDir.size(); ++k) {
        ScreenCorner corner;
        if (k > 0) {
            Walker next(line.m_dirSegs[k], line.m_dirSegs[k + 1]);
            corner =
                kiv_CaculateCornerArc(walker.at, walker.ahead(), next.at, next.ahead(), sizes.H, walker.at);
            next.shiftTo(corner.start);
            walker = next;
        }
        for (int i = 0; i < segNumPerDir[k]; ++i) {
            placed.push_back({std::exchange(corner, {}), i == 0, walker.direction,
                              walker.advance(segments[placed.size()].width, sizes.arcNum)});
        }
    }
    return placed;
}
