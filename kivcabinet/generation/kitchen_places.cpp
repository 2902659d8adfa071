#include "kivcabinet/generation/kitchen_places.h"

#include "kivcabinet/generation/part_origin.h"
#include "kivcabinet/model/run_geometry.h"

#include <ranges>

namespace {

constexpr double kOpenDoor = 400; // so far in front of a cabinet its handle may be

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

// What was drawn again since is no original any more. Runs are drawn one after the other.
void keepNewestOriginals(std::vector<KitchenPiece>& pieces) {
    std::map<const KitchenCabinet*, KitchenPieces> newer;
    std::set<const KitchenCabinet*> drawnAgain;
    for (KitchenPiece& piece : pieces | std::views::reverse) {
        if (!piece.isOriginal)
            continue;
        KitchenPieces& others = newer[piece.run];
        if (std::ranges::any_of(others, [&](const KitchenPiece* other) { return other->isLike(piece); }))
            drawnAgain.insert(piece.run);
        piece.isOriginal = !drawnAgain.contains(piece.run);
        others.push_back(&piece);
    }
}

std::vector<KitchenPiece> piecesOf(const KitchenCabinetSet& set,
                                   std::map<QString, KitchenCabinet>& strangers) {
    std::map<QString, const KitchenCabinet*> runs;
    for (RunPlace place : allRuns(set))
        runs[identityOf(runAt(set, place))] = &runAt(set, place);
    std::vector<KitchenPiece> pieces;
    std::map<std::pair<const KitchenCabinet*, int>, int> lastNumber;
    for (AcDbObjectId id : partsWithOrigin()) {
        const std::optional<PartOrigin> origin = originOf(id);
        if (!origin)
            continue;
        auto run = runs.find(origin->run);
        if (run == runs.end())
            run = runs.emplace(origin->run, &strangers[origin->run]).first;
        const auto isOfIt = [&](const KitchenPiece& piece) {
            return piece.run == run->second && piece.cell == origin->cell && areAlike(piece.way, origin->way);
        };
        auto piece = std::find_if(pieces.rbegin(), pieces.rend(), isOfIt); // mostly the last
        if (piece == pieces.rend()) {
            pieces.push_back({run->second, origin->cell, origin->way});
            piece = pieces.rbegin();
        }
        piece->parts.push_back(id);
        piece->numbers.insert(origin->number);
        piece->originals += origin->isOriginal;
        piece->middle += (middleOf(id) - piece->middle) / double(piece->parts.size());
        int& last = lastNumber[{piece->run, piece->cell}];
        last = std::max(last, origin->number);
    }
    for (KitchenPiece& piece : pieces) {
        piece.isOriginal = piece.originals * 2 > std::ssize(piece.parts);
        piece.hasMost = std::ssize(piece.numbers) * 2 - 1 > lastNumber[{piece.run, piece.cell}];
        if (piece.cell >= 0 && piece.cell < std::ssize(piece.run->cells))
            piece.madeAt = placeIn(piece.run->cells[piece.cell], piece.way.inverse() * piece.middle);
    }
    keepNewestOriginals(pieces);
    return pieces;
}

} // namespace

bool KitchenPiece::isBeside() const { return cell == PartsOfRun::kNoCell; }

bool KitchenPiece::hasSomeOf(const KitchenPiece& other) const {
    return std::ranges::any_of(numbers, [&](int number) { return other.numbers.contains(number); });
}

KitchenPlace::KitchenPlace(const KitchenCabinet& run, const AcGeMatrix3d& way, const KitchenPieces& pieces)
    : run(&run), way(way), back(way.inverse()) {
    for (const KitchenPiece* piece : pieces) {
        if (piece->isBeside())
            hasBeside = hasBeside || areAlike(piece->way, way);
        else if (const int cabinet = cabinetOf(*piece); cabinet >= 0)
            cabinets.insert(cabinet);
    }
}

int KitchenPlace::cabinetOf(const KitchenPiece& piece, double inFront) const {
    return piece.isBeside() ? -1 : cabinetAt(*run, back * piece.middle, inFront);
}

