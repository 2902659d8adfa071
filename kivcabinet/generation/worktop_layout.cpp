// The worktop of a ground run and the backsplash on it.

#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivcabinet/generation/corners.h"
#include "kivcabinet/generation/run_layout.h"

namespace {

constexpr double kRounding = 1e-6;

using Cut = std::vector<AcGePoint3d>; // an end of a piece

// How the worktop of a segment ends at a corner.
struct CornerEnd {
    Cut cut;
    bool atWall = false;                // it needs a backsplash there too
    std::optional<WorktopPiece> corner; // behind the cut, in an empty corner
};
using CornerEnds = std::pair<CornerEnd, CornerEnd>; // of the earlier segment, and of the later one

struct SegmentWorktop {
    std::vector<WorktopPiece> pieces;
    bool startsAtWall = false, endsAtWall = false;
};

bool isStep(const CabinetCell& a, const CabinetCell& b) {
    return std::abs(a.height - b.height) > kSameHeight;
}

// The floor that the doors of a cell need when they open.
QPolygonF floorOfDoors(const CabinetCell& cell, const CellFront& front) {
    CabinetCell opening = cell;
    const AcGeVector3d closed = (cell.widthPoint - cell.origin).normal() * std::max(front.left.length, 0.0);
    opening.origin += closed;
    opening.depthPoint += closed;
    opening.width -= std::max(front.left.length, 0.0) + std::max(front.right.length, 0.0);
    opening.depth = 0;
    if (opening.width <= 0 || !isBuilt(cell) ||
        (cell.doorStyle == CabinetCell::NoDoor && !cell.isLibraryUnit()))
        return {};
    return floorOf(opening, 0, cell.doorStyle == CabinetCell::TwoDoors ? opening.width / 2 : opening.width);
}

class WorktopLayout {
public:
    explicit WorktopLayout(const GroundKitchenCabinet& run)
        : run(run), hasSteps(std::ranges::adjacent_find(run.cells, isStep) != run.cells.end()),
          overhangs(run.depths.size(), run.topOverhang) {
        for (size_t corner = 0; corner < run.corners.size(); ++corner) {
            for (const size_t segment : {corner, corner + 1}) {
                if (run.topOverhang > roomAt(corner) && meetsHigherCabinet(corner, segment))
                    overhangs[segment] = std::min(overhangs[segment], roomAt(corner));
            }
        }
    }

    SegmentWorktop worktopOf(size_t segment) const;

private:
    // What the cabinets leave free between the fronts of the two segments.
    double roomAt(size_t corner) const {
        return isSquareCorner(run, corner) ? doorClearance(run) : run.details.SpaceInSegs;
    }
    // The last cell before the corner, or the first one behind it.
    const CabinetCell* cellBeside(size_t corner, size_t segment) const {
        const std::vector<const CabinetCell*> cells = cellsOn(run, segment);
        return cells.empty() ? nullptr : segment == corner ? cells.back() : cells.front();
    }
    // How much higher the cabinets round the corner are than those of this segment.
    double riseFrom(size_t corner, size_t segment) const;
    bool isLevelAt(size_t corner) const;
    // A worktop that runs through a wide corner would reach far over the cabinets of the other.
    bool isWide(size_t corner) const {
        constexpr double kWide = 0.5;
        return isInsideCorner(run, corner) && cosineAt(run, corner) > kWide;
    }
    bool runsThrough(size_t corner, size_t segment) const {
        return finishOf(run, corner) ==
               (segment == corner ? Corner::EarlierRunsThrough : Corner::LaterRunsThrough);
    }
    QPolygonF floorBelowWorktop(size_t corner, size_t segment, const CabinetCell& cell) const;
    bool meetsHigherCabinet(size_t corner, size_t segment) const;
    // How far from the wall the worktop's edge lies. A free wall has none.
    double edgeOf(size_t segment) const {
        return hasDepth(run, segment) ? run.depths[segment] + overhangs[segment] : 0;
    }
    // How far from the wall of a segment the worktop of another height ends that comes round the corner. It
    // may not cut into the doors, and far enough below the other one it covers its own cabinets.
    double stopBefore(size_t corner, size_t segment) const {
        const double overhang = riseFrom(corner, segment) > -run.details.dingban
                                    ? overhangs[segment]
                                    : std::min(overhangs[segment], roomAt(corner));
        return run.depths[segment] + std::max(overhang, run.details.menban);
    }
    // A higher piece overhangs the lower one beside it, if it can.
    double overhangAbove(double rise) const {
        return std::abs(rise) < run.details.dingban ? 0 : run.topOverhang;
    }

