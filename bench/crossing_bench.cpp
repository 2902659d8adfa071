// That selecting by a polygon costs no more in a large drawing than in a small one.
//     bench/crossing_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "platform/editor/crossing_selection.h"

// The footprint of a run round a corner, over seven boards.
static double selectAmong(int boards) {
    drawFloor(boards);
    const std::vector<AcGePoint2d> footprint = {{0, 0},     {2750, 0},   {2750, 450},
                                                {650, 450}, {650, 1950}, {0, 1950}};
    if (selectCrossing(footprint).size() != 7)
        throw std::runtime_error("other boards were selected");
    return costOf([&] { benchmark::DoNotOptimize(selectCrossing(footprint)); }, 50);
}

void addTargets() {
    addTarget("crossingPolygon", 2, [] { return Costs{selectAmong(10000), selectAmong(100)}; });
}
