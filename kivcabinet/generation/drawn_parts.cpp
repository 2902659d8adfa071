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

struct Part {
    AcDbObjectId id;
    int cell, number; // among those of the cell
    AcGePoint3d middle;
};
using Parts = std::vector<Part>;

// Parts of a run that lie together.
struct Copy {
    AcGeMatrix3d way, back = way.inverse();
    Parts parts;
    std::ptrdiff_t atHome = 0; // parts in their places if the kitchen is where these are

    void add(const Parts& others) { parts.insert(parts.end(), others.begin(), others.end()); }
    bool lacks(const Parts& others) const {
        const auto isSame = [](const Part& a, const Part& b) {
            return a.cell == b.cell && a.number == b.number;
        };
        return std::ranges::find_first_of(parts, others, isSame) == parts.end();
    }
    // The cabinet of this kitchen in which a part stands, or -1.
    int cabinetOf(const Part& part, const KitchenCabinet& run) const {
        constexpr double kOpenDoor = 400; // so far in front its handle may be
        return cabinetAt(run, back * part.middle, kOpenDoor);
    }
    std::ptrdiff_t countAtHome(const Parts& others, const KitchenCabinet& run) const {
        return std::ranges::count_if(others, [&](const Part& part) { return cabinetOf(part, run) >= 0; });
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
            group = groups.insert(group, {.way = origin->way});
        group->add({{id, origin->cell, origin->number, middleOf(id)}});
    }
    return groups;
}

// Who fits a kitchen fits one cabinet and copies it to the places of its like. So a kitchen stands where most
// parts are at home, and what stands in its cabinets belongs to it.
bool takeIn(std::vector<Copy>& kitchens, Copy& group, const KitchenCabinet& run) {
    for (Copy& kitchen : kitchens) {
        if (kitchen.countAtHome(group.parts, run) * 2 < std::ssize(group.parts))
            continue;
        for (Part& part : group.parts) {
            if (const int cabinet = kitchen.cabinetOf(part, run); cabinet >= 0)
                part.cell = cabinet;
        }
        kitchen.add(group.parts);
        return true;
    }
    return false;
}

std::vector<Copy> copiesOf(const KitchenCabinet& run) {
    std::vector<Copy> groups = partsMovedAlike(identityOf(run)), copies, loose;
    const auto countBeside = [](const Copy& group) { // plinth, worktop, backsplash
        return std::ranges::count(group.parts, PartsOfRun::kNoCell, &Part::cell);
    };
    size_t most = 0;
    std::ptrdiff_t beside = 0;
    for (Copy& group : groups) {
        most = std::max(most, group.parts.size());
        beside += group.atHome = countBeside(group);
        for (const Copy& other : groups)
            group.atHome += group.countAtHome(other.parts, run);
    }
    // A single board that was moved a little would find most others at home, too. Of a kitchen all of whose
    // cabinets are copies only what lies beside them tells the place.
    const auto isLarge = [&](const Copy& group) {
        return group.parts.size() * 2 >= most || countBeside(group) * 2 > beside;
    };
    std::ranges::stable_sort(groups, std::greater(), [&](const Copy& group) {
        return std::tuple(isLarge(group), group.atHome, group.parts.size());
    });
    for (Copy& group : groups) {
        const bool isKitchen = isLarge(group) && group.atHome * 2 >= groups.front().atHome;
        if (!takeIn(copies, group, run))
            (isKitchen ? copies : loose).push_back(group);
    }
    // A shelf that was moved out belongs to the nearest kitchen that lacks it. What none lacks was copied by
    // itself, unless it still lies on its original, as a second worktop.
    constexpr double kOnOriginal = 100;
    std::ranges::stable_sort(loose, {}, [&](const Copy& group) { return group.distanceTo(copies[0].way); });
    for (Copy& group : loose) {
        if (takeIn(copies, group, run))
            continue;
        const auto rank = [&](const Copy& copy) {
            return std::pair(!copy.lacks(group.parts), copy.distanceTo(group.way));
        };
        const auto nearest = std::ranges::min_element(copies, {}, rank);
        if (nearest->lacks(group.parts) || nearest->distanceTo(group.way) < kOnOriginal)
            nearest->add(group.parts);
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

// What was copied from other rows and kitchens to the places of this one's cabinets.
void addStrangers(Copy& kitchen, const KitchenCabinetSet& set, const KitchenCabinet& run) {
    const std::set<QString> there = runsInDrawing();
    for (RunPlace place : allRuns(set)) {
        const KitchenCabinet& other = runAt(set, place);
        if (identityOf(other) == identityOf(run) || !there.contains(identityOf(other)))
            continue;
        const std::vector<Copy> copies = copiesOf(other);
        for (const Copy& copy : copies) {
            if (&copy != &copyInPlace(copies) &&
                (other.projectName == run.projectName || !isKitchen(copy, copies)) && // two may share a place
                kitchen.countAtHome(copy.parts, run) * 2 >= std::ssize(copy.parts))
                kitchen.add(copy.parts);
        }
    }
}

// An opened door that alone is left doesn't tell where its kitchen stands. Doors come last in a cell, so
// their numbers tell how many parts it had. Nor does a kitchen tell it that was tilted or scaled.
AcGeMatrix3d wayOf(const Copy& copy) {
    std::map<int, std::set<int>> numbers; // by cell
    for (const Part& part : copy.parts)
        numbers[part.cell].insert(part.number);
    std::ptrdiff_t left = 0, made = 0;
    for (const auto& [cell, ofCell] : numbers) {
        left += std::ssize(ofCell);
        made += *ofCell.rbegin() + 1;
    }
    const bool isUpright = (copy.way.axis(2) - AcGeVector3d::kZAxis).length() < 1e-3;
    return isUpright && left * 2 > made ? copy.way : AcGeMatrix3d();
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
    const std::vector<Copy> copies = copiesOf(run);
    if (copies.empty()) {
        const OlderParts older = findOlderParts(run);
        if (older.isWhole)
            return {.parts = withFittings(older.parts), .hasOthers = older.hasOthers};
        return {.way = wayOfProject(set, run.projectName), .hasOthers = older.hasOthers};
    }
    Copy drawn = copyInPlace(copies);
    DrawnRun found{.way = wayOf(drawn)};
    for (const Copy& copy : copies) {
        if (isKitchen(copy, copies) && copy.parts.front().id != drawn.parts.front().id)
            found.otherCopies.push_back(copy.parts.front().id);
    }
    addStrangers(drawn, set, run);
    std::ranges::transform(drawn.parts, std::back_inserter(found.parts), &Part::id);
    found.parts = withFittings(found.parts);
    return found;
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
    for (RunPlace place : runsOfProject(set, project)) {
        if (const std::vector<Copy> copies = copiesOf(runAt(set, place)); !copies.empty())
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
