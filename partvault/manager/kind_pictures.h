#pragma once

// For other modules; nothing here calls these.

#include "partvault/export.h"

// The dialog that stores a preview picture with a kind of hardware, or writes it to a file again.
PARTVAULT_API void HardwareBmp();
