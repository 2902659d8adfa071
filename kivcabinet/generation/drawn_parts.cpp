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
    constexpr double kRounding = 0.1;
    return way.origin().distanceTo(other.origin()) < kRounding && distanceBetween(way, other) < kRounding;
}

AcGePoint3d middleOf(const CabinetCell& cabinet) {
    const AcGePoint3d middle = cabinet.widthPoint + (cabinet.depthPoint - cabinet.widthPoint) / 2;
    return {middle.x, middle.y, cabinet.elevation + cabinet.height / 2};
}

constexpr double kOpenDoor = 400; // so far in front of a cabinet its handle may be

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
    bool isOriginal = false;      // at least most of it
    bool isMost = false;          // of what was made: an opened door doesn't tell where its cabinet stands
    const Place* place = nullptr; // to which it belongs
    int cabinet = -1;             // there

    bool isBeside() const { return cell == PartsOfRun::kNoCell; }
    AcGePoint3d middle() const { return AcGePoint3d() + middles / double(parts.size()); }
    bool isLike(const PartGroup& other) const {
        return run == other.run && cell == other.cell && hasSome(other.numbers);
    }
    bool hasSome(const std::set<int>& some) const {
        return std::ranges::any_of(numbers, [&](int number) { return some.contains(number); });
    }
};
using PartGroups = std::vector<PartGroup*>;

