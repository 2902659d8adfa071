#pragma once

// What the fitting module asks about doors, through the core.

#include "kivadd/shell/part_kinds.h"
#include "platform/drawing/ids.h"

class Board;

// Shuts a door that turns, and says how it is fitted. A frame door is lit, and `entity` becomes the piece
// that takes its hinges. For anything else the arguments stay as they are.
void CheckDoorPart(AcDbObjectId& entity, bool& isDoor, Kiv::DoorFixStyle& fixing);

// False for a board that is no hinged door.
bool GetRotateDoorOpenStyle(Board* board, Kiv::DoorOpenStyle& side);
