#include "kivcabinet/generation/run_layout.h"

#include "kivcabinet/generation/corners.h"

namespace {

// Of the cabinets that give way to the others at a corner.
CrossingCabinets crossingCabinets(const KitchenCabinet& run, size_t corner, size_t segment) {
    const CabBoardDetail& details = run.details;
    const bool isEarlier = segment == corner;
    const double depth = run.depths[segment],
                 otherDoors = run.depths[isEarlier ? corner + 1 : corner] + details.menban;
    const std::vector<const CabinetCell*> cells = cellsOn(run, segment);
    const AcGeVector3d toCorner = wallOf(run, segment).along() * (isEarlier ? 1 : -1),
                       toRoom = wallOf(run, segment).toRoom();
    const AcGePoint3d end = rowEndAtCorner(run, corner, segment);
    // What the other's doors leave beside the cabinets, so far from their wall.
    const auto roomAt = [&](double fromWall) {
        return (cornerPointFrom(run, corner, segment, fromWall, otherDoors) - end).dotProduct(toCorner);
    };
    CrossingCabinets crossing;
    if (!cells.empty())
        crossing.height = (isEarlier ? cells.back() : cells.front())->height;
    if (isSlightBend(run, corner)) // there is no angle to close
        return crossing;
    const AcGePoint3d face = end + toRoom * (isEarlier ? 0 : details.menban);
    const double length = std::min(roomAt(depth), roomAt(depth + details.menban));
    crossing.strip = {face, face + toCorner * std::max(length, 0.0)};
    if (std::min(roomAt(depth), roomAt(depth - details.jgbWidth)) >= details.jiegouban) {
        const AcGePoint3d inner = end + toCorner * details.jiegouban,
                          back = inner - toRoom * details.jgbWidth;
        crossing.holder = isEarlier ? StripLine{back, inner} : StripLine{inner, back};
    }
    return crossing;
}

// What a corner closes of the front that starts there, or ends there.
ClosedFront closedAtCorner(const KitchenCabinet& run, size_t corner, bool atStart,
                           const AcGePoint3d& frontEnd) {
    const size_t segment = corner + atStart, other = corner + !atStart;
    const bool inside = isInsideCorner(run, corner);
    const Corner::Kind finish = finishOf(run, corner);
    if (!hasDepth(run, other))
        return {};
    ClosedFront closed{doorClearance(run)};
    const WallLine earlier = wallOf(run, corner), later = wallOf(run, corner + 1);
    if (inside && earlier.along().dotProduct(later.along()) < 0) // the fronts come nearer to each other
        closed.length /= later.along().dotProduct(earlier.toRoom());
    if (finish == (atStart ? Corner::LaterRunsThrough : Corner::EarlierRunsThrough)) {
        if (standsOutAtBend(run, corner, run.depths[segment], run.depths[other]))
            return {};
        const AcGePoint3d crossing =
            cornerPointFrom(run, corner, segment, run.depths[segment], run.depths[other]);
        closed.length += distanceFromCorner(run, corner, segment, crossing) -
                         distanceFromCorner(run, corner, segment, frontEnd);
        if (run.kind == KitchenCabinet::Ground)
            closed.crossing = crossingCabinets(run, corner, other);
    } else if (inside && finish == Corner::LeftEmpty) {
        const Joint joint = jointOf(earlier, later, run.details.menban);
        closed.begin = atStart ? joint.after : joint.before;
    } else if (run.kind == KitchenCabinet::Ground) {
        return {};
    }
    return closed;
}

// Closes the fronts of a segment's cells from the corner on.
void closeFronts(const KitchenCabinet& run, size_t corner, bool atStart, std::vector<CellFront>& fronts) {
    constexpr double kLeastClosed = 0.01;
    const size_t segment = corner + atStart;
    const AcGePoint3d frontEnd = frontAtCorner(run, corner, segment);
    const AcGeVector3d away = wallOf(run, segment).along() * (atStart ? 1 : -1);
    std::vector<const CabinetCell*> cells = cellsOn(run, segment);
    if (!atStart)
        std::ranges::reverse(cells);

    ClosedFront closed = closedAtCorner(run, corner, atStart, frontEnd);
    for (const CabinetCell* cell : cells) {
        const double distance = ((atStart ? cell->origin : cell->widthPoint) - frontEnd).dotProduct(away);
        if (closed.length - distance <= kLeastClosed)
            return;
        ClosedFront& own =
            atStart ? fronts[cell - run.cells.data()].left : fronts[cell - run.cells.data()].right;
        own = closed;
        own.length -= distance;
        own.begin = std::max(0.0, closed.begin - distance);
        // What closes the angle between the fronts stands below the worktops on both sides.
        if (closed.crossing)
            closed.crossing->height = std::min(closed.crossing->height, cell->height);
    }
}

// Kick boards

// None stands in the way of a fridge.
bool hasPlinth(const KitchenCabinet& run, const CabinetCell& cell) {
    return cell.kind != CabinetCell::Empty || isUnderWorktop(run, cell);
}

// The cells of a segment that stand on one plinth.
std::vector<std::vector<const CabinetCell*>> plinthsOn(const KitchenCabinet& run, size_t segment) {
    std::vector<std::vector<const CabinetCell*>> plinths(1);
    for (const CabinetCell* cell : cellsOn(run, segment)) {
        if (hasPlinth(run, *cell))
            plinths.back().push_back(cell);
        else if (!plinths.back().empty())
            plinths.emplace_back();
    }
    if (plinths.back().empty())
        plinths.pop_back();
    return plinths;
}

// How far from the wall the face of a segment's kick board stands, and its back. A free wall has none.
double kickFace(const KitchenCabinet& run, size_t segment) {
    return hasDepth(run, segment) ? run.depths[segment] - run.details.tjbIndent : 0;
}
double kickBack(const KitchenCabinet& run, size_t segment) {
    return hasDepth(run, segment) ? kickFace(run, segment) - run.details.wangban : 0;
}

// Where the wall is free round an outside corner or goes straight on, or a gap follows.
bool isEndOfRow(const KitchenCabinet& run, size_t corner, size_t neighbour) {
    if (!hasDepth(run, neighbour))
        return !isInsideCorner(run, corner) || isSlightBend(run, corner);
    const CabinetCell* cell =
        cellAtCorner(run, corner, neighbour, run.details.tjbIndent + run.details.wangban);
    return cell && !hasPlinth(run, *cell);
}

// The places along the wall where a kick board ends before a corner, or starts after it.
double kickPlaceAt(const KitchenCabinet& run, size_t corner, bool atStart) {
    const size_t segment = corner + atStart, other = corner + !atStart;
    const auto place = [&](double fromWall, double fromOther) {
        return wallOf(run, segment).placeOf(cornerPointFrom(run, corner, segment, fromWall, fromOther));
    };
    const double backs = place(kickBack(run, segment), kickBack(run, other)),
                 faces = place(kickFace(run, segment), kickFace(run, other));
    if (!hasDepth(run, other)) // a free wall
        return atStart ? std::max(backs, faces) : std::min(backs, faces);
    const Joint joint = jointOf(wallOf(run, corner), wallOf(run, corner + 1), run.details.wangban);
    return atStart ? backs + joint.before : backs - joint.after;
}

// Unless the cells stop short of the corner.
double kickEndBefore(const KitchenCabinet& run, size_t corner, double cellsEnd, double frontEnd) {
    const double end = kickPlaceAt(run, corner, false);
    if (finishOf(run, corner) == Corner::EarlierRunsThrough)
        return std::min(end, cellsEnd + doorClearance(run) + run.details.tjbIndent);
    return end - std::max(0.0, frontEnd - cellsEnd);
}

} // namespace

