#include "kivcabinet/generation/drawn_parts.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_factory.h"
#include "kivcabinet/generation/older_parts.h"
#include "kivcabinet/generation/part_origin.h"
#include "kivcabinet/model/run_geometry.h"
#include "platform/drawing/database.h"

#include <functional>
#include <map>
#include <unordered_set>

namespace {

double distanceBetween(const AcGeMatrix3d& way, const AcGeMatrix3d& other) {
    double distance = 0;
    for (const AcGePoint3d& point : {AcGePoint3d{}, {1000, 0, 0}, {0, 1000, 0}, {0, 0, 1000}})
        distance = std::max(distance, (way * point).distanceTo(other * point));
    return distance;
}
bool areAlike(const AcGeMatrix3d& way, const AcGeMatrix3d& other) {
    return distanceBetween(way, other) < 0.1;
}

AcGePoint3d middleOf(const CabinetCell& cabinet) {
    const AcGePoint3d middle = cabinet.widthPoint + (cabinet.depthPoint - cabinet.widthPoint) / 2;
    return {middle.x, middle.y, cabinet.elevation + cabinet.height / 2};
}

struct Place;

// What was made for one cabinet, or beside them all, and has been moved alike since.
struct PartGroup {
    QString run;
    int cell;
    AcGeMatrix3d way;
    AcDbObjectIdArray parts{};
    std::set<int> numbers{};
    AcGeVector3d middles{}; // their sum
    int originals = 0;
    bool isOriginal = false; // at least most of it
    bool isMost = false;     // of what was made: an opened door doesn't tell where its cabinet stands
    const Place* owner = nullptr;

    bool isBeside() const { return cell == PartsOfRun::kNoCell; }
    AcGePoint3d middle() const { return AcGePoint3d() + middles / double(parts.size()); }
};
using PartGroups = std::vector<PartGroup*>;

std::vector<PartGroup> groupsInDrawing() {
    std::vector<PartGroup> groups;
    std::map<std::pair<QString, int>, int> made;
    for (AcDbObjectId id : partsWithOrigin()) {
        const std::optional<PartOrigin> origin = originOf(id);
        if (!origin)
            continue;
        auto group =
            std::find_if(groups.rbegin(), groups.rend(), [&](const PartGroup& other) { // mostly the last
                return other.cell == origin->cell && other.run == origin->run &&
                       areAlike(other.way, origin->way);
            });
        if (group == groups.rend()) {
            groups.push_back({origin->run, origin->cell, origin->way});
            group = groups.rbegin();
        }
        group->parts.push_back(id);
        group->numbers.insert(origin->number);
        group->middles += middleOf(id) - AcGePoint3d();
        group->originals += origin->isOriginal;
        int& count = made[{origin->run, origin->cell}];
        count = std::max(count, origin->number + 1);
    }
    for (PartGroup& group : groups) {
        group.isOriginal = group.originals * 2 > std::ssize(group.parts);
        group.isMost = std::ssize(group.numbers) * 2 > made[{group.run, group.cell}];
    }
    return groups;
}

// Where a run stands, or a copy of it.
struct Place {
    const KitchenCabinet* run;
    AcGeMatrix3d way, back;
    bool isCopy = false;
    std::set<int> cabinets; // in which something of the run stands
    bool hasBeside = false; // plinth, worktop and backsplash

