#include "kivcabinet/generation/corners.h"

Corner::Kind finishOf(const KitchenCabinet& run, size_t corner) {
    return isInsideCorner(run, corner) ? cornerKind(run, corner) : Corner::LeftEmpty;
}

std::vector<const CabinetCell*> cellsOn(const KitchenCabinet& run, size_t segment) {
    std::vector<const CabinetCell*> cells;
    for (const CabinetCell& cell : run.cells) {
        if (cell.segment == int(segment))
            cells.push_back(&cell);
    }
    return cells;
}

AcGePoint3d cornerPoint(const KitchenCabinet& run, size_t corner, double fromEarlier, double fromLater) {
    const WallLine earlier = wallOf(run, corner).inFront(fromEarlier);
    return earlier.meet(wallOf(run, corner + 1).inFront(fromLater)).value_or(earlier.end);
}

Joint jointOf(const WallLine& first, const WallLine& second, double thickness) {
    constexpr double kParallel = 1e-6;
    const double sine = second.along().dotProduct(first.toRoom()),
                 cosine = second.along().dotProduct(first.along());
    if (sine > kParallel)
        return {thickness * std::max(0.0, -cosine) / sine, thickness * std::max(1.0, (1 - cosine) / sine)};
    return {-thickness * sine * std::max(0.0, cosine), thickness * sine};
}
