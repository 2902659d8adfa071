#pragma once

#include "kivedit/export.h"
#include "platform/drawing/ids.h"

class AcDbPolyline;

// Splits a board along a strip. The line is its middle, in world coordinates, and has to lie parallel to the
// board. Both pieces are boards with a drawn outline; the first one keeps the entity, the second one gets
// a group of its own and joins the board's unit and furniture. False when the board stays whole.
KIVEDIT_API bool BreakBoardByLine(AcDbObjectId board, const AcDbPolyline& line, double width);
