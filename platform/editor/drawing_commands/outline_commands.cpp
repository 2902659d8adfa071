#include "platform/drawing/cloning.h"
#include "platform/drawing/curve_entities.h"
#include "platform/editor/answers.h"
#include "platform/editor/drawing_commands/drawing_commands.h"
#include "platform/editor/output.h"
#include "platform/geometry/plane_segments.h"

#include <array>
#include <limits>
#include <span>

namespace {

// Above zero when the point lies to the right of the curve's travel, as offsets count.
double sideOf(const AcDbCurve& curve, const AcGePoint3d& point) {
    constexpr double kStep = 0.01;
    double side = 0, least = std::numeric_limits<double>::max();
    for (double step : {kStep, -kStep}) {
        std::vector<std::unique_ptr<AcDbCurve>> beside;
        curve.getOffsetCurves(step, beside);
        for (const auto& candidate : beside) {
            AcGePoint3d closest;
            if (candidate->getClosestPointTo(point, closest) && closest.distanceTo(point) < least) {
                least = closest.distanceTo(point);
                side = step > 0 ? 1 : -1;
            }
        }
    }
    return side;
}

void offsetCurves() {
    double distance;
    acedInitGet(kNoEmpty | kNoZero | kNoNegative);
    if (acedGetDist("\n偏移距離:", distance) != RTNORM)
        return;
    AcDbObjectId id;
    while (acedEntSel("\n選擇要偏移的物體:", id) == RTNORM) {
        AcDbObjectPointer<AcDbCurve> curve(id);
        AcGePoint3d side;
        if (!curve) {
            rejectAnswer("\n這個物體不能偏移。");
            continue;
        }
        if (!askPoint("\n要偏移的一側:", side))
            return;
        std::vector<std::unique_ptr<AcDbCurve>> offsets;
        if (!curve->getOffsetCurves(distance * sideOf(*curve, ucsToWorld(side)), offsets) || offsets.empty())
            reportFault("\n這一側沒有偏移線。");
        for (auto& offset : offsets) {
            offset->setPropertiesFrom(*curve);
            drawing().append(std::move(offset));
        }
    }
}

void explodeEntities() {
    AcDbObjectIdArray entities;
    if (!askEntities(entities))
        return;
    size_t lost = 0, refused = 0, thinned = 0;
    for (AcDbObjectId id : entities) {
        AcDbObjectPointer<AcDbEntity> entity(id);
        size_t missing = 0;
        if (entity && appendPieces(drawing(), *entity, &missing)) {
            const AcDbObjectPointer<AcDbPolyline> wall(id);
            thinned += wall && wall->width > 0;
            drawing().erase(id);
            lost += missing;
        } else if (missing > 0) {
            ++refused;
        }
    }
    if (lost > 0)
        tell(QString("\n有 %1 個物體不能這樣變換，拆開後沒有了。").arg(lost));
    if (refused > 0)
        tell(QString("\n有 %1 個圖塊沒有拆開：裡面的物體都不能這樣變換。").arg(refused));
    if (thinned > 0)
        tell(QString("\n有 %1 條粗線拆開後只剩中線。").arg(thinned));
}

// Puts the joined outline in the place of the first piece, which stays the same entity where it can.
AcDbObjectId replaceByOutline(AcDbObjectId id, const OutlineShape& shape) {
    AcDbObjectPointer<AcDbCurve> piece(id, AcDb::kForWrite);
    if (piece->setCurve({shape}))
        return id;
    auto outline = std::make_unique<AcDbPolyline>();
    outline->setCurve({shape});
    outline->setPropertiesFrom(*piece);
    for (const auto& [application, list] : piece->allXData())
        outline->setXData(*list);
    drawing().erase(id);
    return drawing().append(std::move(outline));
}

// Of the arc through three points.
double bulgeThrough(const AcGePoint2d& from, const AcGePoint2d& middle, const AcGePoint2d& to) {
    return std::tan(turnBetween(middle - from, to - middle) / 2);
}

// A bend in as few arcs as keep to its steps.
void addArcs(std::span<const OutlineShape::Vertex> steps, double reach, OutlineShape& outline) {
    const size_t half = steps.size() / 2;
    const AcGePoint2d &from = steps.front().point, &middle = steps[half].point, &to = steps.back().point;
    for (double bulge : {0.0, bulgeThrough(from, middle, to)}) {
        const std::vector<PlaneSegment> arc = segmentsOf({{{from, bulge}, {to}}});
        const auto isNear = [&](const auto& step) { return arc[0].distanceTo(step.point) <= reach; };
        if (steps.size() == 2 || (!arc.empty() && std::ranges::all_of(steps, isNear))) {
            outline.vertices.push_back({from, bulge});
            return;
        }
    }
    addArcs(steps.first(half + 1), reach, outline);
    addArcs(steps.subspan(half), reach, outline);
}

// Drawing programs make round corners of splines.
bool outlineOf(const AcDbCurve& entity, OutlineShape& outline) {
    constexpr int kStepsPerSpan = 64;
    const Curve curve = entity.curve();
    if (curve.toOutline(outline))
        return true;
    OutlineShape steps;
    if (curve.isClosed() || !Curve{PathShape{curve.points(kStepsPerSpan)}}.toOutline(steps))
        return false;
    outline = {{}, false, steps.elevation, steps.normal};
    addArcs(steps.vertices, std::min(0.02, curve.length() / 5000), outline);
    outline.vertices.push_back(steps.vertices.back());
    return true;
}

// How far apart ends may lie that meet, among lines of that length: programs that write few decimals leave
// them so. In metres, separate boards stand as near to each other.
double slackAmong(double longest) { return std::min(0.02, longest / 3000); }

double slackAmong(const AcDbObjectIdArray& ids) {
    double longest = 0;
    for (AcDbObjectId id : ids) {
        if (const AcDbObjectPointer<AcDbCurve> curve(id); curve && !curve->isClosed())
            longest = std::max(longest, curve->length());
    }
    return slackAmong(longest);
}

// With the segments at both ends of an open outline, as they lead out of it.
struct Piece {
    AcDbObjectId id;
    OutlineShape shape;
    std::array<PlaneSegment, 2> ends = endsOf(shape);

