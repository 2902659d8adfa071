// What a parametric unit costs beyond its boards.
//     bench/param_unit_bench

#include "bench/ratios.h"
#include "bench/sample_floor.h"
#include "kivadd/model/board/board_api.h"
#include "kivparam/units/param_unit.h"

namespace {

constexpr int kShelves = 30, kTries = 40;

// Each shelf is placed on the one before.
Param_Unit rack() {
    Param_Unit unit;
    unit.parameters = {{"W", 636}, {"D", 420}, {"H", 3000}, {"T", 18}, {"N", kShelves}};
    for (int serial = 1; serial <= kShelves; ++serial) {
        unit.boards.push_back({.serial = serial,
                               .length = "W-2*T",
                               .width = "D-20",
                               .thickness = "T",
                               .orientation = Param_Board::LikeTop,
                               .baseBoard = serial - 1,
                               .basePoint = {"0", "0", "(H-N*T)/N+T"}});
        unit.boards.back().name = "層板";
    }
    return unit;
}

void makePlainShelves() {
    for (int i = 1; i <= kShelves; ++i) {
        const double z = 100 * i;
        kiv_MakeBoard("層板", 600, 400, 18, {0, 0, z}, {100, 0, z}, {0, 100, z}, {0, 0, z + 100}, 130);
    }
}

Costs unitOf30Boards() {
    Param_Unit unit = rack();
    unit.PlaceAt({}, AcGeVector3d::kXAxis, AcGeVector3d::kYAxis);
    AcDbObjectIdArray boards;
    const Costs costs = {costOf([&] { unit.Rebuild(boards); }, kTries), costOf(makePlainShelves, kTries)};
    if (boards.size() != kShelves)
        throw std::runtime_error("the unit lost boards");
    return costs;
}

} // namespace

void addTargets() { addTarget("unitOf30Boards", 1.2, unitOf30Boards); }
