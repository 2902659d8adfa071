#pragma once

#include "platform/drawing/ids.h"

class AcDbPolyline;

// Splits a board along a strip. The line is its middle, in world coordinates, and has to lie parallel to the
// board. Both pieces are boards with a drawn outline; the first one keeps the entity. False when the board
// stays whole.
bool BreakBoardByLine(AcDbObjectId board, const AcDbPolyline& line, double width);
