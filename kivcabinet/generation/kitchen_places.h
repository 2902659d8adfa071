#pragma once

#include "kivcabinet/model/project_runs.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/matrix.h"

#include <map>
#include <set>

struct KitchenPlace;

// What was made for one cabinet of a run, or beside them all, and has been moved alike since.
struct KitchenPiece {
    const KitchenCabinet* run;
    int cell;
    AcGeMatrix3d way;
    AcDbObjectIdArray parts{};
    std::set<int> numbers{};        // of the parts
    AcGePoint3d middle{}, madeAt{}; // in the drawing, and where that was in its cabinet
    int originals = 0;              // among the parts
    bool isOriginal = false;        // most of it
    bool hasMost = false;           // of what was made: an opened door doesn't tell where its cabinet stands
    const KitchenPlace* place = nullptr; // to which it belongs
    int cabinet = -1;                    // there

    bool isBeside() const; // plinth, worktop and backsplash
    bool hasSomeOf(const KitchenPiece& other) const;
    bool isLike(const KitchenPiece& other) const {
        return run == other.run && cell == other.cell && hasSomeOf(other);
    }
};
using KitchenPieces = std::vector<KitchenPiece*>;

// Where a run stands, or a copy of it.
struct KitchenPlace {
    const KitchenCabinet* run;
    AcGeMatrix3d way, back; // from where the run was designed, and to there
    bool isCopy = false;
    std::set<int> cabinets{}; // in which something of the run stands
    bool hasBeside = false;

    KitchenPlace(const KitchenCabinet& run, const AcGeMatrix3d& way, const KitchenPieces& pieces = {});
    int cabinetOf(const KitchenPiece& piece, double inFront = 0) const;
    bool holds(const KitchenPiece& piece) const;       // one of the run
    bool holdsAsMade(const KitchenPiece& piece) const; // as it stood in its own cabinet
};

// All that is drawn of the kitchens. Each piece belongs to one place, or to none.
//
// Who fits a kitchen fits one cabinet and copies it to the places of its like, also in other rows and
// kitchens, moves cabinets aside, and copies the whole. So the originals tell where a run stands, and what
// stands in its cabinets belongs to it, whatever that was made for.
class DrawnKitchens {
public:
    explicit DrawnKitchens(const KitchenCabinetSet& set); // which has to live as long
    DrawnKitchens(const DrawnKitchens&) = delete;

    const KitchenPlace* placeOf(const KitchenCabinet& run) const;
    const KitchenPlace* placeOfProject(const QString& project) const;
    AcDbObjectIdArray partsAt(const KitchenPlace& place) const;
    int countCopies(const KitchenCabinet& run) const;

private:
    // A cabinet that lacks a piece, and how far that is from there.
    struct Gap {
        int cabinet = -1;
        double distance = HUGE_VAL;
    };

    void findPlaces(const KitchenCabinet& run);
    AcGeMatrix3d wayOfMost(const KitchenCabinet& run, bool hasOriginals) const;
    void findCopies(const KitchenCabinet& run, const KitchenPieces& pieces);
    void findWhereItStands(KitchenPiece& piece) const;
    bool wasPutAside(const KitchenPiece& piece) const;
    bool hasLike(const KitchenPlace& place, const KitchenPiece& piece) const;
    void takeBackCabinets();
    Gap nearestGap(const KitchenPlace& place, const KitchenPiece& piece, bool onlyInLine) const;
    const KitchenPlace* placeBeside(const KitchenPiece& piece) const;
    const KitchenPlace* first(auto fits) const {
        const auto found = std::ranges::find_if(places, fits);
        return found == places.end() ? nullptr : &*found;
    }

    std::map<QString, KitchenCabinet> strangers; // runs that are in no project any more
    std::vector<KitchenPiece> pieces;
    std::vector<KitchenPlace> places;
};
