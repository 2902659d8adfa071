#pragma once

#include "kivcabinet/model/kitchen.h"

// All kitchen projects lie in one file, which is read and written whole. Three versions are read, the newest
// is written.

inline const QString kKitchenFile = "KitDesign.dat";

// A file that is missing or empty leaves the set as it is. So does one that can't be read: false, with a
// message when it is cut or damaged. The caller must not save over that one.
KIVCABINET_API bool LoadKitchenProjects(const QString& path, KitchenCabinetSet& set);

// Takes over what another window has written since the start, when `atStart` was loaded.
KIVCABINET_API void JoinKitchenProjects(const QString& path, const KitchenCabinetSet& atStart,
                                        KitchenCabinetSet& set);

// The old file stays beside it, with ".bak" appended. False after a message; the file is then as it was.
KIVCABINET_API bool SaveKitchenProjects(const QString& path, KitchenCabinetSet set);
