#pragma once

// For the commands that put a face of one board at a distance from a face of another.

#include "platform/geometry/plane.h"

#include <optional>

class Board;

// The user steps through the six faces of the board's box; 0 when he cancels. The mark stays on the face.
int pickFaceNo(Board& board);

// Asks for the distance, which counts along the normal of the base, and gives the way that the other face has
// to go. Nothing when the user cancels, or when the faces aren't parallel, which he is told.
std::optional<AcGeVector3d> askWayOfFace(const AcGePlane& base, const AcGePlane& moving);
