// That generating a run costs little more than its boards do, and grows with its cells and no faster.
//     bench/kitchen_generation_bench

#include "bench/closets.h"
#include "kivcabinet/generation/generation.h"
#include "kivedit/carcass/doors/hinged_door.h"
#include "kivhardware/accessories/handle.h"

namespace {

GroundKitchenCabinet straightRun(int cells) {
    CabinetCell cell;
    cell.kind = CabinetCell::Boards;
    cell.doorStyle = CabinetCell::TwoDoors;
    cell.segment = 0;
    GroundKitchenCabinet kitchen;
    kitchen.outline = {{0, 0, 0}, {cell.width * cells, 0, 0}};
    kitchen.depths = {cell.depth};
    kitchen.cells.assign(cells, cell);
    return kitchen;
}

// As one command in an empty drawing, which afterwards holds what was made.
template <class Work> double costInNewDrawing(Work work) {
    double least = std::numeric_limits<double>::max();
    for (int i = 0; i < 5; ++i) {
        run("NEW");
        AcDbDatabase::working().beginUndoStep();
        least = std::min(least, costOf(work, 1));
        AcDbDatabase::working().endUndoStep();
    }
    return least;
}

double generate(int cells) {
    GroundKitchenCabinet kitchen = straightRun(cells);
    const CellOptions options = currentCellOptions().value();
    return costInNewDrawing([&] { GenerateGroundRun(kitchen, options); });
}

// The boards that the drawing holds, once more; doors with a handle.
double makeDirectly() {
    std::vector<std::unique_ptr<Board>> boards;
    for (AcDbObjectId id : AcDbDatabase::working().entities()) {
        if (auto board = openAs<Board>(id))
            boards.push_back(std::move(board));
    }
    const tagHwLabel handle = currentCellOptions().value().handle;
    return costInNewDrawing([&] {
        for (const auto& b : boards) {
            if (b->name != "門板") {
                kiv_MakeBoard(b->name, b->L, b->W, b->H, b->p0, b->p1, b->p2, b->p3, 1);
                continue;
            }
            const AcDbObjectId door = kiv_MakeRotateBoard(b->name, b->L, b->W, b->H, b->p0, b->p1, b->p2,
                                                          b->p3, 0, b->p0, b->p2, {false, true, false, true});
            kiv_AddHandle(door, 30, 90, handle);
        }
    });
}

} // namespace

void addTargets() {
    addTarget("runAgainstItsBoards", 1.3, [] { return Costs{generate(10), makeDirectly()}; });
    addTarget("hundredCellsAgainstTen", 12, [] { return Costs{generate(100), generate(10)}; });
}
