#pragma once

// A shelf, a divider or a door for the other half of a carcass. Unlike an entity that is mirrored it keeps
// the directions of its axes, so that its front stays in front and its upper face on top.

#include "kivedit/shell/board_frames.h"
#include "platform/drawing/ids.h"

// The frame, moved to where the mirror image of its box stands. One of its axes is square to the plane.
BoardFrame movedToMirrorImage(const BoardFrame& frame, const AcGePlane& plane);

// Exchanges the two ends of the length in the object's outline. A drawn outline needs a new curve for that:
// pass the board's `drawnCopy`, which stays in the drawing until the board is rebuilt or dropped.
void mirrorOutline(Board& board, AcDbObjectId& drawnCopy);

// Builds a new board at the mirror image of this one, with its holes, grooves and primitives mirrored and
// without its neighbours; the object stands for the new board afterwards. Outline, bands, handle and hinge
// axis are the caller's to change before.
bool buildMirroredCopy(Board& board, const AcGePlane& plane);
