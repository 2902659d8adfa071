#pragma once

#include "kivoffice/export.h"

class FoldScreenBase;

// Shows the design dialog on a screen's segments and sizes. True when the screen took the result; it is not
// rebuilt. Cancel, and a screen without segments, leave everything as it is. The designer sees a single unit
// wider than it is stored, by the allowance on both sides.
KIVOFFICE_API bool designScreen(FoldScreenBase& screen);
