#pragma once

#include "kivoffice/export.h"

// The command that numbers the two faces of selected screens, for other programs.
KIVOFFICE_API void kiv_ShowFsFace1Face2();
