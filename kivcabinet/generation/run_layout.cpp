#include "kivcabinet/generation/run_layout.h"

namespace {

using Corner = tagKitchenCabinetCorner;

constexpr double kRounding = 1e-6, kSameHeight = 0.01;

Corner::Kind finishOf(const KitchenCabinet& run, size_t corner) {
    return isInsideCorner(run, corner) ? cornerKind(run, corner) : Corner::LeftEmpty;
}

template <class Run> auto cellsOn(Run& run, size_t segment) {
    std::vector<decltype(&run.cells[0])> cells;
    for (auto& cell : run.cells) {
        if (cell.segment == int(segment))
            cells.push_back(&cell);
    }
    return cells;
}

bool isLastSegment(const KitchenCabinet& run, size_t segment) { return segment + 1 == run.depths.size(); }

// What doors need beside them to swing past those of a crossing segment.
double doorClearance(const KitchenCabinet& run) { return run.details.menban + run.details.SpaceInSegs; }

AcGePoint3d raisedTo(AcGePoint3d point, double z) { return {point.x, point.y, z}; }

// Where the lines at these distances from the two walls of a corner meet.
AcGePoint3d cornerPoint(const KitchenCabinet& run, size_t corner, double fromEarlier, double fromLater) {
    const WallLine earlier = wallOf(run, corner).inFront(fromEarlier);
    return earlier.meet(wallOf(run, corner + 1).inFront(fromLater)).value_or(earlier.end);
}

// Shifts

void shiftAfterCorner(const KitchenCabinet& run, size_t corner, CabinetCell& first) {
    if (finishOf(run, corner) == Corner::LaterRunsThrough)
        first.shift = run.depths[corner] + doorClearance(run);
    else if (run.kind == KitchenCabinet::Wall)
        first.shift = doorClearance(run);
}

void shiftBeforeCorner(const KitchenCabinet& run, size_t corner, const AcGePoint3d& frontEnd,
                       const std::vector<CabinetCell*>& cells) {
    if (finishOf(run, corner) == Corner::EarlierRunsThrough) {
        const WallLine wall = wallOf(run, corner);
        const double free = wall.placeOf(frontEnd) - run.depths[corner + 1] - doorClearance(run);
        const auto covered = std::ranges::find_if(cells, [&](const CabinetCell* cell) {
            return wall.placeOf(cell->widthPoint) > free + kRounding;
        });
        if (covered != cells.end())
            (*covered)->shift = free - wall.placeOf((*covered)->widthPoint);
    } else if (run.kind == KitchenCabinet::Wall) {
        cells.back()->shift = -doorClearance(run);
    }
}

// Kick boards

// How far from the wall the face of a segment's kick board stands, and its back.
double kickFace(const KitchenCabinet& run, size_t segment) {
    return run.depths[segment] - run.details.tjbIndent;
}
double kickBack(const KitchenCabinet& run, size_t segment) {
    return kickFace(run, segment) - run.details.wangban;
}

// The place along the wall where a kick board ends before a corner: at the face of the next one, unless the
// cells stop short of it.
double kickEndBefore(const KitchenCabinet& run, size_t corner, double cellsEnd, double frontEnd) {
    const double nextFace =
        wallOf(run, corner)
            .placeOf(cornerPoint(run, corner, kickFace(run, corner), kickFace(run, corner + 1)));
    if (finishOf(run, corner) == Corner::EarlierRunsThrough)
        return std::min(nextFace, cellsEnd + doorClearance(run) + run.details.tjbIndent);
    return nextFace - (frontEnd - cellsEnd);
}

// Worktop

// An end of a piece.
struct Cut {
    AcGePoint3d front, back;
};

double worktopDepth(const GroundKitchenCabinet& run, size_t segment) {
    return run.depths[segment] + run.topOverhang;
}

Cut squareCut(const GroundKitchenCabinet& run, size_t segment, double place) {
    const WallLine wall = wallOf(run, segment);
    const AcGePoint3d back = wall.start + wall.along() * place;
    return {back + wall.toRoom() * worktopDepth(run, segment), back};
}

// The end of the earlier piece and the start of the later one. The one that runs through reaches the crossing
// wall, and the other butts against its front edge; round an empty corner they are mitred.
std::pair<Cut, Cut> cutsAtCorner(const GroundKitchenCabinet& run, size_t corner) {
    const double earlier = worktopDepth(run, corner), later = worktopDepth(run, corner + 1);
    const auto at = [&](double a, double b) { return cornerPoint(run, corner, a, b); };
    switch (finishOf(run, corner)) {
    case Corner::EarlierRunsThrough:
        return {{at(earlier, 0), at(0, 0)}, {at(earlier, later), at(earlier, 0)}};
    case Corner::LaterRunsThrough:
        return {{at(earlier, later), at(0, later)}, {at(0, later), at(0, 0)}};
    default:
        return {{at(earlier, later), at(0, 0)}, {at(earlier, later), at(0, 0)}};
    }
}

std::vector<WorktopPiece> piecesOf(const GroundKitchenCabinet& run, size_t segment) {
    const std::vector<const CabinetCell*> cells = cellsOn(run, segment);
    const WallLine wall = wallOf(run, segment);
    Cut start = segment > 0 ? cutsAtCorner(run, segment - 1).second : squareCut(run, 0, -run.topOverhang);
    const Cut end = isLastSegment(run, segment) ? squareCut(run, segment, wall.placeOf(wall.end))
                                                : cutsAtCorner(run, segment).first;
    // A step in the height may not cross the joints at the corners.
    const double first = std::max(wall.placeOf(start.front), wall.placeOf(start.back));
    const double last = std::min(wall.placeOf(end.front), wall.placeOf(end.back));
    const auto stepAt = [&](double place) {
        return squareCut(run, segment, std::min(std::max(place, first), last));
    };

    std::vector<WorktopPiece> pieces;
    const auto addPiece = [&](const CabinetCell& below, const Cut& to) {
        const double z = run.footHeight + below.height;
        const WorktopPiece piece{raisedTo(start.front, z), raisedTo(to.front, z), raisedTo(to.back, z),
                                 raisedTo(start.back, z)};
        if (piece.length() > kRounding)
            pieces.push_back(piece);
    };
    for (size_t i = 0; i + 1 < cells.size(); ++i) {
        const double rise = cells[i + 1]->height - cells[i]->height;
        if (std::abs(rise) <= kSameHeight)
            continue;
        // The higher piece overhangs the lower one.
        const double pieceEnd = wall.placeOf(cells[i]->widthPoint) + (rise < 0 ? run.topOverhang : 0);
        addPiece(*cells[i], stepAt(pieceEnd));
        start = stepAt(pieceEnd - run.topOverhang);
    }
    if (!cells.empty())
        addPiece(*cells.back(), end);
    return pieces;
}

// How much later a board starts that follows another round a corner: it butts against it in a corner of the
// room, and reaches back over its end at an outside one.
double cornerAllowance(const StripLine& before, const StripLine& line, double thickness) {
    const double sine = line.along().dotProduct(before.toRoom());
    if (sine > kRounding)
        return thickness;
    return thickness * sine / std::max(1.0, 1 + line.along().dotProduct(before.along()));
}

void addBacksplash(const CabBoardDetail& details, const AcGePoint3d& from, const AcGePoint3d& to,
                   std::vector<StripLine>& lines) {
    const AcGeVector3d up{0, 0, details.dingban};
    StripLine line{from + up, to + up};
    const double allowance = lines.empty() ? 0 : cornerAllowance(lines.back(), line, details.wangban);
    if (from.distanceTo(to) <= std::max(allowance, 0.0) + kRounding)
        return;
    line.start += line.along() * allowance;
    lines.push_back(line);
}

} // namespace

