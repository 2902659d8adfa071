#include "kivcabinet/generation/corners.h"

bool isSquareCorner(const KitchenCabinet& run, size_t corner) {
    constexpr double kRounding = 1e-5;
    return std::abs(cosineAt(run, corner)) < kRounding;
}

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

const CabinetCell* cellAtCorner(const KitchenCabinet& run, size_t corner, size_t segment,
                                double behindFronts) {
    const std::vector<const CabinetCell*> cells = cellsOn(run, segment);
    const WallLine wall = wallOf(run, segment);
    const size_t other = segment == corner ? corner + 1 : corner;
    const double crossing = wall.placeOf(cornerPointFrom(
        run, corner, segment, run.depths[segment] - behindFronts, run.depths[other] - behindFronts));
    const auto distance = [&](const CabinetCell* cell) {
        const double start = wall.placeOf(cell->origin);
        return std::max({start - crossing, crossing - start - cell->width, 0.0});
    };
    const auto nearest = std::ranges::min_element(cells, {}, distance);
    return nearest == cells.end() ? nullptr : *nearest;
}

AcGePoint3d rowEndAtCorner(const KitchenCabinet& run, size_t corner, size_t segment) {
    const AcGePoint3d front = frontAtCorner(run, corner, segment);
    const std::vector<const CabinetCell*> cells = cellsOn(run, segment);
    const bool isTooLong = segment == corner && !cells.empty() &&
                           distanceFromCorner(run, corner, segment, cells.back()->widthPoint) <
                               distanceFromCorner(run, corner, segment, front);
    return isTooLong ? cells.back()->widthPoint : front;
}

Joint jointOf(const WallLine& first, const WallLine& second, double thickness) {
    constexpr double kParallel = 1e-6;
    const double sine = second.along().dotProduct(first.toRoom()),
                 cosine = second.along().dotProduct(first.along());
    if (sine > kParallel)
        return {thickness * std::max(0.0, -cosine) / sine, thickness * std::max(1.0, (1 - cosine) / sine)};
    return {-thickness * sine * std::max(0.0, cosine), thickness * sine};
}
