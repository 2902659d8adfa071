#include "kivcabinet/generation/drawn_parts.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_factory.h"
#include "kivcabinet/generation/older_parts.h"
#include "kivcabinet/generation/part_origin.h"
#include "platform/drawing/database.h"

#include <functional>
#include <map>
#include <unordered_set>

namespace {

// Parts of a run that lie together.
struct Copy {
    AcGeMatrix3d way;
    AcDbObjectIdArray parts;
    std::set<std::pair<int, int>> numbers; // cell, and number in it

    void add(const Copy& other) {
        parts.insert(parts.end(), other.parts.begin(), other.parts.end());
        numbers.insert(other.numbers.begin(), other.numbers.end());
    }
    bool lacks(const Copy& other) const {
        return std::ranges::none_of(other.numbers, [&](const auto& part) { return numbers.contains(part); });
    }
    double distanceTo(const AcGeMatrix3d& other) const {
        double distance = 0;
        for (const AcGePoint3d& point : {AcGePoint3d{}, {1000, 0, 0}, {0, 1000, 0}, {0, 0, 1000}})
            distance = std::max(distance, (way * point).distanceTo(other * point));
        return distance;
    }
    bool liesAt(const AcGeMatrix3d& other) const { return distanceTo(other) < 0.1; }
};

std::vector<Copy> partsMovedAlike(const QString& run) {
    std::vector<Copy> groups;
    for (AcDbObjectId id : partsWithOrigin()) {
        const std::optional<PartOrigin> origin = originOf(id);
        if (!origin || origin->run != run)
            continue;
        auto group =
            std::ranges::find_if(groups, [&](const Copy& other) { return other.liesAt(origin->way); });
        if (group == groups.end())
            group = groups.insert(group, {origin->way, {}, {}});
        group->add({{}, {id}, {{origin->cell, origin->number}}});
    }
    return groups;
}

// A door that was opened and a shelf that was moved belong to the nearest copy that lacks them. What none
// lacks was copied by itself.
std::vector<Copy> copiesOf(const QString& run) {
    std::vector<Copy> groups = partsMovedAlike(run), copies;
    std::ranges::stable_sort(groups, std::greater(), [](const Copy& group) { return group.parts.size(); });
    for (const Copy& group : groups) {
        Copy* nearest = nullptr;
        for (Copy& copy : copies) {
            if (copy.lacks(group) &&
                (!nearest || copy.distanceTo(group.way) < nearest->distanceTo(group.way)))
                nearest = &copy;
        }
        if (nearest)
            nearest->add(group);
        else
            copies.push_back(group);
    }
    return copies;
}

// Some parts that were copied by themselves are no kitchen.
bool isKitchen(const Copy& copy, const std::vector<Copy>& copies) {
    return copy.parts.size() * 2 >= copies.front().parts.size();
}

// The one that stands where the run was designed, or else the kitchen that is nearest to that.
const Copy& copyInPlace(const std::vector<Copy>& copies) {
    return *std::ranges::min_element(copies, {}, [&](const Copy& copy) {
        return std::pair(!copy.liesAt({}) && !isKitchen(copy, copies), copy.distanceTo({}));
    });
}

// An opened door that alone is left doesn't tell where its kitchen stands. Doors come last in a cell, so
// their numbers tell how many parts it had. Nor does a kitchen tell it that was tilted or scaled.
AcGeMatrix3d wayOf(const Copy& copy) {
    std::map<int, int> made;
    for (const auto& [cell, number] : copy.numbers)
        made[cell] = number + 1;
    int all = 0;
    for (const auto& [cell, count] : made)
        all += count;
    const bool isUpright = (copy.way.axis(2) - AcGeVector3d::kZAxis).length() < 1e-3;
    return isUpright && std::ssize(copy.numbers) * 2 > all ? copy.way : AcGeMatrix3d();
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
    const std::vector<Copy> copies = copiesOf(identityOf(run));
    if (copies.empty()) {
        const OlderParts older = withRun(set, place, [](const auto& run) { return findOlderParts(run); });
        return {.parts = withFittings(older.parts),
                .way = older.parts.empty() ? wayOfProject(set, run.projectName) : AcGeMatrix3d(),
                .hasOthers = older.hasOthers};
    }
    const Copy& drawn = copyInPlace(copies);
    const auto kitchens =
        std::ranges::count_if(copies, [&](const Copy& copy) { return isKitchen(copy, copies); });
    return {.parts = withFittings(drawn.parts),
            .way = wayOf(drawn),
            .otherCopies = int(kitchens) - isKitchen(drawn, copies)};
}

AcGeMatrix3d wayOfProject(const KitchenCabinetSet& set, const QString& project) {
    for (RunPlace place : runsOfProject(set, project)) {
        if (const std::vector<Copy> copies = copiesOf(identityOf(runAt(set, place))); !copies.empty())
            return wayOf(copyInPlace(copies));
    }
    return {};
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
