#include "kivcabinet/editor/run_editing.h"

#include "kivadd/shell/texts.h"
#include "kivcabinet/model/run_geometry.h"
#include "platform/editor/output.h"

#include <cmath>

void setSegmentDepth(KitchenCabinet& run, int segment, double depth) {
    run.depths[segment] = depth;
    for (CabinetCell& cell : run.cells)
        if (cell.segment == segment)
            cell.depth = depth;
}

void insertCell(KitchenCabinet& run, int segment, int place, CabinetCell cell) {
    cell.segment = segment;
    cell.depth = run.depths[segment];
    run.cells.insert(run.cells.begin() + place, std::move(cell));
}

void tellOfFactor(const CabinetCell& before, const CabinetCell& now) {
    const bool isOther = std::abs(now.width - before.width) >= 1 || !sameText(now.model, before.model);
    if (isOther && now.priceFactor != 1 && now.kind != CabinetCell::Empty && before.model != kNoModel)
        tell(now.model + " 寬 " + kiv_FtoS(now.width, 1) + ", 價格系數仍是 " + kiv_FtoS(now.priceFactor, 5) +
             ". 請檢查.");
}

void truncateCells(KitchenCabinet& run, int segment) {
    constexpr double kRounding = 1e-6; // a cell that just fills a slanted segment doesn't cross its end
    const CabSegmentData front = ComputeSegmentGeometry(run)[segment];
    double room = front.frontStart.distanceTo(front.frontEnd);
    std::vector<CabinetCell> kept;
    for (CabinetCell& cell : run.cells) {
        if (cell.segment == segment) {
            const double before = std::exchange(room, room - cell.width);
            if (room < -kRounding && before <= kNarrowestCabinet + kRounding)
                continue;
            const CabinetCell whole = cell;
            cell.width = std::min(cell.width, before);
            tellOfFactor(whole, cell);
        }
        kept.push_back(std::move(cell));
    }
    run.cells = std::move(kept);
}

int firstSegmentWithoutCells(const KitchenCabinet& run) {
    for (int segment = 0; segment < std::ssize(run.depths); segment++)
        if (std::ranges::count(run.cells, segment, &CabinetCell::segment) == 0)
            return segment;
    return -1;
}

int firstSegmentBehindTheWall(const KitchenCabinet& run) {
    const auto behind = std::ranges::find_if(run.depths, [](double depth) { return depth < 0; });
    return behind == run.depths.end() ? -1 : int(behind - run.depths.begin());
}

bool hasSameDesign(const KitchenCabinet& a, const KitchenCabinet& b) {
    const auto designOf = [](KitchenCabinet run) {
        for (double& depth : run.depths)
            depth = std::round(depth * 10); // as the editor shows it
        for (CabinetCell& cell : run.cells) {
            cell.depth = cell.elevation = cell.shift = 0;
            cell.origin = cell.widthPoint = cell.depthPoint = {};
        }
        return std::tuple(run.depths, run.corners, run.cells);
    };
    return designOf(a) == designOf(b);
}
