// The worktop of a ground run and the backsplash on it.

#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivcabinet/generation/corners.h"
#include "kivcabinet/generation/run_layout.h"

namespace {

constexpr double kRounding = 1e-6;

// An end of a piece.
struct Cut {
    AcGePoint3d front, back;
    std::vector<AcGePoint3d> between = {}; // where it goes round cabinets
};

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

class WorktopLayout {
public:
    explicit WorktopLayout(const GroundKitchenCabinet& run)
        : run(run), hasSteps(std::ranges::adjacent_find(run.cells, isStep) != run.cells.end()),
          overhangs(run.depths.size(), run.topOverhang) {
        for (size_t corner = 0; corner < run.corners.size(); ++corner) {
            const double room = isSquareCorner(run, corner) ? doorClearance(run) : run.details.SpaceInSegs;
            if (run.topOverhang <= room || !meetsHigherCabinet(corner))
                continue;
            // Behind a tall cabinet it is free again.
            const CabinetCell &before = *cellsOn(run, corner).back(),
                              &after = *cellsOn(run, corner + 1).front();
            if (isUnderWorktop(run, before) || isUnderWorktop(run, *cellAtCorner(run, corner, corner)))
                overhangs[corner] = room;
            if (isUnderWorktop(run, after) || isUnderWorktop(run, *cellAtCorner(run, corner, corner + 1)))
                overhangs[corner + 1] = room;
        }
    }

