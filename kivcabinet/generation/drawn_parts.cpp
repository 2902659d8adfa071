#include "kivcabinet/generation/drawn_parts.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_factory.h"
#include "kivcabinet/generation/kitchen_places.h"
#include "kivcabinet/generation/older_parts.h"
#include "kivcabinet/generation/part_origin.h"
#include "platform/drawing/database.h"

#include <functional>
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
    if (const KitchenPlace* drawn = kitchens.placeOf(run)) {
        const AcDbObjectIdArray parts = kitchens.partsAt(*drawn);
        if (!parts.empty())
            return {withFittings(parts), wayOf(drawn), kitchens.countCopies(run)};
    }
    const OlderParts older = findOlderParts(run);
    if (older.isWhole)
        return {.parts = withFittings(older.parts), .hasOthers = older.hasOthers};
    return {.way = wayOf(kitchens.placeOfProject(run.projectName)), .hasOthers = older.hasOthers};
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

std::set<QString> runsInDrawing() {
    std::set<QString> runs;
    for (AcDbObjectId part : partsWithOrigin()) {
        if (const std::optional<PartOrigin> origin = originOf(part))
            runs.insert(origin->run);
    }
    return runs;
}
