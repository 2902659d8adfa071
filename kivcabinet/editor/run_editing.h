#pragma once

#include "kivcabinet/model/kitchen.h"

// What the editor does to a run. Segments and cells count from 0; -1 is none. The cells' frames are left as
// they are: lay the cells out afterwards.

struct RunSelection {
    int segment = -1;
    int cell = -1;
};

void setSegmentDepth(KitchenCabinet& run, int segment, double depth); // and that of its cells

// Stands a cell in a segment, at that place in the run's list of cells.
void insertCell(KitchenCabinet& run, int segment, int place, CabinetCell cell);

// A cell of another width or model keeps its price factor. Mostly that was given because the cabinet isn't as
// wide as its model.
void tellOfFactor(const CabinetCell& before, const CabinetCell& now);

// The cell that crosses the segment's end is cut there, or goes if no cabinet is left of it. Those behind it
// go.
KIVCABINET_API void truncateCells(KitchenCabinet& run, int segment);

int firstSegmentWithoutCells(const KitchenCabinet& run);
int firstSegmentBehindTheWall(const KitchenCabinet& run); // its depth is below 0: nothing is built there

// Whether the user has entered the same. What the editor works out doesn't count.
KIVCABINET_API bool hasSameDesign(const KitchenCabinet& a, const KitchenCabinet& b);

// What is left of a segment may be too narrow for a cabinet.
inline constexpr double kNarrowestCabinet = 100;
