#pragma once

// Takes over the catalogues of older releases, once. Each is copied whole or not at all, and its files go
// only after that.

#include "partvault/export.h"

// The library files in "kivdat", if the user agrees. False when there are some and they weren't converted.
PARTVAULT_API bool ConvertLegacyHardwareLibrary();

// Adds the items of each older database on the search path, and gives it its backup name.
PARTVAULT_API void MigrateHardwareDatabases();
