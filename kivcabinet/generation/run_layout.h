#pragma once

// What a run needs at its corners, below its cells and on top of them, as plain geometry. The cells must have
// been placed.

#include "kivcabinet/model/run_geometry.h"

// Worktop and backsplash stop at tall things: a cabinet that reaches up to the wall cabinets, and a gap that
// is higher than the cabinets beside it, as a fridge needs it. No plinth stands in such a gap.
KIVCABINET_API bool isUnderWorktop(const KitchenCabinet& run, const CabinetCell& cell);
// How high the upper face of a worktop on this cell may lie.
double highestWorktop(const KitchenCabinet& run, const CabinetCell& cell);

// The lower back edge of a board that stands upright, to the right of this line.
using StripLine = WallLine;

// The ground cabinets that stand in front of those which run through a corner.
struct CrossingCabinets {
    double height = 0;
    // Two strips close the angle between the fronts: one goes on from the doors of the crossing cabinets, the
    // other holds it at their side.
    StripLine strip, holder;
};

// The part of a cell's front where a corner leaves doors no room, from one end of the cell.
struct ClosedFront {
    double length = 0; // it may go on in the next cell
    double begin = 0;  // before it, the board that closes the other segment's front is in the way
    std::optional<CrossingCabinets> crossing;
};
struct CellFront {
    ClosedFront left, right;

    bool isOpen() const { return left.length <= 0 && right.length <= 0; }
    // As projects store it: above zero at the left end.
    double shift(double width) const {
        return left.length > 0 ? std::min(left.length, width) : -std::min(right.length, width);
    }
};
KIVCABINET_API std::vector<CellFront> closedFronts(const KitchenCabinet& run); // one for each cell

KIVCABINET_API std::vector<StripLine> kickLines(const GroundKitchenCabinet& run);

// The lower face of a piece of the worktop. Its ends lead from the front edge to the wall, some round
// cabinets.
struct WorktopPiece {
    std::vector<AcGePoint3d> start, end;

    KIVCABINET_API std::vector<AcGePoint3d> outline() const;
    // A mitre may leave nothing of one of the two edges.
    AcGeVector3d along() const {
        return ((end.front() - start.front()) + (end.back() - start.back())).normal();
    }
    bool isRectangle() const;
    double length() const {
        return std::max(start.front().distanceTo(end.front()), start.back().distanceTo(end.back()));
    }
};

struct Worktop {
    std::vector<WorktopPiece> pieces; // a new one at each corner, and where the height changes
    std::vector<StripLine> backsplash;
};
KIVCABINET_API Worktop layOutWorktop(const GroundKitchenCabinet& run);