void setCornerShifts(KitchenCabinet& run) {
    for (CabinetCell& cell : run.cells)
        cell.shift = 0;
    const std::vector<CabSegmentData> segments = ComputeSegmentGeometry(run);
    for (size_t i = 0; i < segments.size(); ++i) {
        const std::vector<CabinetCell*> cells = cellsOn(run, i);
        if (cells.empty())
            continue;
        if (i > 0)
            shiftAfterCorner(run, i - 1, *cells.front());
        if (!isLastSegment(run, i))
            shiftBeforeCorner(run, i, segments[i].frontEnd, cells);
    }
}

std::vector<StripLine> kickLines(const GroundKitchenCabinet& run) {
    const CabBoardDetail& details = run.details;
    const std::vector<CabSegmentData> segments = ComputeSegmentGeometry(run);
    std::vector<StripLine> lines;
    for (size_t i = 0; i < segments.size(); ++i) {
        const std::vector<const CabinetCell*> cells = cellsOn(run, i);
        if (cells.empty())
            continue;
        const WallLine wall = wallOf(run, i);
        const auto at = [&](double place, double fromWall) {
            return raisedTo(wall.start + wall.along() * place + wall.toRoom() * fromWall, details.tjbToG);
        };
        const double back = kickBack(run, i), cellsEnd = wall.placeOf(cells.back()->widthPoint);
        const double start =
            i > 0 ? wall.placeOf(cornerPoint(run, i - 1, kickBack(run, i - 1), back)) : details.tjbIndent;
        const double end = isLastSegment(run, i)
                               ? cellsEnd - details.tjbIndent
                               : kickEndBefore(run, i, cellsEnd, wall.placeOf(segments[i].frontEnd));
        if (back <= 0 || end <= start)
            continue;
        if (i == 0)
            lines.push_back({at(start, back), at(start, 0)});
        if (isLastSegment(run, i))
            lines.push_back({at(end - details.wangban, back), at(end - details.wangban, 0)});
        lines.push_back({at(start, back), at(end, back)});
    }
    return lines;
}

Worktop layOutWorktop(const GroundKitchenCabinet& run) {
    Worktop worktop;
    const auto backsplash = [&](const AcGePoint3d& from, const AcGePoint3d& to) {
        addBacksplash(run.details, from, to, worktop.backsplash);
    };
    for (size_t i = 0; i < run.depths.size(); ++i) {
        const std::vector<WorktopPiece> pieces = piecesOf(run, i);
        if (pieces.empty())
            continue;
        // A piece that runs through a corner has a wall at its end too.
        if (i > 0 && finishOf(run, i - 1) == Corner::LaterRunsThrough)
            backsplash(pieces.front().frontStart, pieces.front().backStart);
        for (const WorktopPiece& piece : pieces) {
            worktop.pieces.push_back(piece);
            backsplash(piece.backStart, piece.backEnd);
        }
        if (!isLastSegment(run, i) && finishOf(run, i) == Corner::EarlierRunsThrough)
            backsplash(pieces.back().backEnd, pieces.back().frontEnd);
    }
    return worktop;
}