    static std::array<PlaneSegment, 2> endsOf(const OutlineShape& outline) {
        const auto way = [](const AcGePoint2d& from, const AcGePoint2d& to, double bulge) {
            PlaneSegment segment = straightSegment(from, to);
            segment.round = bulgeArc(from, to, bulge, segment.arc);
            return segment;
        };
        const auto first = outline.vertices.begin(), last = outline.vertices.end() - 1;
        return {way(first[1].point, first->point, -first->bulge),
                way(last[-1].point, last->point, last[-1].bulge)};
    }
};

// The open ones that lie in the outline's plane.
std::vector<Piece> piecesBeside(const OutlineShape& outline, const AcDbObjectIdArray& ids, double slack) {
    std::vector<Piece> pieces;
    for (AcDbObjectId id : ids) {
        const AcDbObjectPointer<AcDbCurve> curve(id);
        OutlineShape shape;
        if (curve && outlineOf(*curve, shape) && !shape.closed && shape.vertices.size() > 1 &&
            moveToPlane(shape, outline, slack))
            pieces.push_back({id, shape});
    }
    return pieces;
}

bool liesOn(const PlaneSegment& line, const std::vector<PlaneSegment>& others) {
    return std::ranges::all_of(std::array{0.0, 0.5, 1.0}, [&](double place) {
        return std::ranges::any_of(others, [&](const PlaneSegment& other) {
            return other.distanceTo(line.at(place)) <= slackAmong(line.length());
        });
    });
}

constexpr double kExact = 1e-6, kApart = std::numeric_limits<double>::max();

// 0 where they meet exactly, kApart where they don't meet. Many drawings hold their lines twice, and the
// second would only lead back.
double gapBetween(const PlaneSegment& a, const PlaneSegment& b, double slack) {
    const double gap = a.end.distanceTo(b.end);
    if (gap > std::max(kExact, slack))
        return kApart;
    const auto& [shorter, longer] = std::ranges::minmax(a, b, {}, &PlaneSegment::length);
    if (liesOn(shorter, {longer}))
        return kApart;
    return gap <= kExact ? 0 : gap;
}

// Moves an end of an outline. An arc there keeps its angle, or more than half a circle its middle: it would
// grow much more than its end moves.
void moveEnd(OutlineShape& outline, int end, const AcGePoint2d& to) {
    const PlaneSegment segment = Piece::endsOf(outline)[end];
    const auto first = end == 0 ? outline.vertices.begin() : outline.vertices.end() - 2;
    first[end].point = to;
    if (std::abs(first->bulge) > 1)
        first->bulge = bulgeThrough(first->point, segment.at(0.5), first[1].point);
}

// The end of a straight line was written as it was drawn, that of an arc follows from its angle.
void bringTogether(OutlineShape& a, int endOfA, OutlineShape& b, int endOfB) {
    const PlaneSegment first = Piece::endsOf(a)[endOfA], second = Piece::endsOf(b)[endOfB];
    const AcGePoint2d corner = first.round && !second.round ? second.end : first.end;
    moveEnd(a, endOfA, corner);
    moveEnd(b, endOfB, corner);
}

// Joins what meets the outline's ends, in any order and direction: the first piece that does so exactly, or
// else the nearest. Leaves those that aren't used, and gives the others.
AcDbObjectIdArray joinPieces(OutlineShape& outline, std::vector<Piece>& pieces, double slack) {
    AcDbObjectIdArray joined;
    while (!outline.closed && outline.vertices.size() > 1) {
        const auto ends = Piece::endsOf(outline);
        const bool mayClose = !joined.empty() && outline.vertices.size() > 2;
        double least = mayClose ? gapBetween(ends[0], ends[1], slack) : kApart;
        auto next = pieces.end();
        int ownEnd = 0, itsEnd = 0;
        for (auto piece = pieces.begin(); piece != pieces.end() && least > 0; ++piece) {
            for (const auto& [own, its] : {std::pair{0, 0}, {0, 1}, {1, 0}, {1, 1}}) {
                if (const double gap = gapBetween(ends[own], piece->ends[its], slack); gap < least) {
                    least = gap;
                    next = piece;
                    ownEnd = own;
                    itsEnd = its;
                }
            }
        }
        if (least == kApart)
            break;
        if (next == pieces.end()) {
            bringTogether(outline, 0, outline, 1);
            outline.vertices.pop_back();
            outline.closed = true;
            break;
        }
        if (least > 0)
            bringTogether(outline, ownEnd, next->shape, itsEnd);
        if (joinOutline(outline, next->shape))
            joined.push_back(next->id);
        pieces.erase(next);
    }
    return joined;
}

// A straight line lies in many planes. Puts it into the one that a piece which goes on from it shares with
// it.
bool turnTowards(OutlineShape& line, AcDbObjectId id, double slack) {
    const AcDbObjectPointer<AcDbCurve> piece(id);
    const std::vector<AcGePoint3d> next = piece ? piece->points(2) : std::vector<AcGePoint3d>();
    PathShape both{{Curve{line}.startPoint(), Curve{line}.endPoint()}};
    const auto meets = [&](const AcGePoint3d& end) {
        return std::ranges::any_of(both.vertices,
                                   [&](const auto& own) { return own.distanceTo(end) <= slack; });
    };
    if (next.empty() || (!meets(next.front()) && !meets(next.back())))
        return false;
    both.vertices.insert(both.vertices.end(), next.begin(), next.end());
    OutlineShape plane;
    return Curve{both}.toOutline(plane) && moveToPlane(line, plane);
}

void editPolyline() {
    AcDbObjectId first;
    acedInitGet(kNoEmpty);
    if (acedEntSel("\n選擇復合線:", first) != RTNORM)
        return;
    for (;;) {
        QString option;
        AcDbObjectIdArray picked;
        acedInitGet(0, "Join");
        if (acedGetKword("\n選項 [合併(J)]:", option) != RTNORM || !askEntities(picked))
            return;
        std::erase(picked, first);
        AcDbObjectPointer<AcDbCurve> curve(first);
        OutlineShape outline;
        if (!curve || !outlineOf(*curve, outline)) {
            reportFault("\n這個物體不能合併。");
            return;
        }
        const double slack = std::max(slackAmong({first}), slackAmong(picked));
        std::vector<Piece> pieces = piecesBeside(outline, picked, slack);
        AcDbObjectIdArray joined = joinPieces(outline, pieces, slack);
        for (size_t i = 0; joined.empty() && i < picked.size(); ++i) {
            if (turnTowards(outline, picked[i], slack)) {
                pieces = piecesBeside(outline, picked, slack);
                joined = joinPieces(outline, pieces, slack);
            }
        }
        for (AcDbObjectId piece : joined)
            drawing().erase(piece);
        if (!joined.empty())
            first = replaceByOutline(first, outline);
        acutPrintf(QString("\n已合併 %1 段。").arg(joined.size()));
        const std::vector<PlaneSegment> segments = segmentsOf(outline);
        const auto isDouble = [&](const Piece& piece) {
            const std::vector<PlaneSegment> lines = segmentsOf(piece.shape);
            return !lines.empty() &&
                   std::ranges::all_of(lines, [&](const auto& line) { return liesOn(line, segments); });
        };
        if (const auto doubles = std::ranges::count_if(pieces, isDouble); doubles > 0)
            acutPrintf(QString("\n有 %1 條重疊的線沒有合併。").arg(doubles));
    }
}

} // namespace

std::vector<Command> outlineCommands() {
    return {{{}, "OFFSET", offsetCurves}, {{}, "EXPLODE", explodeEntities}, {{}, "PEDIT", editPolyline}};
}
