#pragma once

// For other modules; nothing here calls these.

#include "kivedit/export.h"
#include "platform/drawing/ids.h"

// What travels with a board: the other members of the smallest group that holds it.
KIVEDIT_API AcDbObjectIdArray kiv_GetObjInBoardGroup(AcDbObjectId board);
