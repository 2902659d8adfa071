#pragma once

// Sinks, hobs and the like, from the library: laid into a board, or set down anywhere if the user prefers.

#include "kivcabinet/export.h"
#include "platform/host/host.h"

KIVCABINET_API LibraryInsert InsertCabAsseFromLib(const ZqStringArray& item);

inline const PluginLibraryCallBack kAccessoryPlugin{"CABASSEFIX", InsertCabAsseFromLib};
