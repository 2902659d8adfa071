#pragma once

#include "kivadd/model/board/resize.h"

// Other outlines are stretched to new sizes, and false tells so. That of a piece with four straight edges
// keeps its angles: the edge at each end that moves stays parallel to itself. Where others are slanted, this
// changes the other size, too.
bool moveOutlineEnds(FurnitureBoard& board, const std::vector<Resize>& sizes);
