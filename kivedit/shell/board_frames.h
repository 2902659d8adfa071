#pragma once

#include "kivedit/export.h"
#include "platform/geometry/plane.h"

class Board;
class FurnitureBoard;

// The box of a board, seen from one of its corners: the origin, a point along the length, the width and the
// thickness, and the sizes in these directions. It says nothing of how the board itself was drawn.
struct KIVEDIT_API BoardFrame {
    AcGePoint3d p0, p1, p2, p3;
    double L = 0, W = 0, H = 0;

    static BoardFrame of(const FurnitureBoard& board);
    static BoardFrame at(const AcGePoint3d& origin, const AcGeVector3d& length, const AcGeVector3d& width,
                         const AcGeVector3d& thickness, double L, double W, double H);
    void applyTo(FurnitureBoard& board) const; // its four points and its sizes; the object only

    // Unit vectors
    AcGeVector3d length() const { return (p1 - p0).normal(); }
    AcGeVector3d width() const { return (p2 - p0).normal(); }
    AcGeVector3d thickness() const { return (p3 - p0).normal(); }

    // The large faces: through the origin, and one thickness further. Both look along the thickness.
    AcGePlane nearFace() const { return {p0, thickness()}; }
    AcGePlane farFace() const { return {p0 + thickness() * H, thickness()}; }
    AcGePoint3d farCorner() const { return p0 + length() * L + width() * W + thickness() * H; }

    BoardFrame movedBy(const AcGeVector3d& way) const {
        return {p0 + way, p1 + way, p2 + way, p3 + way, L, W, H};
    }
};

// Between two parallel frames whose thickness points from the first to the second.
double clearDistance(const BoardFrame& first, const BoardFrame& second);

// The same box with its width, or its length, taken as its thickness.
BoardFrame GetBoardFrameTurnedLHW(const BoardFrame& frame);
BoardFrame GetBoardFrameTurnedHLW(const BoardFrame& frame);

// The same box, right-handed, with the same direction of the width and its thickness on the side given.
KIVEDIT_API BoardFrame withThicknessAlong(const AcGeVector3d& direction, const BoardFrame& frame);

// Right-handed frames of two parallel boards, both with the thickness from the first towards the second.
// False when they aren't parallel.
bool AlignFacingBoardFrames(const Board& a, const Board& b, BoardFrame& ofA, BoardFrame& ofB);
