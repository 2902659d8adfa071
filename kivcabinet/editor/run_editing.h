#pragma once

#include "kivcabinet/model/kitchen.h"

#include <optional>

// What the editor does to a run. Segments and cells count from 0; -1 is none. The cells' frames are left as
// they are: lay the cells out afterwards.

struct RunSelection {
    int segment = -1;
    int cell = -1;
};

void setSegmentDepth(KitchenCabinet& run, int segment, double depth); // and that of its cells

// What its cells leave of a segment's front; below 0 when they are too long.
double freeLength(const KitchenCabinet& run, int segment);

// Stands a cell in a segment, at that place in the run's list of cells.
void insertCell(KitchenCabinet& run, int segment, int place, CabinetCell cell);

KIVCABINET_API std::vector<int> overfullSegments(const KitchenCabinet& run);
// The cell that crosses the segment's end is cut there, or goes if no cabinet is left of it. Those behind it
// go.
KIVCABINET_API void truncateCells(KitchenCabinet& run, int segment);

// The segment of too long cells that stand in those of another one, and that other one. The cells must have
// been laid out.
std::optional<std::pair<int, int>> segmentsInEachOther(const KitchenCabinet& run);

int firstSegmentWithoutCells(const KitchenCabinet& run);
int firstSegmentBehindTheWall(const KitchenCabinet& run); // its depth is below 0: nothing is built there

// Whether the user has entered the same. What the editor works out doesn't count.
KIVCABINET_API bool hasSameDesign(const KitchenCabinet& a, const KitchenCabinet& b);

// What is left of a segment may be too narrow for a cabinet.
inline constexpr double kNarrowestCabinet = 100;