bool KitchenPlace::holds(const KitchenPiece& piece) const {
    constexpr double kOnOriginal = 100; // as a second worktop
    return piece.isBeside() ? distanceBetween(way, piece.way) < kOnOriginal : cabinetOf(piece) >= 0;
}

bool KitchenPlace::holdsAsMade(const KitchenPiece& piece) const {
    const int cabinet = cabinetOf(piece);
    if (cabinet < 0)
        return false;
    constexpr double kRounding = 1;
    const AcGePoint3d now = placeIn(run->cells[cabinet], back * piece.middle);
    const AcGePoint3d mirrored{run->cells[cabinet].width - now.x, now.y, now.z};
    return std::min(now.distanceTo(piece.madeAt), mirrored.distanceTo(piece.madeAt)) < kRounding;
}

DrawnKitchens::DrawnKitchens(const KitchenCabinetSet& set) : pieces(piecesOf(set, strangers)) {
    for (RunPlace place : allRuns(set))
        findPlaces(runAt(set, place));
    // What isn't drawn yet, or no more, joins what is.
    for (RunPlace place : allRuns(set)) {
        const KitchenCabinet& run = runAt(set, place);
        const KitchenPlace* project = placeOfProject(run.projectName);
        if (!placeOf(run) && (project || std::ranges::count(pieces, &run, &KitchenPiece::run)))
            places.emplace_back(run, project ? project->way : AcGeMatrix3d());
    }
    for (KitchenPiece& piece : pieces)
        findWhereItStands(piece);
    takeBackCabinets();
    for (KitchenPiece& piece : pieces) {
        if (piece.isBeside())
            piece.place = placeBeside(piece);
    }
}

const KitchenPlace* DrawnKitchens::placeOf(const KitchenCabinet& run) const {
    return first([&](const KitchenPlace& place) { return place.run == &run; });
}

const KitchenPlace* DrawnKitchens::placeOfProject(const QString& project) const {
    return first([&](const KitchenPlace& place) { return place.run->projectName == project; });
}

AcDbObjectIdArray DrawnKitchens::partsAt(const KitchenPlace& place) const {
    AcDbObjectIdArray parts;
    for (const KitchenPiece& piece : pieces) {
        if (piece.place == &place)
            std::ranges::copy(piece.parts, std::back_inserter(parts));
    }
    return parts;
}

int DrawnKitchens::countCopies(const KitchenCabinet& run) const {
    return int(std::ranges::count_if(places, [&](const KitchenPlace& place) {
        return place.run == &run && place.isCopy && std::ranges::count(pieces, &place, &KitchenPiece::place);
    }));
}

// Where only copies are left, the run is the one that is nearest to its design. Its originals are those that
// stand there as they were made, and else the first ones.
void DrawnKitchens::findPlaces(const KitchenCabinet& run) {
    KitchenPieces all;
    for (KitchenPiece& piece : pieces) {
        if (piece.run == &run && piece.hasMost)
            all.push_back(&piece);
    }
    if (all.empty())
        return;
    const bool hasOriginals = std::ranges::any_of(all, &KitchenPiece::isOriginal);
    const size_t own = places.size();
    places.emplace_back(run, wayOfMost(run, hasOriginals), all);
    findCopies(run, all);
    if (!hasOriginals) {
        const auto distance = [](const KitchenPlace& place) { return distanceBetween(place.way, {}); };
        std::swap(places[own], *std::ranges::min_element(places.begin() + own, places.end(), {}, distance));
        const AcGeMatrix3d& way = places[own].way;
        for (KitchenPiece& piece : pieces) {
            const auto isBefore = [&](const KitchenPiece& other) {
                return other.isLike(piece) && (&other < &piece || areAlike(other.way, way));
            };
            if (piece.run == &run)
                piece.isOriginal = areAlike(piece.way, way) || std::ranges::none_of(pieces, isBefore);
        }
    }
    for (size_t i = own + 1; i < places.size(); i++)
        places[i].isCopy = true;
}

