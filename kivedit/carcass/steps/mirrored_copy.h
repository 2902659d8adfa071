#pragma once

// Shelves, dividers and doors for the other half of a carcass.

#include "platform/geometry/plane.h"

class Board;
struct BoardFrame;

// In the very middle the mirror image lies in the board itself: nobody would see it, but it would be sawn.
bool isOwnMirrorImage(const BoardFrame& board, const AcGePlane& plane);

// Builds the board's mirror image, unless it is its own, as a new part that has no neighbours yet. The object
// stands for the new part afterwards; its `Update` decides from which corner that is described.
void buildMirroredCopy(Board& board, const AcGePlane& plane);

// For `Update`, and changes the object only: makes the frame of a mirrored board right-handed by starting
// from the other end of its length, so that it keeps its large faces.
void readFromOtherEnd(Board& board);
