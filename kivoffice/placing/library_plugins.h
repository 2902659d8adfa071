#pragma once

// The ways of placing furniture from the library: freely, against the edge of a desk, or in a row.

#include "kivoffice/export.h"
#include "platform/host/host.h"

void RegisterLibraryPlugins();

KIVOFFICE_API LibraryInsert Insert2dBlockFromLib(const ZqStringArray& item);    // "INSERT2D"
KIVOFFICE_API LibraryInsert InsertRoundTableFromLib(const ZqStringArray& item); // "ROUND_TABLE1"
KIVOFFICE_API LibraryInsert InsertSofaFromLib(const ZqStringArray& item);       // "SOFAINS1"
