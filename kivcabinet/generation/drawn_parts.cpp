#include "kivcabinet/generation/drawn_parts.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_factory.h"
#include "kivcabinet/generation/kitchen_places.h"
#include "kivcabinet/generation/older_parts.h"
#include "kivcabinet/generation/part_origin.h"
#include "kivcabinet/model/run_geometry.h"
#include "platform/drawing/database.h"

#include <functional>
#include <map>
#include <unordered_set>

namespace {

// A kitchen that was tilted or scaled doesn't tell where a new one is to stand.
AcGeMatrix3d wayOf(const KitchenPlace* place) {
    const bool isUpright = place && (place->way.axis(2) - AcGeVector3d::kZAxis).length() < 1e-3;
    return isUpright ? place->way : AcGeMatrix3d();
}

// Fittings that were added since.
AcDbObjectIdArray withFittings(const AcDbObjectIdArray& parts) {
    AcDbObjectIdArray all = parts;
    std::unordered_set<AcDbObjectId> known(parts.begin(), parts.end());
    for (AcDbObjectId part : parts) {
        const auto board = openAs<FurnitureBoard>(part);
        for (AcDbObjectId fitting : board ? board->fittingsItCarries() : AcDbObjectIdArray())
            if (known.insert(fitting).second)
                all.push_back(fitting);
    }
    return all;
}

} // namespace

DrawnRun drawnRun(const KitchenCabinetSet& set, RunPlace place) {
    const KitchenCabinet& run = runAt(set, place);
    const DrawnKitchens kitchens(set);
    AcDbObjectIdArray parts = kitchens.partsOf(run);
    if (kitchens.isDrawn(run) && !parts.empty())
        return {withFittings(parts), wayOf(kitchens.placeOf(run))};
    const OlderParts older = findOlderParts(run);
    const bool hasOthers = std::ranges::any_of(
        older.others, [&](AcDbObjectId other) { return !std::ranges::count(parts, other); });
    if (!older.isWhole)
        return {withFittings(parts), wayOf(kitchens.placeOf(run)), hasOthers};
    std::ranges::copy(older.parts, std::back_inserter(parts));
    return {withFittings(parts), {}, hasOthers};
}

std::optional<AcGeMatrix3d> placeInDrawing(const KitchenCabinetSet& set, RunPlace place) {
    if (const DrawnRun drawn = drawnRun(set, place); !drawn.parts.empty())
        return drawn.way;
    const AcDbObjectIdArray left = findOlderParts(runAt(set, place)).parts;
    const auto hasSome = [&](RunPlace other) {
        const OlderParts whole = findOlderParts(runAt(set, other));
        return whole.isWhole && std::ranges::find_first_of(whole.parts, left) != whole.parts.end();
    };
    return left.empty() || std::ranges::any_of(allRuns(set), hasSome) ? std::nullopt
                                                                      : std::optional(AcGeMatrix3d());
}

CopiedParts copiesOfNewRuns(AcDbObjectId before, const AcDbObjectIdArray& replaced) {
    std::multimap<QString, AcGePoint3d> drawn;
    std::unordered_set<AcDbObjectId> known(replaced.begin(), replaced.end());
    for (AcDbObjectId part : AcDbDatabase::working().entitiesAfter(before)) {
        known.insert(part);
        if (const std::optional<PartOrigin> origin = originOf(part))
            drawn.emplace(origin->run, middleOf(part));
    }
    AcDbObjectIdArray covered, others;
    for (const KitchenPiece& piece : drawnPieces()) {
        const auto [first, last] = drawn.equal_range(piece.run);
        if (first == last || known.contains(piece.parts.front()))
            continue;
        constexpr double kRounding = 1;
        const AcGePoint3d middle = middleOf(piece.parts.front());
        const bool isCovered = std::any_of(
            first, last, [&](const auto& part) { return part.second.distanceTo(middle) < kRounding; });
        std::ranges::copy(piece.parts, std::back_inserter(isCovered ? covered : others));
    }
    return {withFittings(covered), int(withFittings(others).size())};
}

AcGeMatrix3d wayOfProject(const KitchenCabinetSet& set, const QString& project) {
    return wayOf(DrawnKitchens(set).placeOfProject(project));
}

bool isInBlock(const KitchenCabinetSet& set, const RunPlaces& runs) {
    const auto isOfThem = [&](AcDbObjectId part) {
        const std::optional<PartOrigin> origin = originOf(part);
        return origin && std::ranges::any_of(runs, [&](RunPlace place) {
                   return identityOf(runAt(set, place)) == origin->run;
               });
    };
    const std::function<bool(AcDbObjectId)> showsThem = [&](AcDbObjectId entity) {
        const AcDbObjectPointer<AcDbBlockReference> reference(entity);
        const AcDbObjectPointer<AcDbBlockTableRecord> block(
            reference && !reference->hasXData("KIV_FURPART") ? reference->block : AcDbObjectId());
        return block && std::ranges::any_of(block->entities(), [&](AcDbObjectId shown) {
                   return isOfThem(shown) || showsThem(shown);
               });
    };
    return std::ranges::any_of(AcDbDatabase::working().entities(), showsThem);
}

bool standsInOtherCabinets(const KitchenCabinet& run, const AcGeMatrix3d& way) {
    const KitchenPlace place(run, way);
    const std::vector<KitchenPiece> pieces = drawnPieces();
    const auto hasCabinets = [&](const QString& other) {
        return std::ranges::any_of(
            pieces, [&](const KitchenPiece& piece) { return piece.run == other && piece.isCabinet(); });
    };
    return std::ranges::any_of(pieces, [&](const KitchenPiece& piece) {
        return piece.run != identityOf(run) &&
               (piece.isBeside() ? place.holds(piece) && !hasCabinets(piece.run)
                                 : piece.isCabinet() && cabinetAt(run, place.back * piece.middle) >= 0);
    });
}

int boardsBuiltInto(const KitchenCabinet& run, const DrawnRun& drawn) {
    if (drawn.parts.empty())
        return 0;
    const AcGeMatrix3d back = drawn.way.inverse();
    const auto isInCabinet = [&](const AcGePoint3d& middle) {
        return std::ranges::any_of(run.cells, [&](const CabinetCell& cell) {
            return isBuilt(cell) && middle.z > cell.elevation && middle.z < cell.elevation + cell.height &&
                   isOver(cell, middle, run.details.menban);
        });
    };
    return int(std::ranges::count_if(AcDbDatabase::working().entities(), [&](AcDbObjectId id) {
        return isInCabinet(back * middleOf(id)) && kiv_IsBoard(id) && !originOf(id) &&
               !std::ranges::count(drawn.parts, id);
    }));
}

std::set<QString> runsInDrawing() {
    std::set<QString> runs;
    for (AcDbObjectId part : partsWithOrigin()) {
        if (const std::optional<PartOrigin> origin = originOf(part))
            runs.insert(origin->run);
    }
    return runs;
}