double highestWorktop(const KitchenCabinet& run, const CabinetCell& cell) {
    // Nobody works on anything higher, whatever hangs above it. Wall cabinets that hang too low to work under
    // stand on the worktop.
    constexpr double kUsualUnderside = 1530, kLowestUnderside = 1000;
    double highest = kUsualUnderside;
    for (const CabinetCell& hanging : run.wallCabinets) {
        if (hanging.elevation > kLowestUnderside && hanging.elevation < highest &&
            floorOf(cell, doorClearance(run)).intersects(floorOf(hanging)))
            highest = hanging.elevation;
    }
    return highest + kSameHeight;
}

bool isUnderWorktop(const KitchenCabinet& run, const CabinetCell& cell) {
    const auto isTall = [&run](const CabinetCell& any) {
        return any.elevation + any.height + run.details.dingban > highestWorktop(run, any);
    };
    if (run.kind != KitchenCabinet::Ground || isTall(cell))
        return false;
    if (cell.kind != CabinetCell::Empty)
        return true;
    // The nearest cabinets on both sides that carry a worktop, also round corners.
    std::optional<double> before, after;
    bool isBehind = false;
    for (size_t segment = 0; segment < run.depths.size(); ++segment) {
        for (const CabinetCell* other : cellsOn(run, segment)) {
            isBehind |= *other == cell; // which may be of another copy of the run
            if (!isBuilt(*other) || isTall(*other))
                continue;
            if (!isBehind)
                before = other->height;
            else if (!after)
                after = other->height;
        }
    }
    return (!before && !after) ||
           cell.height <= std::max(before.value_or(0), after.value_or(0)) + kSameHeight;
}