    Place(const KitchenCabinet& run, const AcGeMatrix3d& way, const PartGroups& groups)
        : run(&run), way(way), back(way.inverse()) {
        for (const PartGroup* group : groups) {
            if (group->isBeside())
                hasBeside = hasBeside || areAlike(group->way, way);
            else if (const int cabinet = cabinetOf(*group); cabinet >= 0)
                cabinets.insert(cabinet);
        }
    }
    bool isOf(const QString& identity) const { return identityOf(*run) == identity; }
    int cabinetOf(const PartGroup& group, double inFront = 0) const {
        return group.isBeside() ? -1 : cabinetAt(*run, back * group.middle(), inFront);
    }
    bool holds(const PartGroup& group) const { // one of the run
        constexpr double kOnOriginal = 100;    // as a second worktop
        return group.isBeside() ? distanceBetween(way, group.way) < kOnOriginal : cabinetOf(group) >= 0;
    }
    // How much of the run is there.
    double share() const {
        const auto built = std::ranges::count_if(run->cells, isBuilt);
        return double(cabinets.size()) / std::max<double>(built, 1) + hasBeside;
    }
};

// All that is drawn of the kitchens. Each group belongs to one place, or to none.
class DrawnKitchens {
public:
    explicit DrawnKitchens(const KitchenCabinetSet& set) : drawn(groupsInDrawing()) {
        for (RunPlace place : allRuns(set))
            findPlaces(runAt(set, place));
        // What isn't drawn yet, or no more, joins what is.
        for (RunPlace place : allRuns(set)) {
            const KitchenCabinet& run = runAt(set, place);
            const Place* project = placeOfProject(run.projectName);
            if (!placeOf(identityOf(run)) &&
                (project || std::ranges::count(drawn, identityOf(run), &PartGroup::run)))
                places.emplace_back(run, project ? project->way : AcGeMatrix3d(), PartGroups());
        }
        for (PartGroup& group : drawn)
            group.owner = group.isBeside() ? nullptr : ownerOf(group);
        giveBackCopies();
        for (PartGroup& group : drawn) {
            if (group.isBeside())
                group.owner = ownerBeside(group);
        }
    }

    const Place* placeOfProject(const QString& project) const {
        return first([&](const Place& place) { return place.run->projectName == project; });
    }
    const Place* placeOf(const QString& run) const {
        return first([&](const Place& place) { return place.isOf(run); });
    }
    AcDbObjectIdArray partsAt(const Place* place) const {
        AcDbObjectIdArray parts;
        for (const PartGroup& group : drawn) {
            if (group.owner == place)
                std::ranges::copy(group.parts, std::back_inserter(parts));
        }
        return parts;
    }
    int countCopies(const QString& run) const {
        std::set<const Place*> copies;
        for (const PartGroup& group : drawn) {
            if (group.owner && group.owner->isCopy && group.owner->isOf(run))
                copies.insert(group.owner);
        }
        return int(copies.size());
    }

private:
    const Place* first(auto fits) const {
        const auto found = std::ranges::find_if(places, fits);
        return found == places.end() ? nullptr : &*found;
    }

    void findPlaces(const KitchenCabinet& run) {
        PartGroups groups, originals;
        for (PartGroup& group : drawn) {
            if (group.run == identityOf(run) && group.isMost)
                groups.push_back(&group);
        }
        if (groups.empty())
            return;
        std::ranges::copy_if(groups, std::back_inserter(originals), &PartGroup::isOriginal);
        const AcGeMatrix3d way = wayOfMost(run, originals.empty() ? groups : originals);
        if (originals.empty())
            chooseOriginals(run, way);
        places.emplace_back(run, way, groups);
        findCopies(run, groups);
    }

    // Cabinets may have been moved aside, but most of them and what lies beside them tell where the run
    // stands. Where nothing does, one that is left in its place or stands with its project's other runs does.
    AcGeMatrix3d wayOfMost(const KitchenCabinet& run, const PartGroups& groups) const {
        const bool hasBeside = std::ranges::any_of(groups, &PartGroup::isBeside);
        const auto rank = [&](const AcGeMatrix3d& way) {
            const auto alike = std::ranges::count_if(
                groups, [&](const PartGroup* group) { return areAlike(group->way, way); });
            const auto isOther = [&](const Place& other) {
                return !other.isCopy && other.run->projectName == run.projectName && areAlike(other.way, way);
            };
            const bool isInPlace = !hasBeside && alike > 0 && (areAlike(way, {}) || first(isOther));
            return std::tuple(Place(run, way, groups).share() + isInPlace, alike, -distanceBetween(way, {}));
        };
        std::vector<AcGeMatrix3d> ways(1); // where it was designed
        std::ranges::transform(groups, std::back_inserter(ways), &PartGroup::way);
        return *std::ranges::max_element(ways, {}, rank);
    }

    // Where only copies are left, those that are nearest take the place of the originals.
    void chooseOriginals(const KitchenCabinet& run, const AcGeMatrix3d& way) {
        PartGroups groups;
        for (PartGroup& group : drawn) {
            if (group.run == identityOf(run))
                groups.push_back(&group);
        }
        std::ranges::stable_sort(groups, {},
                                 [&](const PartGroup* group) { return distanceBetween(group->way, way); });
        std::set<std::pair<int, int>> known;
        for (PartGroup* group : groups) {
            for (int number : group->numbers)
                group->isOriginal = known.insert({group->cell, number}).second || group->isOriginal;
        }
    }

