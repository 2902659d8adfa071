#pragma once

#include "kivadd/model/board/resize.h"

// Before a board takes a new size. Other outlines are stretched; that of a piece with four straight edges
// keeps its angles, and the edge at that end moves parallel to itself.
void moveOutlineEnd(FurnitureBoard& board, const Resize& size);
