#pragma once

#include "kivedit/export.h"
#include "platform/drawing/ids.h"

class Board;

// Some boards overlap in every sound design: a back in the grooves of the sides, a pane in its frame. Each
// lists the other, and the interference check passes them over. What is no board is skipped.
KIVEDIT_API void SetNormalInterfere(AcDbObjectId board, const AcDbObjectIdArray& others);
void ClearNormalInterfere(AcDbObjectId board, const AcDbObjectIdArray& others);

// Whether it is let into such boards all round, so that no fitting has to hold it and no edge of it shows.
bool liesInGrooves(const Board& board);
