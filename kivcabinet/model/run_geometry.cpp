#include "kivcabinet/model/run_geometry.h"

namespace {

using Corner = tagKitchenCabinetCorner;

WallLine frontOf(const KitchenCabinet& run, size_t segment, double overhang = 0) {
    return wallOf(run, segment).inFront(run.depths[segment] + overhang);
}

// The end of the earlier front and the start of the later one.
std::pair<AcGePoint3d, AcGePoint3d> frontsAtCorner(const KitchenCabinet& run, size_t corner) {
    const WallLine earlier = frontOf(run, corner), later = frontOf(run, corner + 1);
    const std::optional<AcGePoint3d> crossing = earlier.meet(later);
    if (!crossing)
        return {earlier.end, later.start};

    // The segment that gives way keeps clear of the other's doors.
    const double clearance =
        run.details.menban + (run.kind == KitchenCabinet::Ground ? run.details.SpaceInSegs : 0);
    switch (cornerKind(run, corner)) {
    case Corner::EarlierRunsThrough:
        return {earlier.meet(wallOf(run, corner + 1)).value_or(earlier.end),
                *crossing + later.along() * clearance};
    case Corner::LaterRunsThrough:
        return {*crossing - earlier.along() * clearance,
                later.meet(wallOf(run, corner)).value_or(later.start)};
    default:
        return isInsideCorner(run, corner) ? std::pair{*crossing, *crossing}
                                           : std::pair{earlier.end, later.start};
    }
}

} // namespace

std::optional<AcGePoint3d> WallLine::meet(const WallLine& other) const {
    constexpr double kParallel = 1e-9;
    const double approach = along().dotProduct(other.toRoom());
    if (std::abs(approach) < kParallel)
        return {};
    return start + along() * ((other.start - start).dotProduct(other.toRoom()) / approach);
}

Corner::Kind cornerKind(const KitchenCabinet& run, size_t corner) {
    const int kind = run.corners[corner].kind;
    return kind == Corner::EarlierRunsThrough || kind == Corner::LaterRunsThrough ? Corner::Kind(kind)
                                                                                  : Corner::LeftEmpty;
}

bool isInsideCorner(const KitchenCabinet& run, size_t corner) {
    return wallOf(run, corner + 1).along().dotProduct(wallOf(run, corner).toRoom()) > 0;
}

std::vector<CabSegmentData> ComputeSegmentGeometry(const KitchenCabinet& run) {
    std::vector<CabSegmentData> segments;
    for (size_t i = 0; i < run.depths.size(); ++i) {
        const WallLine front = frontOf(run, i);
        const AcGePoint3d start = i > 0 ? frontsAtCorner(run, i - 1).second : front.start;
        const AcGePoint3d end = i + 1 < run.depths.size() ? frontsAtCorner(run, i).first : front.end;
        segments.push_back(
            {start, front.placeOf(end) > front.placeOf(start) ? end : start, run.outline[i] - front.start});
    }
    return segments;
}

void layOutCells(KitchenCabinet& run) {
    std::vector<CabSegmentData> unused = ComputeSegmentGeometry(run);
    for (CabinetCell& cell : run.cells) {
        if (cell.segment < 0 || size_t(cell.segment) >= unused.size())
            continue;
        const WallLine wall = wallOf(run, cell.segment);
        cell.origin = unused[cell.segment].frontStart;
        cell.widthPoint = cell.origin + wall.along() * cell.width;
        cell.depthPoint = cell.origin - wall.toRoom() * cell.depth;
        unused[cell.segment].frontStart = cell.widthPoint;
    }
}

std::vector<AcGePoint3d> runFootprint(const KitchenCabinet& run, double overhang) {
    if (run.depths.empty())
        return {};
    const size_t last = run.depths.size() - 1;
    const AcGeVector3d atStart = wallOf(run, 0).along() * -overhang;
    const AcGeVector3d atEnd = wallOf(run, last).along() * overhang;

    std::vector<AcGePoint3d> corners = run.outline;
    corners.front() += atStart;
    corners.back() += atEnd;
    corners.push_back(frontOf(run, last, overhang).end + atEnd);
    for (size_t i = last; i > 0; --i) {
        const WallLine front = frontOf(run, i, overhang);
        corners.push_back(front.meet(frontOf(run, i - 1, overhang)).value_or(front.start));
    }
    corners.push_back(frontOf(run, 0, overhang).start + atStart);
    return corners;
}
