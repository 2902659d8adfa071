#include "platform/editor/crossing_selection.h"

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/geometry/plane_segments.h"
#include "platform/solids/solid_mesh.h"
#include "platform/solids/solids.h"

#include <limits>

namespace {

constexpr double kTouching = 1e-6;
constexpr int kStepsPerArc = 36;

using Points = std::vector<AcGePoint3d>;

class CrossingPolygon {
public:
    explicit CrossingPolygon(const std::vector<AcGePoint2d>& corners)
        : edges(segmentsOf(polygonThrough(corners, true))) {}

    bool meets(const AcDbEntity& entity) const {
        bool met = false;
        forEachShown(
            entity, [&](const AcDbEntity& shown, const AcGeMatrix3d& place, const AcDbObjectIdArray& around) {
                if (around.empty() || !shown.isKindOf(AcDbAttributeDefinition::GetThisClass()))
                    met = met || meetsSimple(shown, place);
            });
        return met;
    }

private:
    bool meetsSimple(const AcDbEntity& entity, const AcGeMatrix3d& place) const {
        if (entity.isKindOf(AcDbCurve::GetThisClass()))
            return meets(static_cast<const AcDbCurve&>(entity).points(kStepsPerArc), place, false);
        if (entity.isKindOf(AcDbFace::GetThisClass())) {
            const auto& corners = static_cast<const AcDbFace&>(entity).vertices;
            return meets({std::begin(corners), std::end(corners)}, place, true);
        }
        if (entity.isKindOf(AcDb3dSolid::GetThisClass()) || entity.isKindOf(AcDbRegion::GetThisClass()))
            return meets(meshOf(entity), place);
        if (const EntityList pieces = entity.explode(); !pieces.empty())
            return std::ranges::any_of(pieces, [&](const auto& piece) { return meetsSimple(*piece, place); });
        AcDbExtents box; // of a point or a text
        const AcGePoint3d &low = box.minPoint, &high = box.maxPoint;
        return entity.getGeomExtents(box) &&
               meets({low, {high.x, low.y, low.z}, high, {low.x, high.y, high.z}}, place, true);
    }

    bool meets(const SolidMesh& mesh, const AcGeMatrix3d& place) const {
        return std::ranges::any_of(mesh.faces, [&](const SolidMesh::Face& face) {
            Points corners;
            for (const int number : face)
                if (number)
                    corners.push_back(mesh.vertices[std::abs(number) - 1]);
            return meets(corners, place, true);
        });
    }

    // A chain of points, or the face that they bound.
    bool meets(const Points& points, const AcGeMatrix3d& place, bool isFace) const {
        if (points.empty() || edges.empty())
            return false;
        std::vector<AcGePoint2d> shadow;
        for (const AcGePoint3d& point : points) {
            const AcGePoint3d inWorld = place * point;
            shadow.push_back({inWorld.x, inWorld.y});
        }
        const AcGePoint2d first = shadow.front(); // all there is of an upright line
        const std::vector<PlaneSegment> lines = segmentsOf(polygonThrough(shadow, isFace));
        const auto touches = [&](const PlaneSegment& edge) {
            return edge.distanceTo(first) <= kTouching || std::ranges::any_of(lines, [&](const auto& line) {
                       return distanceBetween(edge, line) <= kTouching;
                   });
        };
        return std::ranges::any_of(edges, touches) || encloses(edges, first) ||
               (isFace && encloses(lines, edges.front().start));
    }

    std::vector<PlaneSegment> edges;
};

} // namespace

AcDbObjectIdArray selectCrossing(const std::vector<AcGePoint2d>& polygon) {
    constexpr double kAnyHeight = std::numeric_limits<double>::max();
    if (polygon.empty())
        return {};
    AcDbExtents around;
    for (const AcGePoint2d& corner : polygon) {
        around.addPoint({corner.x - kTouching, corner.y - kTouching, -kAnyHeight});
        around.addPoint({corner.x + kTouching, corner.y + kTouching, kAnyHeight});
    }
    const CrossingPolygon crossing(polygon);
    AcDbObjectIdArray found = AcDbDatabase::working().entitiesNear(around);
    std::erase_if(found, [&](AcDbObjectId id) {
        const AcDbObjectPointer<AcDbEntity> entity(id);
        return !entity || !crossing.meets(*entity);
    });
    return found;
}

bool isCrossing(const std::vector<AcGePoint2d>& polygon, const AcDbEntity& entity) {
    return CrossingPolygon(polygon).meets(entity);
}
