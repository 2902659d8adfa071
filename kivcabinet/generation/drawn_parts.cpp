#include "kivcabinet/generation/drawn_parts.h"

#include "kivadd/model/furniture_part.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivcabinet/generation/generation.h"
#include "kivcabinet/model/run_geometry.h"
#include "platform/drawing/blocks.h"
#include "platform/editor/crossing_selection.h"
#include "platform/geometry/plane_segments.h"

namespace {

// A point in the cell's own coordinates, from its front left corner on the floor.
AcGePoint3d inCell(const CabinetCell& cell, const AcGePoint3d& point) {
    const AcGeVector3d way = point - cell.origin;
    return {way.dotProduct((cell.widthPoint - cell.origin).normal()),
            way.dotProduct((cell.depthPoint - cell.origin).normal()), point.z};
}

double distanceInPlan(const CabinetCell& cell, const AcGePoint3d& point) {
    const AcGePoint3d own = inCell(cell, point);
    return std::hypot(own.x - std::clamp(own.x, 0.0, cell.width), own.y - std::clamp(own.y, 0.0, cell.depth));
}

// Whether a thing with this middle belongs to the nearest cell, to what it stands on or to what lies on it.
bool belongsToRun(const KitchenCabinet& run, const AcGePoint3d& middle) {
    const CabinetCell& cell = *std::ranges::min_element(
        run.cells, {}, [&](const CabinetCell& candidate) { return distanceInPlan(candidate, middle); });
    const double top = cell.elevation + cell.height;
    const bool isInside = distanceInPlan(cell, middle) <= 0 && middle.z > cell.elevation && middle.z < top;
    if (run.kind == KitchenCabinet::Wall)
        return middle.z > cell.elevation && middle.z < top && cell.kind != CabinetCell::Empty;
    return middle.z > 0 && middle.z < top + run.details.dingban + run.details.swbHeight &&
           !(isInside && cell.kind == CabinetCell::Empty);
}

bool isLibraryUnitOf(const KitchenCabinet& run, AcDbObjectId entity) {
    const AcDbObjectPointer<AcDbBlockReference> reference(entity);
    return reference && std::ranges::any_of(run.cells, [&](const CabinetCell& cell) {
               return cell.kind == CabinetCell::Standard &&
                      reference->position.distanceTo({cell.origin.x, cell.origin.y, cell.elevation}) < 1;
           });
}

AcDbObjectIdArray partsWithin(const KitchenCabinet& run) {
    constexpr double kHandlesReach = 60;
    if (run.cells.empty())
        return {};
    KitchenCabinet withDoors = run;
    for (double& depth : withDoors.depths)
        depth += kHandlesReach;
    OutlineShape outline{.closed = true};
    std::vector<AcGePoint2d> footprint;
    for (const AcGePoint3d& corner : runFootprint(withDoors)) {
        footprint.push_back(kiv_Point3dTo2d(corner));
        outline.vertices.push_back({footprint.back()});
    }
    const std::vector<PlaneSegment> loop = segmentsOf(outline);

    AcDbObjectIdArray parts = selectCrossing(footprint);
    std::erase_if(parts, [&](AcDbObjectId entity) {
        AcDbExtents box;
        if (isLibraryUnitOf(run, entity))
            return false;
        if (!openAs<FurniturePart>(entity) || !AcDbObjectPointer<AcDbEntity>(entity)->getGeomExtents(box))
            return true;
        const AcGePoint3d middle = box.minPoint + (box.maxPoint - box.minPoint) / 2;
        return !encloses(loop, kiv_Point3dTo2d(middle)) || !belongsToRun(run, middle);
    });
    return parts;
}

} // namespace

AcDbObjectIdArray drawnPartsOf(GroundKitchenCabinet run) {
    placeCells(run);
    return partsWithin(run);
}

AcDbObjectIdArray drawnPartsOf(WallKitchenCabinet run) {
    placeCells(run);
    return partsWithin(run);
}
