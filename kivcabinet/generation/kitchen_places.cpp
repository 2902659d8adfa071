#include "kivcabinet/generation/kitchen_places.h"

#include "kivadd/model/board/board.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivcabinet/generation/corners.h"
#include "kivcabinet/generation/part_origin.h"
#include "platform/geometry/plane_segments.h"

namespace {

bool areAlike(const AcGeMatrix3d& way, const AcGeMatrix3d& other) {
    constexpr double kRounding = 0.1;
    constexpr AcGePoint3d kPoints[] = {{0, 0, 0}, {1000, 0, 0}, {0, 1000, 0}, {0, 0, 1000}};
    return std::ranges::all_of(kPoints, [&](const AcGePoint3d& point) {
        return (way * point).distanceTo(other * point) < kRounding;
    });
}

void addWay(std::vector<AcGeMatrix3d>& ways, const AcGeMatrix3d& way) {
    if (std::ranges::none_of(ways, [&](const AcGeMatrix3d& known) { return areAlike(known, way); }))
        ways.push_back(way);
}

// What was drawn again since is no original any more.
void keepNewestOriginals(std::vector<KitchenPiece>& pieces) {
    for (auto piece = pieces.begin(); piece != pieces.end(); ++piece) {
        const auto isOriginalOfRun = [&](const KitchenPiece& other) {
            return other.isOriginal && other.run == piece->run;
        };
        const auto isFormer = [&](const KitchenPiece& other) {
            return isOriginalOfRun(other) && other.cell == piece->cell && other.hasSomeOf(*piece);
        };
        if (piece->isOriginal && piece->numbers.contains(0) && std::any_of(pieces.begin(), piece, isFormer))
            std::for_each(pieces.begin(), piece, [&](KitchenPiece& other) {
                other.isOriginal = other.isOriginal && !isOriginalOfRun(other);
            });
    }
}

} // namespace

// Copies follow each other in the drawing as their originals do.
std::vector<KitchenPiece> drawnPieces() {
    std::vector<KitchenPiece> pieces;
    int originals = 0, alike = 0; // in the last one
    for (AcDbObjectId id : partsWithOrigin()) {
        const std::optional<PartOrigin> origin = originOf(id);
        if (!origin)
            continue;
        const auto goesOn = [&](const KitchenPiece& last) {
            return !last.isBeside() && last.run == origin->run && last.cell == origin->cell &&
                   *last.numbers.rbegin() < origin->number &&
                   (last.numbers.contains(0) || areAlike(last.way, origin->way));
        };
        if (pieces.empty() || !goesOn(pieces.back())) {
            pieces.push_back({origin->run, origin->cell, origin->way});
            originals = alike = 0;
        }
        KitchenPiece& piece = pieces.back();
        piece.parts.push_back(id);
        piece.numbers.insert(origin->number);
        if (areAlike(piece.way, origin->way))
            piece.middle += (middleOf(id) - piece.middle) / ++alike;
        originals += origin->isOriginal;
        piece.isOriginal = originals * 2 > std::ssize(piece.parts);
    }
    return pieces;
}

bool KitchenPiece::isBeside() const { return cell == PartsOfRun::kNoCell; }

bool KitchenPiece::isCabinet() const {
    const auto isBoard = [](AcDbObjectId part) {
        return AcDbObjectPointer<AcDbEntity>(part)->hasXData("KIV_FURPART");
    };
    const bool isMostOfIt = std::ssize(numbers) * 2 > *numbers.rbegin() + 1; // its floor may have gone
    return !isBeside() && (isMostOfIt || numbers.contains(0)) &&
           (parts.size() > 1 || !isBoard(parts.front()));
}

bool KitchenPiece::hasSomeOf(const KitchenPiece& other) const {
    return std::ranges::any_of(numbers, [&](int number) { return other.numbers.contains(number); });
}

int KitchenPlace::cabinetOf(const KitchenPiece& piece) const {
    constexpr double kInFront = 60; // where closed doors and their handles are
    return piece.isBeside() ? -1 : cabinetAt(*run, back * piece.middle, kInFront);
}

bool KitchenPlace::holdsAsMade(const KitchenPiece& piece) const {
    const int cabinet = cabinetOf(piece);
    if (cabinet < 0 || piece.cell < 0 || piece.cell >= std::ssize(run->cells))
        return false;
    constexpr double kRounding = 1;
    const AcGePoint3d now = placeIn(run->cells[cabinet], back * piece.middle),
                      made = placeIn(run->cells[piece.cell], piece.way.inverse() * piece.middle);
    return std::min(now.distanceTo(made),
                    now.distanceTo({run->cells[cabinet].width - made.x, made.y, made.z})) < kRounding;
}