// Cabinets may have been moved aside, but most of them and what lies beside them tell where the run stands.
// Where nothing does, one that is left in its place or stands with its project's other runs does.
AcGeMatrix3d DrawnKitchens::wayOfMost(const KitchenCabinet& run, bool hasOriginals) const {
    const auto tells = [&](const KitchenPiece& piece) { return piece.isOriginal || !hasOriginals; };
    const double built = std::max<double>(std::ranges::count_if(run.cells, isBuilt), 1);
    std::vector<AcGeMatrix3d> ways(1); // where it was designed
    double beside = 0;
    for (const KitchenPiece& piece : pieces) {
        if (piece.run != &run || !tells(piece))
            continue;
        if (piece.isBeside())
            beside += double(piece.parts.size());
        if (piece.hasMost)
            ways.push_back(piece.way);
    }
    const auto rank = [&](const AcGeMatrix3d& way) {
        const KitchenPlace place(run, way);
        std::set<int> cabinets;
        double besideThere = 0;
        bool hasSome = false;
        for (const KitchenPiece& piece : pieces) {
            if (piece.run != &run)
                continue;
            const bool isAlike = areAlike(piece.way, way);
            // Copies that were moved alike are another kitchen.
            if (piece.hasMost && (tells(piece) || !isAlike) && place.holdsAsMade(piece))
                cabinets.insert(place.cabinetOf(piece));
            if (!tells(piece) || !isAlike)
                continue;
            if (piece.isBeside())
                besideThere += double(piece.parts.size());
            hasSome = hasSome || piece.hasMost;
        }
        const auto isOther = [&](const KitchenPlace& other) {
            return !other.isCopy && other.run->projectName == run.projectName && areAlike(other.way, way);
        };
        double share = besideThere / std::max(beside, 1.0);
        if ((beside == 0 || !hasOriginals) && hasSome && (areAlike(way, {}) || first(isOther)))
            share += 1;
        return std::tuple(double(cabinets.size()) / built + share, cabinets.size(),
                          -distanceBetween(way, {}));
    };
    return *std::ranges::max_element(ways, {}, rank);
}

// Some cabinets that were copied by themselves are no kitchen, and what is missing elsewhere was moved.
void DrawnKitchens::findCopies(const KitchenCabinet& run, const KitchenPieces& all) {
    const AcGeMatrix3d own = places.back().way;
    const std::ptrdiff_t built = std::ranges::count_if(run.cells, isBuilt);
    KitchenPieces others = all;
    const auto takeOut = [&](const KitchenPlace& place) {
        std::erase_if(others, [&](const KitchenPiece* piece) { return place.holds(*piece); });
    };
    const auto isOfKitchen = [&](const KitchenPiece& piece) {
        const auto isAlike = [&](const KitchenPiece* other) { return areAlike(other->way, piece.way); };
        return !piece.isOriginal && !areAlike(piece.way, own) &&
               (piece.isBeside() || std::ranges::count_if(others, isAlike) * 2 > built);
    };
    const auto isMissing = [&](const KitchenPiece& piece) {
        return std::ranges::any_of(places, [&](const KitchenPlace& place) {
            const auto isThere = [&](const KitchenPiece* other) {
                return other->isLike(piece) && place.holds(*other);
            };
            const bool isWhole = piece.isBeside() ? place.hasBeside : std::ssize(place.cabinets) == built;
            return place.run == &run && !isWhole && std::ranges::none_of(all, isThere);
        });
    };
    takeOut(places.back());
    std::ranges::stable_partition(others, &KitchenPiece::isBeside); // which tell the place best
    for (const KitchenPiece* piece : KitchenPieces(others)) {
        if (std::ranges::count(others, piece) && isOfKitchen(*piece) && !isMissing(*piece))
            takeOut(places.emplace_back(run, piece->way, others));
    }
}

// It belongs to the cabinet in which it stands or, as an open door, before which. Where places share the
// room, its own run comes first, and then one that has lost its cabinet there.
void DrawnKitchens::findWhereItStands(KitchenPiece& piece) const {
    const auto rank = [&](const KitchenPlace& place, int cabinet) {
        if (place.run == piece.run)
            return place.isCopy ? 2 : 0;
        if (!place.cabinets.contains(cabinet))
            return 1;
        return piece.isOriginal ? 4 : 3;
    };
    for (const double inFront : {0.0, kOpenDoor}) {
        int least = 4;
        for (const KitchenPlace& place : places) {
            const int cabinet = place.cabinetOf(piece, inFront);
            if (cabinet >= 0 && rank(place, cabinet) < least) {
                least = rank(place, cabinet);
                piece.place = &place;
                piece.cabinet = cabinet;
            }
        }
        if (piece.place)
            return;
    }
}

