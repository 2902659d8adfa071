#pragma once

#include "kivadd/export.h"

class Board;

// A door of the other hand: what counted from one end of its length counts from the other. Both change the
// object only, and neither its frame nor its outline.

// Edge bands and their materials, the edge that the workshop measures from, and the grain mark. Call it while
// the board still has its former outline.
KIVADD_API void mirrorEdgesLengthwise(Board& board);

// The handle groove and the glass opening, in every style that has them.
KIVADD_API void mirrorHandlesLengthwise(Board& board);
