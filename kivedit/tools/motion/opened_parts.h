#pragma once

#include "platform/drawing/ids.h"

class Board;

// Shuts the doors among the entities, and the drawers, frame doors and units that they belong to.
void ResetOpenedParts(const AcDbObjectIdArray& entities);

// Whether one of the boards can be opened without the other: no drawer, door or unit that opens holds both,
// nor do both stay.
bool openApart(const Board& board, const Board& other);
