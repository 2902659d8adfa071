#include "kivcabinet/model/run_geometry.h"

namespace {

using Corner = tagKitchenCabinetCorner;

WallLine frontOf(const KitchenCabinet& run, size_t segment, double overhang = 0) {
    return wallOf(run, segment).inFront(run.depths[segment] + overhang);
}

// What the segment that gives way at a corner has to leave between its first cabinet and the crossing of the
// fronts to keep clear of the other's doors. In a corner that isn't quite square it comes nearest with its
// back or with its doors.
double distanceFromCrossing(const KitchenCabinet& run, size_t corner, size_t givingWay) {
    const double clearance =
        run.details.menban + (run.kind == KitchenCabinet::Ground ? run.details.SpaceInSegs : 0);
    if (!isInsideCorner(run, corner))
        return clearance;
    const AcGeVector3d along = wallOf(run, corner + 1).along();
    const double cosine = along.dotProduct(wallOf(run, corner).along());
    return (clearance + std::max(run.depths[givingWay] * cosine, -run.details.menban * cosine)) /
           along.dotProduct(wallOf(run, corner).toRoom());
}

// The end of the earlier front and the start of the later one.
std::pair<AcGePoint3d, AcGePoint3d> frontsAtCorner(const KitchenCabinet& run, size_t corner) {
    const WallLine earlier = frontOf(run, corner), later = frontOf(run, corner + 1);
    const std::optional<AcGePoint3d> crossing = earlier.meet(later);
    const bool inside = isInsideCorner(run, corner);
    const Corner::Kind kind = cornerKind(run, corner);
    if (!crossing || (kind == Corner::LeftEmpty && !inside))
        return {earlier.end, later.start};

    AcGePoint3d end = *crossing, start = *crossing;
    if (kind == Corner::EarlierRunsThrough) {
        end = earlier.meet(wallOf(run, corner + 1)).value_or(earlier.end);
        start += later.along() * distanceFromCrossing(run, corner, corner + 1);
    } else if (kind == Corner::LaterRunsThrough) {
        end -= earlier.along() * distanceFromCrossing(run, corner, corner);
        start = later.meet(wallOf(run, corner)).value_or(later.start);
    }
    if (!inside)
        return {end, start};
    // Neither the back of a cabinet nor its door may reach into the crossing wall.
    const auto wallCrossing = [&](const WallLine& front, size_t wall) {
        return front.placeOf(front.inFront(run.details.menban).meet(wallOf(run, wall)).value_or(front.end));
    };
    const double last = std::min(earlier.placeOf(earlier.end), wallCrossing(earlier, corner + 1));
    const double first = std::max(0.0, wallCrossing(later, corner));
    if (earlier.placeOf(end) > last)
        end = earlier.start + earlier.along() * last;
    if (later.placeOf(start) < first)
        start = later.start + later.along() * first;
    return {end, start};
}

} // namespace

std::optional<AcGePoint3d> WallLine::meet(const WallLine& other) const {
    constexpr double kParallel = 1e-9;
    const double approach = along().dotProduct(other.toRoom());
    if (std::abs(approach) < kParallel)
        return {};
    return start + along() * ((other.start - start).dotProduct(other.toRoom()) / approach);
}

bool hasDepth(const KitchenCabinet& run, size_t segment) {
    constexpr double kLeastDepth = 0.01;
    return std::abs(run.depths[segment]) >= kLeastDepth;
}

Corner::Kind cornerKind(const KitchenCabinet& run, size_t corner) {
    const int kind = run.corners[corner].kind;
    const bool runsThrough = (kind == Corner::EarlierRunsThrough || kind == Corner::LaterRunsThrough) &&
                             isSquareCorner(run, corner) && hasDepth(run, corner) &&
                             hasDepth(run, corner + 1);
    return runsThrough ? Corner::Kind(kind) : Corner::LeftEmpty;
}

bool isSquareCorner(const KitchenCabinet& run, size_t corner) {
    // Walls are never quite square. Round an outside corner the cabinets meet without a gap.
    const double tolerance = isInsideCorner(run, corner) ? 0.03 : 1e-5;
    return std::abs(wallOf(run, corner).along().dotProduct(wallOf(run, corner + 1).along())) < tolerance;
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

QPolygonF floorOf(const CabinetCell& cell, double beside, double inFront) {
    constexpr double kHair = 0.5;
    const AcGeVector3d along = (cell.widthPoint - cell.origin).normal(),
                       toWall = (cell.depthPoint - cell.origin).normal();
    const double left = kHair - beside, right = cell.width - left, front = kHair - inFront,
                 back = cell.depth - kHair;
    QPolygonF corners;
    for (const auto& [x, y] : {std::pair(left, front), {right, front}, {right, back}, {left, back}}) {
        const AcGePoint3d corner = cell.origin + along * x + toWall * y;
        corners << QPointF(corner.x, corner.y);
    }
    return corners;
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
