#pragma once

// What a run needs at its corners, below its cells and on top of them, as plain geometry. The cells must have
// been laid out. Where cabinets go round an outside corner none covers another, so whatever its kind it is
// finished like an empty one.

#include "kivcabinet/model/run_geometry.h"

// Tells each cell how much of its front a corner takes.
KIVCABINET_API void setCornerShifts(KitchenCabinet& run);

// The lower back edge of a board that stands upright, to the right of this line.
using StripLine = WallLine;

KIVCABINET_API std::vector<StripLine> kickLines(const GroundKitchenCabinet& run);

// The lower face of a piece of the worktop.
struct WorktopPiece {
    AcGePoint3d frontStart, frontEnd, backEnd, backStart;

    double length() const { return std::max(frontStart.distanceTo(frontEnd), backStart.distanceTo(backEnd)); }
};

struct Worktop {
    std::vector<WorktopPiece> pieces; // a new one at each corner, and where the height changes
    std::vector<StripLine> backsplash;
};
KIVCABINET_API Worktop layOutWorktop(const GroundKitchenCabinet& run);