bool KitchenPlace::holds(const KitchenPiece& piece) const {
    if (!piece.isBeside())
        return cabinetOf(piece) >= 0;
    constexpr double kOnOther = 100; // a worktop that was copied up is a shelf
    const AcGePoint3d there = back * piece.middle, made = piece.way.inverse() * piece.middle;
    if (run->kind != KitchenCabinet::Ground || std::abs(there.z - made.z) >= kOnOther)
        return false;
    std::vector<AcGePoint2d> floor;
    for (const AcGePoint3d& corner : runFootprint(*run))
        floor.push_back(kiv_Point3dTo2d(corner));
    return encloses(segmentsOf(polygonThrough(floor, true)), kiv_Point3dTo2d(there));
}

DrawnKitchens::DrawnKitchens(const KitchenCabinetSet& set) : pieces(drawnPieces()) {
    keepNewestOriginals(pieces);
    const auto findPlaces = [&](bool byOriginals) {
        for (RunPlace place : allRuns(set)) {
            const KitchenCabinet& run = runAt(set, place);
            const Pieces telling = placeOf(run) ? Pieces() : whatTells(run);
            if (!telling.empty() && telling.front()->isOriginal == byOriginals)
                places.emplace_back(run, wayOfMost(run, telling)).hasOriginals = byOriginals;
        }
    };
    findPlaces(true);
    for (const KitchenPiece& piece : pieces) {
        const auto isOfIt = [&](const KitchenPlace& place) { return identityOf(*place.run) == piece.run; };
        if (piece.isBeside() && !piece.isOriginal && first(isOfIt))
            addWay(nextDoor, piece.way);
    }
    findPlaces(false);
    // What isn't drawn yet, or no more, joins what is.
    for (RunPlace place : allRuns(set)) {
        const KitchenCabinet& run = runAt(set, place);
        const KitchenPlace* project = placeOfProject(run.projectName);
        if (!placeOf(run) && (project || std::ranges::count(pieces, identityOf(run), &KitchenPiece::run)))
            places.emplace_back(run, project ? project->way : AcGeMatrix3d());
    }
    for (KitchenPiece& piece : pieces)
        piece.owner = ownerOf(piece);
}

const KitchenPlace* DrawnKitchens::placeOf(const KitchenCabinet& run) const {
    return first([&](const KitchenPlace& place) { return place.run == &run; });
}

const KitchenPlace* DrawnKitchens::placeOfProject(const QString& project) const {
    return first([&](const KitchenPlace& place) { return place.run->projectName == project; });
}

bool DrawnKitchens::isDrawn(const KitchenCabinet& run) const { return !mainPiecesOf(run).empty(); }

AcDbObjectIdArray DrawnKitchens::partsOf(const KitchenCabinet& run) const {
    AcDbObjectIdArray parts;
    for (const KitchenPiece& piece : pieces) {
        if (piece.owner == &run)
            std::ranges::copy(piece.parts, std::back_inserter(parts));
    }
    return parts;
}

DrawnKitchens::Pieces DrawnKitchens::mainPiecesOf(const KitchenCabinet& run) const {
    const QString identity = identityOf(run);
    Pieces found;
    for (const KitchenPiece& piece : pieces) {
        if (piece.run == identity && (piece.isBeside() || piece.isCabinet()))
            found.push_back(&piece);
    }
    return found;
}

// Its originals tell where a run stands. Its copies do when there are none, since many move a row by copying
// and erasing it, but not those in other runs' cabinets or in the kitchen next door, nor a single cabinet.
DrawnKitchens::Pieces DrawnKitchens::whatTells(const KitchenCabinet& run) const {
    Pieces telling = mainPiecesOf(run);
    const bool hasOriginals = std::ranges::any_of(telling, [](auto piece) { return piece->isOriginal; });
    const bool hasOthers = first([&](const KitchenPlace& place) {
        return place.hasOriginals && place.run->projectName == run.projectName;
    });
    const auto isOfOthers = [&](const KitchenPiece& copy) {
        return first([&](const KitchenPlace& place) { return place.hasOriginals && place.holds(copy); }) ||
               (hasOthers && isNextDoor(run, copy));
    };
    std::erase_if(telling, [&](const KitchenPiece* piece) {
        return piece->isOriginal != hasOriginals || Board::isPulledApart(piece->parts.front()) ||
               (!hasOriginals && isOfOthers(*piece));
    });
    const bool isSingle = !hasOriginals && telling.size() == 1 && telling.front()->isCabinet();
    return hasOthers && isSingle ? Pieces() : telling;
}

