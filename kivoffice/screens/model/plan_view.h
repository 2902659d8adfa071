#pragma once

#include "kivoffice/export.h"

// Freezes the layers of the screens' solids in the viewport that shows the plan, so that it shows their marks
// and columns alone. A drawing without such a viewport stays as it is.
KIVOFFICE_API void kiv_FsTransToPlan();