    SegmentWorktop worktopOf(size_t segment) const;

private:
    bool meetsHigherCabinet(size_t corner) const;
    // How far from the wall the worktop's edge lies. A free wall has none.
    double edgeOf(size_t segment) const {
        return hasDepth(run, segment) ? run.depths[segment] + overhangs[segment] : 0;
    }
    // Where the worktop of another height ends before a segment. It may not cut into the doors.
    double stopBefore(size_t corner, size_t segment) const {
        const std::vector<const CabinetCell*> cells = cellsOn(run, segment);
        double overhang = overhangs[segment];
        if (!isUnderWorktop(run, segment == corner ? *cells.back() : *cells.front()))
            overhang = std::min(overhang, doorClearance(run));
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

    CornerEnds endsAtCorner(size_t corner) const;
    CornerEnds endsWhereOneRunsThrough(size_t corner, size_t through, bool isLevel, double rise) const;
    CornerEnds endsAtStep(size_t corner, double rise) const;
    CornerEnd lowerEndAtStep(size_t corner, size_t lower, const AcGePoint3d& ownFront,
                             const AcGePoint3d& higherFront) const;

    const GroundKitchenCabinet& run;
    const bool hasSteps;
    std::vector<double> overhangs; // of the segments
};

// Whether a worktop as deep as it should be would meet a higher cabinet round the corner, or its doors when
// they open.
bool WorktopLayout::meetsHigherCabinet(size_t corner) const {
    const std::vector<CabSegmentData> segments = ComputeSegmentGeometry(run);
    const auto meets = [&](size_t segment, size_t other) {
        const std::vector<const CabinetCell*> cells = cellsOn(run, segment);
        double unused = segments[segment].frontStart.distanceTo(segments[segment].frontEnd);
        for (const CabinetCell* cell : cells)
            unused -= cell->width; // a worktop lies there, too
        for (const CabinetCell* cell : cells) {
            const QPolygonF covered = floorOf(*cell, std::max(unused, run.topOverhang), run.topOverhang);
            for (const CabinetCell* higher : cellsOn(run, other)) {
                const double door =
                    higher->doorStyle == CabinetCell::TwoDoors ? higher->width / 2 : higher->width;
                if (higher->height > cell->height + kSameHeight && isBuilt(*higher) &&
                    covered.intersects(floorOf(*higher, 0, door)))
                    return true;
            }
        }
        return false;
    };
    return meets(corner, corner + 1) || meets(corner + 1, corner);
}

// The worktop that runs through reaches the crossing wall, and the other butts against its front edge. Of
// different height, they also go round the cabinets that give way. `rise` leads to those.
CornerEnds WorktopLayout::endsWhereOneRunsThrough(size_t corner, size_t through, bool isLevel,
                                                  double rise) const {
    const bool isEarlier = through == corner, inside = isInsideCorner(run, corner);
    const size_t other = isEarlier ? corner + 1 : corner;
    const auto at = [&](double fromThrough, double fromOther) {
        return cornerPointFrom(run, corner, through, fromThrough, fromOther);
    };
    const double stop = isLevel ? edgeOf(through) : stopBefore(corner, through);
    Cut reaching{at(edgeOf(through), 0), at(0, 0)}, butting{at(stop, edgeOf(other)), at(stop, 0)};
    if (!isLevel && !inside) // its backsplash may not reach into the cabinets round the corner
        reaching = endOfCabinets(corner, through);

    const AcGePoint3d cabinet = frontAtCorner(run, corner, other);
    const WallLine side{cabinet, cabinet - wallOf(run, other).toRoom() * run.depths[other]},
        edge = wallOf(run, through).inFront(stop);
    const bool coversOther = isLevel || (rise <= 0 && rise > -run.details.dingban);
    if (inside && !coversOther && (side.end - edge.start).dotProduct(edge.toRoom()) < 0) {
        const AcGePoint3d meeting = edge.meet(side).value_or(side.end);
        if (rise > 0)
            reaching = {meeting, at(0, 0), {side.end}};
        butting = {butting.front, side.end, {meeting}};
    }
    return isEarlier ? CornerEnds{{reaching, inside}, {butting}} : CornerEnds{{butting}, {reaching, inside}};
}

CornerEnds WorktopLayout::endsAtCorner(size_t corner) const {
    const double earlier = edgeOf(corner), later = edgeOf(corner + 1);
    const auto at = [&](double a, double b) { return cornerPoint(run, corner, a, b); };
    const std::vector<const CabinetCell*> before = cellsOn(run, corner), after = cellsOn(run, corner + 1);
    const double rise = before.empty() || after.empty() ? 0 : after.front()->height - before.back()->height;
    // The last cell may be a narrow one behind the corner.
    const bool isLevel = std::abs(rise) <= kSameHeight && (before.empty() || after.empty() ||
                                                           !isStep(*cellAtCorner(run, corner, corner),
                                                                   *cellAtCorner(run, corner, corner + 1)));
    const bool inside = isInsideCorner(run, corner);
    // In a wide corner a worktop that runs through would reach far over the cabinets of the other.
    constexpr double kWide = 0.5;
    const bool isWide =
        inside && wallOf(run, corner).along().dotProduct(wallOf(run, corner + 1).along()) > kWide;
    const Corner::Kind kind = hasSteps ? cornerKind(run, corner) : finishOf(run, corner);
    if (kind != Corner::LeftEmpty && !isWide) {
        return kind == Corner::EarlierRunsThrough
                   ? endsWhereOneRunsThrough(corner, corner, isLevel, rise)
                   : endsWhereOneRunsThrough(corner, corner + 1, isLevel, -rise);
    }
    if (kind != Corner::LeftEmpty && !isLevel)
        return {{endOfCabinets(corner, corner)}, {endOfCabinets(corner, corner + 1)}};
    const bool besideFreeWall = earlier <= 0 || later <= 0;
    if (besideFreeWall && !inside)
        return {{squareCutBefore(corner, corner, {at(0, 0)})}, {squareCut(corner + 1, 0)}};
    if (!besideFreeWall && !isLevel)
        return endsAtStep(corner, rise);
    const Cut mitre{at(earlier, later), at(0, 0)};
    return {{mitre, besideFreeWall}, {mitre, besideFreeWall}};
}

// The lower worktop covers an empty corner and ends at the higher cabinet.
CornerEnds WorktopLayout::endsAtStep(size_t corner, double rise) const {
    const std::vector<CabSegmentData> segments = ComputeSegmentGeometry(run);
    const double over = isInsideCorner(run, corner) ? overhangAbove(rise) : 0;
    const auto higherEnd = [&](size_t segment, const AcGePoint3d& cabinet, double way) {
        return CornerEnd{squareCut(segment, wallOf(run, segment).placeOf(cabinet) + way)};
    };
    AcGePoint3d end = segments[corner].frontEnd;
    const AcGePoint3d start = segments[corner + 1].frontStart,
                      cellsEnd = cellsOn(run, corner).back()->widthPoint;
    if ((cellsEnd - end).dotProduct(wallOf(run, corner).along()) > 0) // they stand out into the corner
        end = cellsEnd;
    if (rise > 0)
        return {lowerEndAtStep(corner, corner, end, start), higherEnd(corner + 1, start, -over)};
    return {higherEnd(corner, end, over), lowerEndAtStep(corner, corner + 1, start, end)};
}

// The points are where the fronts of the two segments end.
CornerEnd WorktopLayout::lowerEndAtStep(size_t corner, size_t lower, const AcGePoint3d& ownFront,
                                        const AcGePoint3d& higherFront) const {
    const bool isEarlier = lower == corner;
    const size_t higher = isEarlier ? corner + 1 : corner;
    const auto at = [&](double fromLower, double fromHigher) {
        return cornerPointFrom(run, corner, lower, fromLower, fromHigher);
    };
    const WallLine wall = wallOf(run, lower);
    const AcGeVector3d toRoom = wallOf(run, higher).toRoom();
    const double stop = stopBefore(corner, higher);
    const AcGePoint3d edge = at(edgeOf(lower), stop), foot = higherFront - toRoom * run.depths[higher];
    const auto withCorner = [&](const Cut& cut, const AcGePoint3d& front, const AcGePoint3d& end) {
        return CornerEnd{cut, true,
                         isEarlier ? WorktopPiece{front, end, at(0, 0), cut.back}
                                   : WorktopPiece{end, front, cut.back, at(0, 0)}};
    };
    if (isSquareCorner(run, corner)) {
        const Cut cut = squareCutBefore(corner, lower, {edge, at(0, stop)});
        if (!isInsideCorner(run, corner))
            return {cut};
        // Behind the cut it is as deep as the higher cabinet's side leaves room.
        const double depth = std::min(run.depths[lower], (foot - wall.start).dotProduct(wall.toRoom()));
        return withCorner(cut, cut.back + wall.toRoom() * depth, at(depth, 0));
    }
    if (isInsideCorner(run, corner))
        return withCorner(
            {edge, ownFront - wall.toRoom() * run.depths[lower], {at(run.depths[lower], stop), ownFront}},
            ownFront, foot);
    // Round an outside corner the edges may cross far from it.
    return {squareCutBefore(corner, lower, {ownFront, higherFront + toRoom * (stop - run.depths[higher])})};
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
    const double from = std::max(wall.placeOf(first.cut.front), wall.placeOf(first.cut.back));
    const double to = std::min(wall.placeOf(last.cut.front), wall.placeOf(last.cut.back));
    const auto stepAt = [&](double place) { return squareCut(segment, std::min(std::max(place, from), to)); };

    const auto isCovered = [this](const CabinetCell* cell) { return isUnderWorktop(run, *cell); };
    SegmentWorktop worktop{
        {}, first.atWall && isCovered(cells.front()), last.atWall && isCovered(cells.back())};
    const auto addPiece = [&](const CabinetCell& below, WorktopPiece piece) {
        if (piece.length() <= kRounding || !isCovered(&below))
            return;
        for (AcGePoint3d* point : {&piece.frontStart, &piece.frontEnd, &piece.backEnd, &piece.backStart})
            point->z = run.footHeight + below.height;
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
        const double pieceEnd = wall.placeOf(cells[i]->widthPoint) + (rise < 0 ? over : 0);
        const Cut end = stepAt(pieceEnd);
        addPiece(*cells[i], {start.front, end.front, end.back, start.back, start.between, end.between});
        start = stepAt(pieceEnd - over);
    }
    addPiece(*cells.back(),
             {start.front, last.cut.front, last.cut.back, start.back, start.between, last.cut.between});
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
    std::vector<AcGePoint3d> points{frontStart, frontEnd};
    points.insert(points.end(), roundEnd.begin(), roundEnd.end());
    points.insert(points.end(), {backEnd, backStart});
    points.insert(points.end(), roundStart.rbegin(), roundStart.rend());
    for (AcGePoint3d& point : points)
        point.z = backStart.z;
    return points;
}

bool WorktopPiece::isRectangle() const {
    const AcGeVector3d along = (frontEnd - frontStart) + (backEnd - backStart);
    const auto isSquare = [&](const AcGePoint3d& front, const AcGePoint3d& back) {
        return (back - front).isPerpendicularTo(along, {kRounding, kRounding});
    };
    return roundStart.empty() && roundEnd.empty() && isSquare(frontStart, backStart) &&
           isSquare(frontEnd, backEnd);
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
            backsplash(pieces.front().frontStart, pieces.front().backStart);
        for (const WorktopPiece& piece : pieces) {
            worktop.pieces.push_back(piece);
            backsplash(nearestOnWall(run, i, piece.backStart), nearestOnWall(run, i, piece.backEnd));
        }
        if (endsAtWall)
            backsplash(pieces.back().backEnd, pieces.back().frontEnd);
    }
    return worktop;
}
