#pragma once

#include "platform/drawing/ids.h"

class Board;

// Shuts the doors among the entities, and the drawers, frame doors and units that they belong to.
void ResetOpenedParts(const AcDbObjectIdArray& entities);

// Whether one of the boards can be opened without the other: they belong to different drawers, doors or
// units, or one of them stays.
bool openApart(const Board& board, const Board& other);