// That is where its worktop lies, unless this was lifted off and the cabinets stand together elsewhere.
// Without one it is the place of a cabinet that was left where it was designed or with the project's other
// runs, and else of most.
AcGeMatrix3d DrawnKitchens::wayOfMost(const KitchenCabinet& run, const Pieces& telling) const {
    const KitchenPlace* project = placeOfProject(run.projectName);
    const AcGeMatrix3d home = project ? project->way : AcGeMatrix3d();
    const bool hasBeside = std::ranges::any_of(telling, &KitchenPiece::isBeside);
    const double built = double(std::ranges::count_if(run.cells, isBuilt));
    // Only all cabinets together outvote a worktop that lies over none.
    const double lessThanAll = std::max(built, 2.0) - 0.5, moreThanAll = built + 1, undisputed = HUGE_VAL;
    const QString identity = identityOf(run);

    const auto votesFor = [&](const AcGeMatrix3d& way) {
        const KitchenPlace place(run, way);
        std::set<int> cabinets; // that stand there as in a row
        bool hasSome = false, isFilled = false;
        for (const KitchenPiece& piece : pieces) {
            const int at = piece.isCabinet() ? place.cabinetOf(piece) : -1;
            const bool isOwn = piece.run == identity;
            if (at < 0 || (!isOwn && piece.isOriginal))
                continue;
            const bool isAsMade = isOwn && place.holdsAsMade(piece);
            hasSome = true;
            isFilled = isFilled || isAsMade || !isOwn;
            if (isAsMade)
                cabinets.insert(at);
        }
        const auto isThere = [&](const KitchenPiece* piece) { return areAlike(piece->way, way); };
        const auto tells = [&](const KitchenPiece* piece) {
            return piece->isBeside() == hasBeside && isThere(piece);
        };
        const bool isHome = areAlike(way, home),
                   isWhole = double(telling.size()) > built / 2 && std::ranges::all_of(telling, isThere);
        if (std::ranges::any_of(telling, tells) && (hasBeside || isWhole || isHome || areAlike(way, {})))
            return isFilled ? undisputed : hasSome ? moreThanAll : lessThanAll;
        const bool countsOneMore = project || (!telling.front()->isOriginal && !cabinets.empty());
        return double(cabinets.size()) + (isHome && countsOneMore);
    };
    const auto rank = [&](const AcGeMatrix3d& way) {
        const auto distance = [&](const AcGePoint3d& end) { return (way * end).distanceTo(home * end); };
        return std::pair(votesFor(way), -distance(run.outline.front()) - distance(run.outline.back()));
    };
    std::vector<AcGeMatrix3d> ways{home};
    for (const KitchenPiece* piece : telling)
        addWay(ways, piece->way);
    return *std::ranges::max_element(ways, {}, rank);
}

// What stands in a run's cabinets belongs to it, its own run first, unless a kitchen has borrowed it: as a
// copy it goes with the one in which it stands, if that has originals, or more is drawn of it than of its
// own. What stands in none goes with its run when it was put aside or, as a copy, lies as that does.
const KitchenCabinet* DrawnKitchens::ownerOf(const KitchenPiece& piece) const {
    const KitchenPlace* own =
        first([&](const KitchenPlace& place) { return identityOf(*place.run) == piece.run; });
    const auto hasBorrowed = [&](const KitchenPlace& place) {
        return place.holds(piece) &&
               (place.hasOriginals || mainPiecesOf(*place.run).size() > mainPiecesOf(*own->run).size());
    };
    const bool isLent = own && !own->hasOriginals && !piece.isOriginal && first(hasBorrowed);
    if (own && !isLent && own->holds(piece))
        return own->run;
    const auto takes = [&](const KitchenPlace& place) {
        if (!place.holds(piece))
            return false;
        if (!isDrawn(*place.run)) // somebody else's may stand where it was designed
            return own && !piece.isOriginal && own->run->projectName == place.run->projectName;
        return (!piece.isBeside() && !piece.isCabinet()) || lacks(place, piece);
    };
    if (const KitchenPlace* other = first(takes))
        return other->run;
    if (!own)
        return nullptr;
    const auto holdsNextDoor = [&](const KitchenPlace& place) { return isNextDoor(*place.run, piece); };
    const bool goesWithIt = piece.isOriginal ? !first(holdsNextDoor) : areAlike(piece.way, own->way);
    return goesWithIt ? own->run : nullptr;
}

bool DrawnKitchens::lacks(const KitchenPlace& place, const KitchenPiece& piece) const {
    const QString identity = identityOf(*place.run);
    return std::ranges::none_of(pieces, [&](const KitchenPiece& other) {
        return other.run == identity && other.isBeside() == piece.isBeside() && other.hasSomeOf(piece) &&
               place.holds(other) && place.cabinetOf(other) == place.cabinetOf(piece);
    });
}

// A copied worktop shows where a copied kitchen stands.
bool DrawnKitchens::isNextDoor(const KitchenCabinet& run, const KitchenPiece& piece) const {
    return std::ranges::any_of(nextDoor,
                               [&](const AcGeMatrix3d& way) { return KitchenPlace(run, way).holds(piece); });
}
