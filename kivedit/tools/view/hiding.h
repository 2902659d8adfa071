#pragma once

// A hidden board lies on a frozen layer and remembers the one that it came from.

#include "kivedit/export.h"
#include "platform/drawing/ids.h"

// Nothing happens to a board that is as it should be already.
void SetBoardHidden(AcDbObjectId board, bool hide);
// Whether one is hidden; `warn` tells the user so.
KIVEDIT_API bool kiv_AnyBoardHide(bool warn);

// The panes of boards and screens.
void showGlassLayers();
