#pragma once

#include "kivcabinet/model/project_runs.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/matrix.h"

#include <set>

// What was drawn or copied together: a cabinet with its doors, or single parts of one. Each plinth board,
// worktop and backsplash is a piece of its own.
struct KitchenPiece {
    QString run; // for which it was made
    int cell;
    AcGeMatrix3d way;        // from where its first part was made to where that is now
    AcGePoint3d middle{};    // of the parts that were moved like the first: a door may stand open
    bool isOriginal = false; // most of it
    AcDbObjectIdArray parts{};
    std::set<int> numbers{};               // of the parts
    const KitchenCabinet* owner = nullptr; // the run to which it belongs now

    bool isBeside() const;  // the cabinets
    bool isCabinet() const; // else a shelf or door that was copied by itself
    bool hasSomeOf(const KitchenPiece& other) const;
};

std::vector<KitchenPiece> drawnPieces();

// Where a run stands, or would.
struct KitchenPlace {
    const KitchenCabinet* run;
    AcGeMatrix3d way, back; // from where the run was designed, and to there
    bool hasOriginals = false;

    KitchenPlace(const KitchenCabinet& run, const AcGeMatrix3d& way)
        : run(&run), way(way), back(way.inverse()) {}
    int cabinetOf(const KitchenPiece& piece) const;
    bool holds(const KitchenPiece& piece) const;
    bool holdsAsMade(const KitchenPiece& piece) const; // one of the run, as it stood in its own cabinet
};

// All that is drawn of the kitchens.
//
// Who fits a kitchen fits one cabinet and copies it to the places of its like, also in other rows and
// kitchens, moves cabinets aside, and copies the whole. So the originals tell where a run stands, and what
// stands in its cabinets belongs to it, whatever that was made for.
class DrawnKitchens {
public:
    explicit DrawnKitchens(const KitchenCabinetSet& set); // which has to live as long

    const KitchenPlace* placeOf(const KitchenCabinet& run) const;
    const KitchenPlace* placeOfProject(const QString& project) const;
    bool isDrawn(const KitchenCabinet& run) const; // more of it than a single shelf or door
    AcDbObjectIdArray partsOf(const KitchenCabinet& run) const;

private:
    using Pieces = std::vector<const KitchenPiece*>;

    Pieces mainPiecesOf(const KitchenCabinet& run) const; // no single shelf or door
    Pieces whatTells(const KitchenCabinet& run) const;
    AcGeMatrix3d wayOfMost(const KitchenCabinet& run, const Pieces& telling) const;
    const KitchenCabinet* ownerOf(const KitchenPiece& piece) const;
    bool lacks(const KitchenPlace& place, const KitchenPiece& piece) const;
    bool isNextDoor(const KitchenCabinet& run, const KitchenPiece& piece) const;
    const KitchenPlace* first(auto fits) const {
        const auto found = std::ranges::find_if(places, fits);
        return found == places.end() ? nullptr : &*found;
    }

    std::vector<KitchenPiece> pieces;
    std::vector<KitchenPlace> places;
    std::vector<AcGeMatrix3d> nextDoor; // to where whole kitchens were copied
};