std::vector<CellFront> closedFronts(const KitchenCabinet& run) {
    std::vector<CellFront> fronts(run.cells.size());
    for (size_t corner = 0; corner < run.corners.size(); ++corner) {
        for (const bool atStart : {false, true})
            closeFronts(run, corner, atStart, fronts);
    }
    return fronts;
}

std::vector<StripLine> kickLines(const GroundKitchenCabinet& run) {
    const CabBoardDetail& details = run.details;
    const std::vector<CabSegmentData> segments = ComputeSegmentGeometry(run);
    std::vector<StripLine> lines;
    const auto addPlinth = [&](size_t i, const std::vector<const CabinetCell*>& cells) {
        const WallLine wall = wallOf(run, i);
        const auto at = [&](double place, double fromWall) {
            return raisedTo(wall.start + wall.along() * place + wall.toRoom() * fromWall, details.tjbToG);
        };
        const std::vector<const CabinetCell*> all = cellsOn(run, i);
        const double back = kickBack(run, i), cellsStart = wall.placeOf(cells.front()->origin),
                     cellsEnd = wall.placeOf(cells.back()->widthPoint);
        // At an open end the kick board stands back from the side, and another leads to the wall.
        const bool startIsOpen =
            i == 0 || isEndOfRow(run, i - 1, i - 1) ||
            (cells.front() != all.front() && cellsStart + details.tjbIndent > kickPlaceAt(run, i - 1, true));
        const bool endIsOpen =
            isLastSegment(run, i) || isEndOfRow(run, i, i + 1) ||
            (cells.back() != all.back() && cellsEnd - details.tjbIndent < kickPlaceAt(run, i, false));
        const double start = startIsOpen ? cellsStart + details.tjbIndent : kickPlaceAt(run, i - 1, true);
        const double end = endIsOpen ? cellsEnd - details.tjbIndent
                                     : kickEndBefore(run, i, cellsEnd, wall.placeOf(segments[i].frontEnd));
        if (back <= 0 || end <= start)
            return;
        if (startIsOpen)
            lines.push_back({at(start, back), at(start, 0)});
        if (endIsOpen && (!startIsOpen || end - start >= 2 * details.wangban)) // else one is enough
            lines.push_back({at(end - details.wangban, back), at(end - details.wangban, 0)});
        lines.push_back({at(start, back), at(end, back)});
    };
    for (size_t i = 0; i < segments.size(); ++i) {
        for (const auto& cells : plinthsOn(run, i))
            addPlinth(i, cells);
    }
    return lines;
}