    Cut squareCut(size_t segment, double place) const {
        const WallLine wall = wallOf(run, segment);
        const AcGePoint3d back = wall.start + wall.along() * place;
        return {back + wall.toRoom() * edgeOf(segment), back};
    }
    // Square, and nowhere beyond these points. The earlier segment ends at the corner, the later one starts.
    Cut squareCutBefore(size_t corner, size_t segment, std::initializer_list<AcGePoint3d> points) const {
        const WallLine wall = wallOf(run, segment);
        const auto [first, last] =
            std::ranges::minmax(points, {}, [&](const AcGePoint3d& point) { return wall.placeOf(point); });
        return squareCut(segment, wall.placeOf(segment == corner ? first : last));
    }
    Cut endOfCabinets(size_t corner, size_t segment) const {
        return squareCutBefore(corner, segment, {frontAtCorner(run, corner, segment)});
    }

    // Where the worktop's edge meets the side of the other segment's.
    AcGePoint3d sideMeets(size_t segment, const Cut& side) const {
        return wallOf(run, segment)
            .inFront(edgeOf(segment))
            .meet({side.back(), side.front()})
            .value_or(side.front());
    }

    double overhangAt(size_t corner, const CabinetCell& cell, double over) const;
    CornerEnds endsAtCorner(size_t corner) const;
    bool standsOut(size_t corner, size_t deeper) const;
    CornerEnds endsBeside(size_t corner, size_t deeper) const;
    CornerEnds endsWhereOneRunsThrough(size_t corner, size_t through) const;
    CornerEnds endsAtStep(size_t corner) const;
    CornerEnd lowerEndAtStep(size_t corner, size_t lower) const;