// What stands nowhere was put aside, or copied by itself.
bool DrawnKitchens::wasPutAside(const KitchenPiece& piece) const {
    return piece.isOriginal || areAlike(piece.way, placeOf(*piece.run)->way);
}

bool DrawnKitchens::hasLike(const KitchenPlace& place, const KitchenPiece& piece) const {
    return std::ranges::any_of(
        pieces, [&](const KitchenPiece& other) { return other.place == &place && other.isLike(piece); });
}

// An original was put aside from its run, or from the first copy of that in which it is missing. A copy was
// put aside when it is missing in a cabinet: in that for which it was made, or in line with which it stands.
void DrawnKitchens::takeBackCabinets() {
    KitchenPieces originals, copies;
    for (KitchenPiece& piece : pieces) {
        if (!piece.place && !piece.isBeside() && placeOf(*piece.run))
            (wasPutAside(piece) ? originals : copies).push_back(&piece);
    }
    for (KitchenPiece* piece : originals) {
        piece->place = placeOf(*piece->run);
        for (const KitchenPlace& place : places) {
            if (place.run != piece->run)
                continue;
            if (const Gap gap = nearestGap(place, *piece, false); gap.cabinet >= 0) {
                piece->place = &place;
                piece->cabinet = gap.cabinet;
                break;
            }
        }
    }
    for (KitchenPiece* piece : copies) {
        double nearest = HUGE_VAL;
        for (const KitchenPlace& place : places) {
            if (place.run->projectName != piece->run->projectName)
                continue;
            const bool isMissing = place.run == piece->run && !hasLike(place, *piece);
            const Gap gap = nearestGap(place, *piece, !isMissing);
            if (gap.distance < nearest) {
                nearest = gap.distance;
                piece->place = &place;
                piece->cabinet = gap.cabinet;
            }
        }
    }
}

DrawnKitchens::Gap DrawnKitchens::nearestGap(const KitchenPlace& place, const KitchenPiece& piece,
                                             bool onlyInLine) const {
    // What was copied with the whole row stands farther away.
    const double length = place.run->outline.front().distanceTo(place.run->outline.back());
    Gap nearest;
    for (int i = 0; i < std::ssize(place.run->cells); i++) {
        const CabinetCell& cell = place.run->cells[i];
        const auto [x, y, z] = placeIn(cell, place.back * piece.middle);
        const double distance =
            AcGePoint3d{x, y, z}.distanceTo({cell.width / 2, cell.depth / 2, cell.height / 2});
        const bool isInLine =
            std::abs(x) < length && y > -kOpenDoor && y < cell.depth && z > 0 && z < cell.height;
        const auto isThere = [&](const KitchenPiece& other) {
            return other.place == &place && other.cabinet == i && other.hasSomeOf(piece);
        };
        if (isBuilt(cell) && distance < nearest.distance && (isInLine || !onlyInLine) &&
            std::ranges::none_of(pieces, isThere))
            nearest = {i, distance};
    }
    return nearest;
}

// It goes with the cabinets that were moved alike.
const KitchenPlace* DrawnKitchens::placeBeside(const KitchenPiece& piece) const {
    const KitchenPlace *own = placeOf(*piece.run), *nearest = nullptr;
    if (own && own->holds(piece))
        return own;
    for (const KitchenPiece& other : pieces) {
        if (other.run == piece.run && other.place && other.place->run != piece.run &&
            areAlike(other.way, piece.way))
            return other.place;
    }
    for (const KitchenPlace& place : places) {
        if (place.run == piece.run && (place.holds(piece) || !hasLike(place, piece)) &&
            (!nearest || distanceBetween(place.way, piece.way) < distanceBetween(nearest->way, piece.way)))
            nearest = &place;
    }
    return nearest || !own || !wasPutAside(piece) ? nearest : own;
}
