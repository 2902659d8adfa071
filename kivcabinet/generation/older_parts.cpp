#include "kivcabinet/generation/older_parts.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivcabinet/generation/generation.h"
#include "kivcabinet/generation/part_origin.h"
#include "kivcabinet/model/run_geometry.h"
#include "platform/drawing/database.h"
#include "platform/editor/crossing_selection.h"
#include "platform/geometry/plane_segments.h"

#include <set>

namespace {

constexpr double kDoorsReach = 60;
constexpr double kStorey = 2500; // there may be a kitchen on the next one

std::vector<AcGePoint2d> footprintOf(const KitchenCabinet& run) {
    std::vector<AcGePoint2d> corners;
    for (const AcGePoint3d& corner : runFootprint(run, kDoorsReach))
        corners.push_back(kiv_Point3dTo2d(corner));
    return corners;
}

// A board or a library unit.
struct Piece {
    AcDbObjectId id;
    AcGePoint3d low, high, middle;
    QString layer;
    bool hasOrigin, isBoard;

    explicit Piece(AcDbObjectId id) : id(id), hasOrigin(originOf(id)), isBoard(kiv_IsBoard(id)) {
        const AcDbObjectPointer<AcDbEntity> entity(id);
        AcDbExtents box;
        entity->getGeomExtents(box);
        low = box.minPoint;
        high = box.maxPoint;
        middle = low + (high - low) / 2;
        layer = entity->layer();
    }
    bool isOfKitchen() const { return hasOrigin || layer.startsWith("櫥柜") || !isBoard; }
    bool isWorktop() const { return layer == "櫥柜台面"; }
    // A pillar may have cut some of the other away.
    bool isLeftOf(const Piece& other) const {
        const double tolerance = other.isWorktop() ? 40 : 0.5; // overhangs have changed
        const auto isWithin = [&](double AcGePoint3d::*way) {
            return low.*way > other.low.*way - tolerance && high.*way < other.high.*way + tolerance;
        };
        return isWithin(&AcGePoint3d::x) && isWithin(&AcGePoint3d::y) && isWithin(&AcGePoint3d::z);
    }
    bool isSameAs(const Piece& other) const { return isLeftOf(other) && other.isLeftOf(*this); }
    double alongFront(const CabinetCell& cell) const {
        return (middle - cell.origin).dotProduct((cell.widthPoint - cell.origin).normal());
    }
    bool isIn(const CabinetCell& cell) const {
        const double x = alongFront(cell);
        const double y = (middle - cell.origin).dotProduct((cell.depthPoint - cell.origin).normal());
        return x > 0 && x < cell.width && y > -kDoorsReach && y < cell.depth && middle.z > cell.elevation &&
               middle.z < cell.elevation + cell.height;
    }
    bool isUnitOf(const CabinetCell& cell) const {
        if (cell.kind == CabinetCell::Parametric)
            return isBoard && !layer.startsWith("櫥柜") && isIn(cell);
        const AcDbObjectPointer<AcDbBlockReference> unit(id);
        return cell.kind == CabinetCell::Standard && !isBoard &&
               unit->position.distanceTo({cell.origin.x, cell.origin.y, cell.elevation}) < 0.5;
    }
};
using Pieces = std::vector<Piece>;

// Fittings go with their boards.
Pieces piecesAt(const KitchenCabinet& run) {
    Pieces found;
    for (AcDbObjectId id : selectCrossing(footprintOf(run))) {
        const AcDbObjectPointer<AcDbBlockReference> reference(id);
        const bool isUnit = reference && !reference->hasXData("KIV_FURPART") && !kiv_IsLibDwg(id);
        if (isUnit || kiv_IsBoard(id))
            found.emplace_back(id);
    }
    std::erase_if(found, [](const Piece& piece) { return piece.middle.z < 0 || piece.middle.z > kStorey; });
    return found;
}

void generate(GroundKitchenCabinet& run, const CellOptions& options) { GenerateGroundRun(run, options); }
void generate(WallKitchenCabinet& run, const CellOptions& options) { GenerateWallRun(run, options); }

// All boards but those of library units, as they would be built today. Nothing of it stays in the drawing.
template <class Run> Pieces boardsBuiltAnew(Run run) {
    for (CabinetCell& cell : run.cells) {
        if (cell.isLibraryUnit())
            cell.kind = CabinetCell::Empty;
    }
    Pieces boards;
    const std::optional<CellOptions> options = currentCellOptions();
    const DrawingAttempt trial;
    AcDbObjectId last = AcDbDatabase::working().lastEntity();
    if (options)
        generate(run, *options);
    while (!(last = AcDbDatabase::working().nextEntity(last)).isNull()) {
        if (kiv_IsBoard(last))
            boards.emplace_back(last);
    }
    return boards;
}

const QStringList kBesideCells{"櫥柜踢腳板", "櫥柜台面", "櫥柜擋水板"}; // their rules have changed since

bool isWhole(const KitchenCabinet& run, const Pieces& wanted, const Pieces& there) {
    const auto isThere = [&](const Piece& board) {
        return kBesideCells.contains(board.layer) ||
               std::ranges::any_of(there, [&](const Piece& piece) { return piece.isLeftOf(board); });
    };
    const auto isFilled = [&](const CabinetCell& cell) {
        return !cell.isLibraryUnit() ||
               std::ranges::any_of(there, [&](const Piece& piece) { return piece.isUnitOf(cell); });
    };
    return std::ranges::all_of(wanted, isThere) && std::ranges::all_of(run.cells, isFilled);
}

// Tells most other kitchens without building the run: each of its cabinets has its left side there.
bool mayBeWhole(const KitchenCabinet& run, const Pieces& there) {
    return std::ranges::all_of(run.cells, [&](const CabinetCell& cell) {
        return cell.kind != CabinetCell::Boards || !isBuilt(cell) ||
               std::ranges::any_of(there, [&](const Piece& piece) {
                   return piece.layer == "櫥柜左旁板" && piece.isIn(cell) &&
                          std::abs(piece.alongFront(cell) - run.details.pangban / 2) < 0.5;
               });
    });
}

template <class Run> OlderParts findPartsOf(Run run) {
    Pieces there = piecesAt(run);
    placeCells(run);
    const auto isOfKitchen = [&](const Piece& piece) {
        return piece.isOfKitchen() && std::ranges::any_of(run.cells, [&](const CabinetCell& cell) {
                   return cell.kind != CabinetCell::Empty && piece.isIn(cell);
               });
    };
    if (std::ranges::none_of(there, isOfKitchen))
        return {};
    std::erase_if(there, [](const Piece& piece) { return piece.hasOrigin; });
    if (there.empty() || !mayBeWhole(run, there))
        return {.hasOthers = true};
    const Pieces wanted = boardsBuiltAnew(run);
    if (!isWhole(run, wanted, there))
        return {.hasOthers = true};

    std::set<AcDbObjectId> own;
    for (const Piece& board : wanted) {
        const bool isUncut =
            std::ranges::any_of(there, [&](const Piece& piece) { return piece.isSameAs(board); });
        for (const Piece& piece : there) {
            if (isUncut ? piece.isSameAs(board) : piece.isLeftOf(board))
                own.insert(piece.id);
        }
    }
    for (const Piece& piece : there) {
        if (std::ranges::any_of(run.cells, [&](const CabinetCell& cell) { return piece.isUnitOf(cell); }))
            own.insert(piece.id);
    }
    const bool hasOthers = std::ranges::any_of(
        there, [&](const Piece& piece) { return isOfKitchen(piece) && !own.contains(piece.id); });
    if (run.kind == KitchenCabinet::Ground && !hasOthers) {
        const std::vector<PlaneSegment> footprint = segmentsOf(polygonThrough(footprintOf(run), true));
        for (const Piece& piece : there) {
            if (kBesideCells.contains(piece.layer) && encloses(footprint, kiv_Point3dTo2d(piece.middle)))
                own.insert(piece.id);
        }
    }
    return {.parts = {own.begin(), own.end()}, .hasOthers = hasOthers};
}

} // namespace

OlderParts findOlderParts(GroundKitchenCabinet run) { return findPartsOf(std::move(run)); }
OlderParts findOlderParts(WallKitchenCabinet run) { return findPartsOf(std::move(run)); }