    // Some cabinets that were copied by themselves are no kitchen.
    void findCopies(const KitchenCabinet& run, PartGroups groups) {
        const auto takeOut = [&](const Place& place) {
            std::erase_if(groups, [&](const PartGroup* group) { return place.holds(*group); });
        };
        takeOut(places.back());
        std::vector<Place> copies;
        for (const PartGroup* group : groups) {
            if (!group->isOriginal)
                copies.emplace_back(run, group->way, groups);
        }
        std::ranges::stable_sort(copies, std::greater(), &Place::share);
        for (const Place& copy : copies) {
            Place left(run, copy.way, groups);
            if (left.share() < 0.5)
                continue;
            left.isCopy = true;
            takeOut(places.emplace_back(left));
        }
    }

    // Who fits a kitchen fits one cabinet and copies it to the places of its like, also in other rows and
    // kitchens. So a group belongs where it stands. An original that stands nowhere was put aside.
    const Place* ownerOf(const PartGroup& group) const {
        const Place *own = placeOf(group.run), *owner = nullptr;
        const auto rank = [&](const Place& place, int cabinet) {
            if (place.isOf(group.run))
                return place.isCopy ? 2 : 0;
            if (!place.cabinets.contains(cabinet))
                return 1;
            const bool isNeighbour = own && own->run->projectName == place.run->projectName;
            return isNeighbour && !group.isOriginal ? 3 : 4;
        };
        constexpr double kOpenDoor = 400; // so far in front its handle may be
        for (const double inFront : {0.0, kOpenDoor}) {
            int least = 4;
            for (const Place& place : places) {
                const int cabinet = place.cabinetOf(group, inFront);
                if (cabinet >= 0 && rank(place, cabinet) < least) {
                    least = rank(place, cabinet);
                    owner = &place;
                }
            }
            if (owner)
                return owner;
        }
        return group.isOriginal ? own : nullptr;
    }

    // A copy doesn't tell that it was put aside from the place for which it was made. But there a cabinet is
    // missing then.
    void giveBackCopies() {
        struct Gap {
            const Place* place;
            AcGePoint3d middle;
        };
        std::vector<Gap> gaps;
        for (const Place& place : places) {
            std::set<int> there;
            for (const PartGroup& group : drawn) {
                if (group.owner == &place)
                    there.insert(place.cabinetOf(group));
            }
            for (int i = 0; i < std::ssize(place.run->cells); i++) {
                if (isBuilt(place.run->cells[i]) && !there.contains(i))
                    gaps.push_back({&place, place.way * middleOf(place.run->cells[i])});
            }
        }
        for (PartGroup& group : drawn) {
            if (group.owner || group.isBeside() || !group.isMost)
                continue;
            constexpr double kAside = 4000;
            const auto distance = [&](const Gap& gap) { return gap.middle.distanceTo(group.middle()); };
            const auto nearest = std::ranges::min_element(gaps, {}, distance);
            if (nearest != gaps.end() && distance(*nearest) < kAside) {
                group.owner = nearest->place;
                gaps.erase(nearest);
            }
        }
    }

    const Place* ownerBeside(const PartGroup& group) const {
        const auto holds = [&](const Place& place) { return place.isOf(group.run) && place.holds(group); };
        const Place *own = placeOf(group.run), *nearest = first(holds);
        if (nearest && nearest == own)
            return own;
        for (const PartGroup& other : drawn) {
            if (other.run == group.run && !other.isBeside() && other.owner && !other.owner->isOf(group.run) &&
                areAlike(other.way, group.way))
                return other.owner;
        }
        return nearest || !group.isOriginal ? nearest : own;
    }

    std::vector<PartGroup> drawn;
    std::vector<Place> places;
};

// A kitchen that was tilted or scaled doesn't tell where a new one is to stand.
AcGeMatrix3d wayOf(const Place* place) {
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
    if (const Place* drawn = kitchens.placeOf(identityOf(run))) {
        const AcDbObjectIdArray parts = kitchens.partsAt(drawn);
        if (!parts.empty())
            return {withFittings(parts), wayOf(drawn), kitchens.countCopies(identityOf(run))};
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
