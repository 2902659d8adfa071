#include "kivcabinet/generation/older_parts.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivcabinet/generation/corners.h"
#include "kivcabinet/generation/part_origin.h"
#include "platform/drawing/blocks.h"
#include "platform/editor/crossing_selection.h"
#include "platform/geometry/plane_segments.h"

namespace {

const QStringList kBesideCabinets{"櫥柜踢腳板", "櫥柜台面", "櫥柜擋水板"};

// A board or a library unit.
struct Piece {
    AcDbObjectId id;
    AcGePoint3d middle;
    QString layer;
    bool isBoard, hasOrigin;

    explicit Piece(AcDbObjectId id)
        : id(id), middle(middleOf(id)), layer(AcDbObjectPointer<AcDbEntity>(id)->layer()),
          isBoard(kiv_IsBoard(id)), hasOrigin(originOf(id)) {}
    bool isOfKitchen() const { return hasOrigin || layer.startsWith("櫥柜") || !isBoard; }
    bool isUnitOf(const CabinetCell& cabinet) const {
        if (isBoard)
            return cabinet.kind == CabinetCell::Parametric && isIn(cabinet, middle);
        const AcGePoint3d& place = AcDbObjectPointer<AcDbBlockReference>(id)->position;
        return cabinet.kind == CabinetCell::Standard &&
               place.distanceTo({cabinet.origin.x, cabinet.origin.y, cabinet.elevation}) < 0.5;
    }
};
using Pieces = std::vector<Piece>;

// Fittings go with their boards.
Pieces piecesIn(const std::vector<AcGePoint2d>& footprint) {
    Pieces pieces;
    for (AcDbObjectId id : selectCrossing(footprint)) {
        const AcDbObjectPointer<AcDbBlockReference> reference(id);
        const bool isUnit = reference && !reference->hasXData("KIV_FURPART") && !kiv_IsLibDwg(id);
        if (isUnit || kiv_IsBoard(id))
            pieces.emplace_back(id);
    }
    std::erase_if(pieces, [](const Piece& piece) { return piece.middle.z < 0 || piece.middle.z > kStorey; });
    return pieces;
}

// How many of the run's cabinets stand there with both their sides; none when others' sides stand in them.
int cabinetsAmong(const Pieces& pieces, const KitchenCabinet& run) {
    int count = 0;
    for (const CabinetCell& cabinet : run.cells) {
        bool hasLeft = false, hasRight = false, hasUnit = false;
        for (const Piece& piece : pieces) {
            if (piece.hasOrigin)
                continue;
            hasUnit = hasUnit || piece.isUnitOf(cabinet);
            if ((piece.layer != "櫥柜左旁板" && piece.layer != "櫥柜右旁板") || !isBuilt(cabinet) ||
                !isIn(cabinet, piece.middle))
                continue;
            const auto [x, y, z] = placeIn(cabinet, piece.middle);
            const double fromLeft = x - run.details.pangban / 2,
                         fromRight = cabinet.width - run.details.pangban / 2 - x;
            if (std::min(std::abs(fromLeft), std::abs(fromRight)) > 0.5 ||
                std::abs(z - cabinet.height / 2) > 0.5)
                return 0;
            (fromLeft < fromRight ? hasLeft : hasRight) = true;
        }
        count += cabinet.isLibraryUnit() ? hasUnit : hasLeft && hasRight;
    }
    return count;
}

} // namespace

OlderParts findOlderParts(const KitchenCabinet& run) {
    const double doors = doorClearance(run);
    std::vector<AcGePoint2d> footprint;
    for (const AcGePoint3d& corner : runFootprint(run, doors))
        footprint.push_back(kiv_Point3dTo2d(corner));
    const std::vector<PlaneSegment> floor = segmentsOf(polygonThrough(footprint, true));
    const auto isInside = [&](const Piece& piece) { return cabinetAt(run, piece.middle, doors) >= 0; };
    const auto isOwn = [&](const Piece& piece) {
        if (!piece.isBoard)
            return std::ranges::any_of(run.cells,
                                       [&](const CabinetCell& cell) { return piece.isUnitOf(cell); });
        return isInside(piece) ||
               (run.kind == KitchenCabinet::Ground && kBesideCabinets.contains(piece.layer) &&
                encloses(floor, kiv_Point3dTo2d(piece.middle)));
    };
    const Pieces pieces = piecesIn(footprint);
    const int there = cabinetsAmong(pieces, run);
    OlderParts found{.isWhole = there > 0 && there == std::ranges::count_if(run.cells, isBuilt)};
    for (const Piece& piece : pieces) {
        if (there > 0 && !piece.hasOrigin && isOwn(piece))
            found.parts.push_back(piece.id);
        if ((!found.isWhole || piece.hasOrigin) && piece.isOfKitchen() && isInside(piece))
            found.others.push_back(piece.id);
    }
    return found;
}
