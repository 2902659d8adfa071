#pragma once

#include "kivadd/export.h"

class Board;

// For a board of the other hand: what counted from one end of its length counts from the other. That goes for
// edge bands and their materials, the edge that the workshop measures from, and the grain mark. It changes
// the object only, and neither its frame nor its style; call it while the board still has its former outline.
KIVADD_API void mirrorEdgesLengthwise(Board& board);
