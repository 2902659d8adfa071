#pragma once

#include "kivedit/export.h"
#include "platform/drawing/ids.h"

// Some boards overlap in every sound design: a back in the grooves of the sides, a pane in its frame. Each
// lists the other, and the interference check passes them over. What is no board is skipped.
KIVEDIT_API void SetNormalInterfere(AcDbObjectId board, const AcDbObjectIdArray& others);
void ClearNormalInterfere(AcDbObjectId board, const AcDbObjectIdArray& others);