    const GroundKitchenCabinet& run;
    const bool hasSteps;
    std::vector<double> overhangs; // of the segments
};

double WorktopLayout::riseFrom(size_t corner, size_t segment) const {
    const std::vector<const CabinetCell*> before = cellsOn(run, corner), after = cellsOn(run, corner + 1);
    const double rise = before.empty() || after.empty() ? 0 : after.front()->height - before.back()->height;
    return segment == corner ? rise : -rise;
}

bool WorktopLayout::isLevelAt(size_t corner) const {
    // The last cell may be a narrow one behind the corner.
    const CabinetCell *before = cellAtCorner(run, corner, corner),
                      *after = cellAtCorner(run, corner, corner + 1);
    return std::abs(riseFrom(corner, corner)) <= kSameHeight &&
           (!before || !after || !isStep(*before, *after));
}

// The floor below the worktop on a cell, as deep as that should be. Beside the corner it goes on.
QPolygonF WorktopLayout::floorBelowWorktop(size_t corner, size_t segment, const CabinetCell& cell) const {
    const bool isEarlier = segment == corner;
    const std::vector<const CabinetCell*> cells = cellsOn(run, segment);
    if (&cell != (isEarlier ? cells.back() : cells.front()))
        return floorOf(cell, 0, run.topOverhang);
    const AcGePoint3d end = runsThrough(corner, segment)
                                ? frontAtCorner(run, corner, segment)
                                : cornerPointFrom(run, corner, segment, run.depths[segment] + run.topOverhang,
                                                  run.depths[isEarlier ? corner + 1 : corner]);
    const double beside =
        distanceFromCorner(run, corner, segment, isEarlier ? cell.widthPoint : cell.origin) -
        distanceFromCorner(run, corner, segment, end);
    return floorOf(cell, std::max(0.0, beside), run.topOverhang);
}

// Whether the worktop of a segment, as deep as it should be, would meet a higher cabinet round the corner, or
// its doors when they open.
bool WorktopLayout::meetsHigherCabinet(size_t corner, size_t segment) const {
    const size_t other = segment == corner ? corner + 1 : corner;
    const double rise = riseFrom(corner, segment), thickness = run.details.dingban;
    // If the other's worktop doesn't end at this one's edge, that is in the way, too.
    const bool isJoined =
        isLevelAt(corner) || (!isWide(corner) && std::abs(rise) > kSameHeight && rise > -thickness);
    const std::vector<CellFront> fronts = closedFronts(run);
    const CabinetCell* beside = cellBeside(corner, other);
    const bool isEmpty = isSquareCorner(run, corner) && isInsideCorner(run, corner) &&
                         cornerKind(run, corner) == Corner::LeftEmpty;
    const auto meets = [&](const CabinetCell& cell, const QPolygonF& floor, const CabinetCell& any) {
        // In an empty corner it may reach past a lower cabinet to the next one.
        const bool passesOther =
            runsThrough(corner, segment) || (isEmpty && any.height > beside->height + kSameHeight);
        if (any.height > cell.height + kSameHeight &&
            ((passesOther && floor.intersects(floorOf(any))) ||
             floor.intersects(floorOfDoors(any, fronts[&any - run.cells.data()]))))
            return true;
        return passesOther && !isJoined && any.height > cell.height - thickness && isUnderWorktop(run, any) &&
               floor.intersects(floorBelowWorktop(corner, other, any));
    };
    for (const CabinetCell* cell : cellsOn(run, segment)) {
        if (!isUnderWorktop(run, *cell))
            continue;
        const QPolygonF floor = floorBelowWorktop(corner, segment, *cell);
        if (std::ranges::any_of(cellsOn(run, other),
                                [&](const CabinetCell* any) { return meets(*cell, floor, *any); }))
            return true;
    }
    return false;
}

// The worktop that runs through reaches the crossing wall, and the other butts against its front edge. Of
// different height, they also go round the cabinets that give way.
CornerEnds WorktopLayout::endsWhereOneRunsThrough(size_t corner, size_t through) const {
    const bool isEarlier = through == corner, inside = isInsideCorner(run, corner),
               isLevel = isLevelAt(corner);
    const double rise = riseFrom(corner, through);
    const size_t other = isEarlier ? corner + 1 : corner;
    const auto at = [&](double fromThrough, double fromOther) {
        return cornerPointFrom(run, corner, through, fromThrough, fromOther);
    };
    const double stop = isLevel ? edgeOf(through) : stopBefore(corner, through);
    Cut reaching{at(edgeOf(through), 0), at(0, 0)}, butting{at(stop, edgeOf(other)), at(stop, 0)};
    if (!isLevel && !inside) // its backsplash may not reach into the cabinets round the corner
        reaching = endOfCabinets(corner, through);

    const bool coversOther = isLevel || (rise <= 0 && rise > -run.details.dingban);
    if (inside && !coversOther) {
        const std::vector<const CabinetCell*> cells = cellsOn(run, other);
        const AcGePoint3d cabinet = isEarlier ? cells.front()->origin : cells.back()->widthPoint;
        const WallLine side{cabinet, cabinet - wallOf(run, other).toRoom() * run.depths[other]},
            edge = wallOf(run, through).inFront(stop);
        if ((side.end - edge.start).dotProduct(edge.toRoom()) < 0) {
            const AcGePoint3d meeting = edge.meet(side).value_or(side.end);
            if (rise > 0)
                reaching = {meeting, side.end, at(0, 0)};
            butting = {butting.front(), meeting, side.end};
        }
    }
    return isEarlier ? CornerEnds{{reaching, inside}, {butting}} : CornerEnds{{butting}, {reaching, inside}};
}

CornerEnds WorktopLayout::endsAtCorner(size_t corner) const {
    const double earlier = edgeOf(corner), later = edgeOf(corner + 1);
    const auto at = [&](double a, double b) { return cornerPoint(run, corner, a, b); };
    const bool isLevel = isLevelAt(corner), inside = isInsideCorner(run, corner);
    const Corner::Kind kind = hasSteps ? cornerKind(run, corner) : finishOf(run, corner);
    if (kind != Corner::LeftEmpty && !isWide(corner))
        return endsWhereOneRunsThrough(corner, kind == Corner::EarlierRunsThrough ? corner : corner + 1);
    if (kind != Corner::LeftEmpty && !isLevel && !isSlightBend(run, corner))
        return {{endOfCabinets(corner, corner)}, {endOfCabinets(corner, corner + 1)}};
    const bool besideFreeWall = earlier <= 0 || later <= 0;
    if (besideFreeWall && (!inside || isSlightBend(run, corner)))
        return {{squareCutBefore(corner, corner, {at(0, 0)})}, {squareCut(corner + 1, 0)}};
    if (!besideFreeWall && !isLevel)
        return endsAtStep(corner);
    const size_t deeper = earlier > later ? corner : corner + 1;
    if (!besideFreeWall && standsOut(corner, deeper))
        return endsBeside(corner, deeper);
    const Cut mitre{at(earlier, later), at(0, 0)};
    return {{mitre, besideFreeWall}, {mitre, besideFreeWall}};
}

// Whether the deeper row's end stands out beyond the other worktop, so that a mitre would leave it bare or,
// at a slight bend, would lead far along the rows.
bool WorktopLayout::standsOut(size_t corner, size_t deeper) const {
    const double edge = edgeOf(deeper == corner ? corner + 1 : corner);
    return standsOutAtBend(run, corner, edgeOf(deeper), edge) ||
           (!isInsideCorner(run, corner) && run.depths[deeper] * cosineAt(run, corner) > edge);
}

// The deeper worktop ends at the corner, and the other one at its side.
CornerEnds WorktopLayout::endsBeside(size_t corner, size_t deeper) const {
    const bool isEarlier = deeper == corner;
    const size_t other = isEarlier ? corner + 1 : corner;
    const WallLine wall = wallOf(run, deeper);
    const Cut side = squareCut(deeper, isEarlier ? wall.placeOf(wall.end) : 0);
    const Cut beside{sideMeets(other, side), side.back()};
    return isEarlier ? CornerEnds{{side}, {beside}} : CornerEnds{{beside}, {side}};
}

// The lower worktop covers an empty corner and ends at the higher cabinet.
CornerEnds WorktopLayout::endsAtStep(size_t corner) const {
    const double rise = riseFrom(corner, corner),
                 over = isInsideCorner(run, corner) ? overhangAbove(rise) : 0;
    const auto higherEnd = [&](size_t segment, double way) {
        constexpr double kUneven = 1; // no wall is so straight
        const size_t other = segment == corner ? corner + 1 : corner;
        const AcGePoint3d rowEnd = rowEndAtCorner(run, corner, segment);
        const Cut cut = squareCut(segment, wallOf(run, segment).placeOf(rowEnd) + way);
        const auto distance = [&](const AcGePoint3d& point) {
            return distanceFromCorner(run, corner, segment, point);
        };
        // At a wide corner it would overhang into the wall.
        const AcGePoint3d atWall = wallOf(run, other).meet({cut.back(), cut.front()}).value_or(cut.back());
        if (distance(cut.back()) < -kUneven && atWall.distanceTo(cut.back()) > kUneven)
            return CornerEnd{{cut.front(), atWall, cornerPoint(run, corner, 0, 0)}};
        // In a sharp one the lower cabinets stand below its edge.
        const AcGePoint3d edge = cornerPointFrom(run, corner, segment, edgeOf(segment), run.depths[other]);
        if (over <= 0 && isInsideCorner(run, corner) && cosineAt(run, corner) < 0 &&
            distance(edge) > distance(rowEnd) + kUneven)
            return CornerEnd{{edge, rowEnd, cut.back()}};
        return CornerEnd{cut};
    };
    if (rise > 0)
        return {lowerEndAtStep(corner, corner), higherEnd(corner + 1, -over)};
    return {higherEnd(corner, over), lowerEndAtStep(corner, corner + 1)};
}

CornerEnd WorktopLayout::lowerEndAtStep(size_t corner, size_t lower) const {
    const bool isEarlier = lower == corner;
    const size_t higher = isEarlier ? corner + 1 : corner;
    const AcGePoint3d ownFront = rowEndAtCorner(run, corner, lower),
                      higherFront = rowEndAtCorner(run, corner, higher);
    const double stop = stopBefore(corner, higher);
    const auto at = [&](double fromLower, double fromHigher) {
        return cornerPointFrom(run, corner, lower, fromLower, fromHigher);
    };
    const WallLine wall = wallOf(run, lower);
    const AcGeVector3d toRoom = wallOf(run, higher).toRoom();
    const AcGePoint3d edge = at(edgeOf(lower), stop), foot = higherFront - toRoom * run.depths[higher],
                      beforeHigher = foot + toRoom * stop;
    const auto withCorner = [&](const Cut& cut, const AcGePoint3d& front, const AcGePoint3d& end) {
        const Cut inner{front, cut.back()}, outer{end, at(0, 0)};
        return CornerEnd{cut, true, isEarlier ? WorktopPiece{inner, outer} : WorktopPiece{outer, inner}};
    };
    if (isSquareCorner(run, corner)) {
        const Cut cut = squareCutBefore(corner, lower, {edge, at(0, stop)});
        if (!isInsideCorner(run, corner))
            return {cut};
        // Behind the cut it is as deep as the higher cabinet's side leaves room.
        const double depth = std::min(run.depths[lower], (foot - wall.start).dotProduct(wall.toRoom()));
        return withCorner(cut, cut.back() + wall.toRoom() * depth, at(depth, 0));
    }
    if (isSlightBend(run, corner) && isInsideCorner(run, corner)) {
        const double over =
            isUnderWorktop(run, *cellBeside(corner, higher)) ? overhangAbove(riseFrom(corner, lower)) : 0;
        const bool atWall = distanceFromCorner(run, corner, higher, foot) > over + run.details.wangban;
        // The backsplash ends there.
        const AcGeVector3d splash = wall.toRoom() * run.details.wangban;
        const AcGePoint3d side = wall.inFront(run.details.wangban).meet({higherFront, foot}).value_or(foot),
                          back = distanceFromCorner(run, corner, lower, side) > 0 ? side - splash : at(0, 0);
        if (standsOutAtBend(run, corner, run.depths[lower], run.depths[higher]))
            return {{endOfCabinets(corner, lower).front(), beforeHigher, foot, back}, atWall};
        return {{sideMeets(lower, {higherFront, foot}), foot, back}, atWall};
    }
    if (isInsideCorner(run, corner))
        return withCorner(
            {edge, at(run.depths[lower], stop), ownFront, ownFront - wall.toRoom() * run.depths[lower]},
            ownFront, foot);
    // Round an outside corner the edges may cross far from it.
    return {squareCutBefore(corner, lower, {ownFront, beforeHigher})};
}

// How far the worktop on a cell may reach over a lower one before the corner: not into that of its own height
// which does so from the other side.
double WorktopLayout::overhangAt(size_t corner, const CabinetCell& cell, double over) const {
    if (corner >= run.corners.size() || !isInsideCorner(run, corner))
        return over;
    const size_t segment = cell.segment, other = segment == corner ? corner + 1 : corner;
    const CabinetCell* round = cellBeside(corner, other);
    if (!round || !isUnderWorktop(run, *round) ||
        std::abs(round->height - cell.height) >= run.details.dingban)
        return over;
    const CornerEnds ends = endsAtCorner(corner);
    const AcGePoint3d end = (other == corner ? ends.first : ends.second).cut.front();
    const WallLine wall = wallOf(run, segment);
    if ((end - wall.start).dotProduct(wall.toRoom()) > edgeOf(segment) - kRounding)
        return over;
    const double room =
        distanceFromCorner(run, corner, segment, segment == corner ? cell.widthPoint : cell.origin) -
        distanceFromCorner(run, corner, segment, end);
    return std::clamp(room, 0.0, over);
}

SegmentWorktop WorktopLayout::worktopOf(size_t segment) const {
    const std::vector<const CabinetCell*> cells = cellsOn(run, segment);
    if (cells.empty() || !hasDepth(run, segment))
        return {};
    const WallLine wall = wallOf(run, segment);
    const CornerEnd first =
        segment > 0 ? endsAtCorner(segment - 1).second : CornerEnd{squareCut(0, -run.topOverhang)};
    // At a free end the last cabinet may stand out.
    const double wallEnd = std::max(wall.placeOf(wall.end), wall.placeOf(cells.back()->widthPoint));
    const CornerEnd last =
        isLastSegment(run, segment) ? CornerEnd{squareCut(segment, wallEnd)} : endsAtCorner(segment).first;
    // A step in the height may not cross the joints at the corners.
    const double from = std::max(wall.placeOf(first.cut.front()), wall.placeOf(first.cut.back()));
    const double to = std::min(wall.placeOf(last.cut.front()), wall.placeOf(last.cut.back()));
    const auto stepAt = [&](double place) { return squareCut(segment, std::min(std::max(place, from), to)); };

    const auto isCovered = [this](const CabinetCell* cell) { return isUnderWorktop(run, *cell); };
    SegmentWorktop worktop{
        {}, first.atWall && isCovered(cells.front()), last.atWall && isCovered(cells.back())};
    const auto addPiece = [&](const CabinetCell& below, WorktopPiece piece) {
        if (piece.length() <= kRounding || !isCovered(&below))
            return;
        for (Cut* cut : {&piece.start, &piece.end})
            for (AcGePoint3d& point : *cut)
                point.z = run.footHeight + below.height;
        worktop.pieces.push_back(piece);
    };
    if (first.corner)
        addPiece(*cells.front(), *first.corner);
    Cut start = first.cut;
    for (size_t i = 0; i + 1 < cells.size(); ++i) {
        if (!isStep(*cells[i], *cells[i + 1]))
            continue;
        const double rise = cells[i + 1]->height - cells[i]->height;
        const double over = isCovered(cells[i]) && isCovered(cells[i + 1]) ? overhangAbove(rise) : 0;
        const double joint = wall.placeOf(cells[i]->widthPoint);
        addPiece(*cells[i], {start, stepAt(rise < 0 ? joint + overhangAt(segment, *cells[i], over) : joint)});
        start = stepAt(rise < 0 ? joint : joint - overhangAt(segment - 1, *cells[i + 1], over));
    }
    addPiece(*cells.back(), {start, last.cut});
    if (last.corner)
        addPiece(*cells.back(), *last.corner);
    return worktop;
}

// Where a higher worktop reaches over a lower backsplash, that gives way.
void makeRoomForOverhang(const CabBoardDetail& details, StripLine& before, StripLine& line) {
    const double overlap = before.placeOf(before.end) - before.placeOf(line.start);
    if (before.along().dotProduct(line.along()) < 1 - kRounding || overlap <= 0)
        return;
    const double rise = line.start.z - before.start.z;
    if (std::abs(rise) >= details.swbHeight + details.dingban)
        return;
    if (rise > 0)
        before.end -= before.along() * overlap;
    else
        line.start += line.along() * overlap;
}

void addBacksplash(const CabBoardDetail& details, const AcGePoint3d& from, const AcGePoint3d& to,
                   bool goesRound, std::vector<StripLine>& lines) {
    const AcGeVector3d up{0, 0, details.dingban};
    StripLine line{from + up, to + up};
    Joint joint;
    if (!lines.empty() && kiv_Point3dTo2d(lines.back().end).distanceTo(kiv_Point3dTo2d(from)) < 1)
        joint = jointOf(lines.back(), line, details.wangban);
    if (joint.after < 0 && (!goesRound || std::abs(lines.back().end.z - line.start.z) > kSameHeight))
        joint.after = 0; // beyond the corner stands a higher cabinet
    if (from.distanceTo(to) <= std::max(joint.after, 0.0) + kRounding)
        return;
    line.start += line.along() * joint.after;
    if (!lines.empty()) {
        lines.back().end -= lines.back().along() * joint.before;
        makeRoomForOverhang(details, lines.back(), line);
    }
    lines.push_back(line);
}

// Round an outside corner the worktop goes on without the wall.
AcGePoint3d nearestOnWall(const GroundKitchenCabinet& run, size_t segment, const AcGePoint3d& point) {
    const WallLine wall = wallOf(run, segment);
    const double place = wall.placeOf(point),
                 nearest = isLastSegment(run, segment) ? place : std::min(place, wall.placeOf(wall.end));
    return point + wall.along() * ((segment > 0 ? std::max(nearest, 0.0) : nearest) - place);
}

} // namespace

