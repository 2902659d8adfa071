#pragma once

// For other modules; nothing here calls these.

#include "kivoffice/export.h"
#include "platform/drawing/ids.h"

// Joining the same screens twice leaves two columns in one place, and both would be ordered.

// Points out the first column that stands where an earlier one does, and leaves the world system current
// then. False when there is none.
KIVOFFICE_API bool kiv_FsColoum_OverLay(const AcDbObjectIdArray& parts);
// For the whole drawing; also says when all is well.
KIVOFFICE_API void kiv_FsColoumOverLay();
