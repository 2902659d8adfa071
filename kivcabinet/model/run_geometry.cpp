#include "kivcabinet/model/run_geometry.h"

namespace {

using Corner = tagKitchenCabinetCorner;

WallLine frontOf(const KitchenCabinet& run, size_t segment, double overhang = 0) {
    return wallOf(run, segment).inFront(run.depths[segment] + overhang);
}

// How far from the corner the front of one of its segments begins. Below zero it reaches round the corner.
double frontBegin(const KitchenCabinet& run, size_t corner, size_t segment, Corner::Kind kind) {
    const bool isEarlier = segment == corner;
    const size_t other = isEarlier ? corner + 1 : corner;
    const double depth = run.depths[segment], otherDepth = run.depths[other], doors = run.details.menban;
    const auto crossing = [&](double fromWall, double fromOther) {
        return distanceFromCorner(run, corner, segment,
                                  cornerPointFrom(run, corner, segment, fromWall, fromOther));
    };
    if (kind == Corner::LeftEmpty && !isInsideCorner(run, corner))
        return 0;
    // Neither the back of a cabinet nor its door may reach into the crossing wall.
    const double wall = std::max(0.0, crossing(depth + doors, 0));
    const double space = run.kind == KitchenCabinet::Ground ? run.details.SpaceInSegs : 0,
                 reach = std::max(doors, space);
    const bool isSlight = isSlightBend(run, corner);
    if (kind == Corner::LeftEmpty)
        return std::max(
            {wall, crossing(depth, otherDepth), isSlight ? crossing(depth + reach, otherDepth) : 0});
    if (kind == (isEarlier ? Corner::EarlierRunsThrough : Corner::LaterRunsThrough))
        return wall;
    // The one that gives way leaves the other's doors their gap. Where the corner isn't square its cabinet
    // comes nearer with its own doors, or with its side to the end of the row, and there is room for a
    // worktop only.
    const double nearest = otherDepth + reach;
    const double rowEnd = distanceFromCorner(run, corner, segment,
                                             run.outline[corner + 1] + wallOf(run, other).toRoom() * nearest);
    const double fronts = crossing(depth, otherDepth);
    // A slight bend takes no more of the gap than the row's end reaches over.
    const double gap =
        isSlight && (space > 0 || depth > otherDepth) ? std::min(doors + space, rowEnd) : doors + space;
    return std::max({fronts + gap, crossing(depth + doors, nearest), rowEnd});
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
    const int stored = run.corners[corner].kind;
    if ((stored != Corner::EarlierRunsThrough && stored != Corner::LaterRunsThrough) ||
        !hasDepth(run, corner) || !hasDepth(run, corner + 1))
        return Corner::LeftEmpty;
    const auto kind = Corner::Kind(stored);
    // Round a wide outside corner one segment would lose more than the other gains.
    const bool pays = isInsideCorner(run, corner) ||
                      (!isSlightBend(run, corner) &&
                       frontBegin(run, corner, corner, kind) + frontBegin(run, corner, corner + 1, kind) < 0);
    return pays ? kind : Corner::LeftEmpty;
}

bool isInsideCorner(const KitchenCabinet& run, size_t corner) {
    return wallOf(run, corner + 1).along().dotProduct(wallOf(run, corner).toRoom()) > 0;
}

double cosineAt(const KitchenCabinet& run, size_t corner) {
    return wallOf(run, corner).along().dotProduct(wallOf(run, corner + 1).along());
}

constexpr double kSlight = 0.98;

bool isSlightBend(const KitchenCabinet& run, size_t corner) { return cosineAt(run, corner) > kSlight; }

AcGePoint3d cornerPoint(const KitchenCabinet& run, size_t corner, double fromEarlier, double fromLater) {
    const WallLine earlier = wallOf(run, corner).inFront(fromEarlier);
    return earlier.meet(wallOf(run, corner + 1).inFront(fromLater)).value_or(earlier.end);
}

bool standsOutAtBend(const KitchenCabinet& run, size_t corner, double fromWall, double fromOther) {
    // Where the bend is larger, rows of two depths begin where their fronts meet.
    constexpr double kNearlyStraight = 0.999, kSameDepth = 60;
    return cosineAt(run, corner) > (fromWall - fromOther < kSameDepth ? kSlight : kNearlyStraight) &&
           fromWall * cosineAt(run, corner) > fromOther;
}

AcGePoint3d cornerPointFrom(const KitchenCabinet& run, size_t corner, size_t segment, double fromWall,
                            double fromOther) {
    const bool isEarlier = segment == corner;
    const WallLine line = wallOf(run, segment).inFront(fromWall);
    const AcGePoint3d end = isEarlier ? line.end : line.start, atWall = run.outline[corner + 1];
    if (standsOutAtBend(run, corner, fromWall, fromOther))
        return end;
    if (standsOutAtBend(run, corner, fromOther, fromWall))
        return line.meet({atWall, atWall + wallOf(run, isEarlier ? corner + 1 : corner).toRoom()})
            .value_or(end);
    return isEarlier ? cornerPoint(run, corner, fromWall, fromOther)
                     : cornerPoint(run, corner, fromOther, fromWall);
}

double distanceFromCorner(const KitchenCabinet& run, size_t corner, size_t segment,
                          const AcGePoint3d& point) {
    return (point - run.outline[corner + 1]).dotProduct(wallOf(run, segment).along()) *
           (segment == corner ? -1 : 1);
}

std::vector<CabSegmentData> ComputeSegmentGeometry(const KitchenCabinet& run) {
    std::vector<CabSegmentData> segments;
    for (size_t i = 0; i < run.depths.size(); ++i) {
        const WallLine front = frontOf(run, i);
        const auto begin = [&](size_t corner) { return frontBegin(run, corner, i, cornerKind(run, corner)); };
        const AcGePoint3d start = i > 0 ? front.start + front.along() * begin(i - 1) : front.start;
        const AcGePoint3d end = i + 1 < run.depths.size() ? front.end - front.along() * begin(i) : front.end;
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

double freeLength(const KitchenCabinet& run, int segment) {
    const CabSegmentData front = ComputeSegmentGeometry(run)[segment];
    double length = front.frontStart.distanceTo(front.frontEnd);
    for (const CabinetCell& cell : run.cells)
        if (cell.segment == segment)
            length -= cell.width;
    return length;
}

std::vector<int> overfullSegments(const KitchenCabinet& run) {
    constexpr double kExcessAllowed = 0.5;
    std::vector<int> segments;
    for (int segment = 0; segment < std::ssize(run.depths); segment++)
        if (freeLength(run, segment) < -kExcessAllowed)
            segments.push_back(segment);
    return segments;
}

std::optional<std::pair<int, int>> segmentsInEachOther(KitchenCabinet run) {
    layOutCells(run);
    for (const int segment : overfullSegments(run)) {
        for (const CabinetCell& cell : run.cells) {
            for (const CabinetCell& other : run.cells) {
                if (cell.segment == segment && other.segment != segment &&
                    floorOf(cell).intersects(floorOf(other, 0, run.details.menban)))
                    return std::pair(segment, other.segment);
            }
        }
    }
    return {};
}

void keepRoomAtCorners(KitchenCabinet& run) {
    if (run.corners.empty())
        return;
    KitchenCabinet asBefore = run;
    for (size_t corner = 0; corner < run.corners.size(); ++corner) {
        // They took a corner of the room for square up to 1.7 degrees off, and an outside one only if it was.
        const double tolerance = isInsideCorner(run, corner) ? 0.03 : 1e-5;
        if (std::abs(cosineAt(run, corner)) >= tolerance)
            asBefore.corners[corner].kind = Corner::LeftEmpty;
    }
    if (!overfullSegments(run).empty() && overfullSegments(asBefore).empty())
        run.corners = asBefore.corners;

    constexpr double kRounding = 0.01;
    const std::vector<CabSegmentData> before = ComputeSegmentGeometry(asBefore),
                                      now = ComputeSegmentGeometry(run);
    for (size_t corner = 0; corner < run.corners.size(); ++corner) {
        const auto cell = std::ranges::find(run.cells, int(corner) + 1, &CabinetCell::segment);
        if (cell != run.cells.end() && cell->origin.distanceTo(before[corner + 1].frontStart) < kRounding &&
            cell->origin.distanceTo(now[corner + 1].frontStart) >= kRounding)
            run.corners[corner].kind = Corner::LeftEmpty;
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

bool isOver(const CabinetCell& cell, const AcGePoint3d& point, double inFront) {
    return floorOf(cell, 0, inFront).containsPoint({point.x, point.y}, Qt::OddEvenFill);
}

AcGePoint3d placeIn(const CabinetCell& cabinet, const AcGePoint3d& point) {
    const AcGeVector3d way = point - cabinet.origin;
    return {way.dotProduct(cabinet.widthPoint - cabinet.origin) / cabinet.width,
            way.dotProduct(cabinet.depthPoint - cabinet.origin) / cabinet.depth, point.z - cabinet.elevation};
}

bool isIn(const CabinetCell& cabinet, const AcGePoint3d& middle, double inFront) {
    const auto [x, y, z] = placeIn(cabinet, middle);
    const double beside = y < 0 ? 20 : 0; // where the door of the last one stands open
    return x > -beside && x < cabinet.width + beside && y > -inFront && y < cabinet.depth && z > 0 &&
           z < cabinet.height;
}

int cabinetAt(const KitchenCabinet& run, const AcGePoint3d& middle, double inFront) {
    const auto found = std::ranges::find_if(
        run.cells, [&](const CabinetCell& cell) { return isBuilt(cell) && isIn(cell, middle, inFront); });
    return found == run.cells.end() ? -1 : int(found - run.cells.begin());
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
        const double later = run.depths[i] + overhang, earlier = run.depths[i - 1] + overhang;
        corners.push_back(cornerPointFrom(run, i - 1, i, later, earlier));
        if (standsOutAtBend(run, i - 1, later, earlier) || standsOutAtBend(run, i - 1, earlier, later))
            corners.push_back(cornerPointFrom(run, i - 1, i - 1, earlier, later));
    }
    corners.push_back(frontOf(run, 0, overhang).start + atStart);
    return corners;
}