std::vector<AcGePoint3d> WorktopPiece::outline() const {
    std::vector<AcGePoint3d> points{start.front()};
    points.insert(points.end(), end.begin(), end.end());
    points.insert(points.end(), start.rbegin(), start.rend() - 1);
    return points;
}

bool WorktopPiece::isRectangle() const {
    return std::ranges::all_of(std::array{start, end}, [&](const Cut& cut) {
        return cut.size() == 2 && (cut[1] - cut[0]).isPerpendicularTo(along(), {kRounding, kRounding});
    });
}

Worktop layOutWorktop(const GroundKitchenCabinet& run) {
    Worktop worktop;
    const WorktopLayout layout(run);
    bool goesRound = false; // a worktop covers the last cabinet before the corner
    const auto backsplash = [&](const AcGePoint3d& from, const AcGePoint3d& to) {
        addBacksplash(run.details, from, to, goesRound, worktop.backsplash);
    };
    for (size_t i = 0; i < run.depths.size(); ++i) {
        const auto [pieces, startsAtWall, endsAtWall] = layout.worktopOf(i);
        if (pieces.empty())
            continue;
        goesRound = i > 0 && !cellsOn(run, i - 1).empty() && isUnderWorktop(run, *cellsOn(run, i - 1).back());
        if (startsAtWall)
            backsplash(pieces.front().start.end()[-2], pieces.front().start.back());
        for (const WorktopPiece& piece : pieces) {
            worktop.pieces.push_back(piece);
            backsplash(nearestOnWall(run, i, piece.start.back()), nearestOnWall(run, i, piece.end.back()));
        }
        if (endsAtWall)
            backsplash(pieces.back().end.back(), pieces.back().end.end()[-2]);
    }
    return worktop;
}