std::vector<PartGroup> groupsInDrawing() {
    std::vector<PartGroup> groups;
    std::map<std::pair<QString, int>, int> made;
    for (AcDbObjectId id : partsWithOrigin()) {
        const std::optional<PartOrigin> origin = originOf(id);
        if (!origin)
            continue;
        const auto isOfIt = [&](const PartGroup& group) {
            return group.cell == origin->cell && group.run == origin->run && areAlike(group.way, origin->way);
        };
        auto group = std::find_if(groups.rbegin(), groups.rend(), isOfIt); // mostly the last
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
    // Of a group that isn't there, from the cabinet or, for -1, from those beside which it belongs.
    double distanceTo(int cabinet, const PartGroup& group) const {
        if (cabinet < 0)
            return distanceBetween(way, group.way);
        const CabinetCell& cell = run->cells[cabinet];
        return isBuilt(cell) ? (way * middleOf(cell)).distanceTo(group.middle()) : HUGE_VAL;
    }
    bool isInLine(int cabinet, const PartGroup& group) const {
        if (cabinet < 0)
            return false;
        const CabinetCell& cell = run->cells[cabinet];
        const AcGePoint3d middle = placeIn(cell, back * group.middle());
        constexpr double kAside = 4000; // farther away it was copied by itself
        return std::abs(middle.x) < kAside && middle.y > -kOpenDoor && middle.y < cell.depth &&
               middle.z > 0 && middle.z < cell.height;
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
            findWhereItStands(group);
        for (PartGroup& group : drawn) {
            if (group.isBeside())
                group.place = placeBeside(group);
        }
        takeBackWhatWasPutAside();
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
            if (group.place == place)
                std::ranges::copy(group.parts, std::back_inserter(parts));
        }
        return parts;
    }
    int countCopies(const QString& run) const {
        std::set<const Place*> copies;
        for (const PartGroup& group : drawn) {
            if (group.place && group.place->isCopy && group.place->isOf(run))
                copies.insert(group.place);
        }
        return int(copies.size());
    }

private:
    const Place* first(auto fits) const {
        const auto found = std::ranges::find_if(places, fits);
        return found == places.end() ? nullptr : &*found;
    }

    // The originals tell where the run stands. Where only copies are left, it is the nearest to its design.
    void findPlaces(const KitchenCabinet& run) {
        PartGroups groups, originals;
        for (PartGroup& group : drawn) {
            if (group.run == identityOf(run) && group.isMost)
                groups.push_back(&group);
        }
        if (groups.empty())
            return;
        std::ranges::copy_if(groups, std::back_inserter(originals), &PartGroup::isOriginal);
        const size_t own = places.size();
        places.emplace_back(run, wayOfMost(run, originals.empty() ? groups : originals), groups);
        findCopies(run, groups);
        if (originals.empty()) {
            const auto distance = [](const Place& place) { return distanceBetween(place.way, {}); };
            std::swap(places[own],
                      *std::min_element(places.begin() + own, places.end(),
                                        [&](auto& a, auto& b) { return distance(a) < distance(b); }));
        }
        for (size_t i = own + 1; i < places.size(); i++)
            places[i].isCopy = true;
    }

    // Cabinets may have been moved aside, but most of them and what lies beside them tell where the run
    // stands. Where nothing does, one that is left in its place or stands with its project's other runs does.
    AcGeMatrix3d wayOfMost(const KitchenCabinet& run, const PartGroups& groups) const {
        const bool hasBeside = std::ranges::any_of(groups, &PartGroup::isBeside);
        const auto rank = [&](const AcGeMatrix3d& way) {
            const Place place(run, way, groups);
            const auto isOther = [&](const Place& other) {
                return !other.isCopy && other.run->projectName == run.projectName && areAlike(other.way, way);
            };
            double alike = 0, there = 0;
            for (const PartGroup* group : groups) {
                there += place.holds(*group);
                alike += place.holds(*group) && areAlike(group->way, way);
            }
            const bool isInPlace = !hasBeside && alike > 0 && (areAlike(way, {}) || first(isOther));
            return std::tuple(place.share() + isInPlace, alike / std::max(there, 1.0),
                              -distanceBetween(way, {}));
        };
        std::vector<AcGeMatrix3d> ways(1); // where it was designed
        std::ranges::transform(groups, std::back_inserter(ways), &PartGroup::way);
        return *std::ranges::max_element(ways, {}, rank);
    }

    // Some cabinets that were copied by themselves are no kitchen, and what is missing elsewhere was moved.
    void findCopies(const KitchenCabinet& run, const PartGroups& groups) {
        const size_t own = places.size() - 1, built = std::ranges::count_if(run.cells, isBuilt);
        PartGroups others = groups;
        const auto takeOut = [&](const Place& place) {
            std::erase_if(others, [&](const PartGroup* group) { return place.holds(*group); });
        };
        const auto isKitchen = [&](const PartGroup* group) {
            PartGroups alike;
            std::ranges::copy_if(others, std::back_inserter(alike),
                                 [&](const PartGroup* other) { return areAlike(other->way, group->way); });
            const auto isMissing = [&](const Place& place) {
                return place.cabinets.size() < built &&
                       std::ranges::none_of(groups, [&](const PartGroup* other) {
                           return other->isLike(*group) && place.holds(*other);
                       });
            };
            return (std::ranges::any_of(alike, &PartGroup::isBeside) || alike.size() * 2 > built) &&
                   std::none_of(places.begin() + own, places.end(), isMissing);
        };
        takeOut(places.back());
        std::vector<std::pair<double, PartGroup*>> copies;
        for (PartGroup* group : others) {
            if (isKitchen(group))
                copies.emplace_back(-Place(run, group->way, others).share(), group);
        }
        std::ranges::stable_sort(copies, {}, &std::pair<double, PartGroup*>::first);
        for (const auto& [share, group] : copies) {
            if (std::ranges::count(others, group) && isKitchen(group))
                takeOut(places.emplace_back(run, group->way, others));
        }
    }

    // Who fits a kitchen fits one cabinet and copies it to the places of its like, also in other rows and
    // kitchens. So a group belongs where it stands.
    void findWhereItStands(PartGroup& group) const {
        const Place* own = placeOf(group.run);
        const auto rank = [&](const Place& place, int cabinet) {
            if (place.isOf(group.run))
                return place.isCopy ? 2 : 0;
            if (!place.cabinets.contains(cabinet))
                return 1;
            const bool isNeighbour = own && own->run->projectName == place.run->projectName;
            return isNeighbour && !group.isOriginal ? 3 : 4;
        };
        for (const double inFront : {0.0, kOpenDoor}) {
            int least = 4;
            for (const Place& place : places) {
                const int cabinet = group.place && inFront > 0 ? -1 : place.cabinetOf(group, inFront);
                if (cabinet >= 0 && rank(place, cabinet) < least) {
                    least = rank(place, cabinet);
                    group.place = &place;
                    group.cabinet = cabinet;
                }
            }
        }
    }

    // Worktops go with the cabinets that were moved alike.
    const Place* placeBeside(const PartGroup& group) const {
        const auto holds = [&](const Place& place) { return place.isOf(group.run) && place.holds(group); };
        const Place* nearest = first(holds);
        if (nearest && !nearest->isCopy)
            return nearest;
        for (const PartGroup& other : drawn) {
            if (other.run == group.run && other.place && !other.place->isOf(group.run) &&
                areAlike(other.way, group.way))
                return other.place;
        }
        return nearest;
    }

    // What stands nowhere was put aside, or copied by itself. Originals were put aside, unless the run has
    // been drawn anew since. Copies were when something is missing that they are, or beside which they stand.
    void takeBackWhatWasPutAside() {
        PartGroups loose;
        for (PartGroup& group : drawn) {
            const Place* own = placeOf(group.run);
            if (group.place || !own)
                continue;
            group.isOriginal = group.isOriginal && (areAlike(group.way, own->way) || !isReplaced(group));
            loose.push_back(&group);
        }
        std::ranges::stable_partition(loose, &PartGroup::isOriginal);
        for (PartGroup* group : loose) {
            const Place* own = placeOf(group->run);
            double nearest = HUGE_VAL;
            if (group->isOriginal)
                group->place = own;
            for (const Place& place : places) {
                if (group->isOriginal ? &place != own : place.run->projectName != own->run->projectName)
                    continue;
                const bool isIts = group->isOriginal || (place.isOf(group->run) && !hasLike(place, *group));
                for (int i = 0; i < (group->isBeside() ? 1 : std::ssize(place.run->cells)); i++) {
                    const int cabinet = group->isBeside() ? -1 : i;
                    const double distance = place.distanceTo(cabinet, *group);
                    if (distance < nearest && (isIts || place.isInLine(cabinet, *group)) &&
                        !isFilled(place, cabinet, *group)) {
                        nearest = distance;
                        group->place = &place;
                        group->cabinet = cabinet;
                    }
                }
            }
        }
    }
    bool isReplaced(const PartGroup& group) const {
        return std::ranges::any_of(drawn, [&](const PartGroup& newer) {
            return newer.run == group.run && newer.place && newer.isOriginal &&
                   std::ranges::any_of(drawn, [&](const PartGroup& other) {
                       return other.isLike(newer) && !other.place && areAlike(other.way, group.way);
                   });
        });
    }
    bool hasLike(const Place& place, const PartGroup& group) const {
        return std::ranges::any_of(
            drawn, [&](const PartGroup& other) { return other.place == &place && other.isLike(group); });
    }
    bool isFilled(const Place& place, int cabinet, const PartGroup& group) const {
        return std::ranges::any_of(drawn, [&](const PartGroup& other) {
            return other.place == &place && &other != &group && other.cabinet == cabinet &&
                   other.isBeside() == group.isBeside() && other.hasSome(group.numbers);
        });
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
