#pragma once

#include "kivadd/model/board/resize.h"

// Before a board takes a new size. A stretched outline would change its angles; one of four straight edges
// moves the edge at that end instead, parallel to itself.
void moveOutlineEnd(FurnitureBoard& board, const Resize& size);
