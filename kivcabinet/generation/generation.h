#pragma once

// Turns runs into furniture in the drawing. It only adds: what an earlier generation made stays. The current
// coordinate system must be the world's.

#include "kivadd/shell/hw_label.h"
#include "kivcabinet/model/kitchen.h"

#include <optional>

// Asks for the line along the wall and the side of the cabinets. The outline comes out flat, with the
// cabinets on its right and a point only where it turns. False when the user cancels or the side is unclear.
KIVCABINET_API bool PickRunOutline(std::vector<AcGePoint3d>& outline);

// How cells are built from boards.
struct CellOptions {
    tagHwLabel handle;
    bool Cab_Group = false;  // each cell is a group
    bool Cab_Simple = false; // without the boards that can't be seen
};
// The catalogue's first handle and the system parameters; none when the catalogue has no handle.
KIVCABINET_API std::optional<CellOptions> currentCellOptions();

// The run learns where its cells came to stand, and how long its worktop is.
KIVCABINET_API void GenerateGroundRun(GroundKitchenCabinet& run, const CellOptions& options);
KIVCABINET_API void GenerateWallRun(WallKitchenCabinet& run, const CellOptions& options);
// Runs whose segments stand in each other are left out.
KIVCABINET_API void RebuildProjectRuns(KitchenCabinetSet& set, const QString& project,
                                       const CellOptions& options);
