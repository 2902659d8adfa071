#include "platform/geometry/joined_curves.h"

#include "platform/geometry/curve_pieces.h"
#include "platform/geometry/matrix.h"
#include "platform/geometry/plane_segments.h"

#include <Geom_BSplineCurve.hxx>

#include <algorithm>
#include <array>
#include <limits>
#include <span>

constexpr double kMostSlack = 0.02;
double slackAmong(double longest) { return std::min(kMostSlack, longest / 3000); }

namespace {

// A bend in as few arcs as keep to its steps.
void addArcs(std::span<const OutlineShape::Vertex> steps, double reach, OutlineShape& outline) {
    const size_t half = steps.size() / 2;
    const AcGePoint2d &from = steps.front().point, &middle = steps[half].point, &to = steps.back().point;
    for (double bulge : {0.0, bulgeThrough(from, middle, to)}) {
        const std::vector<PlaneSegment> arc = segmentsOf({{{from, bulge}, {to}}});
        const auto isNear = [&](const auto& step) { return arc[0].distanceTo(step.point) <= reach; };
        const bool turnsBack = std::abs(bulge) > 1; // then the arc would lead far past the steps
        if (steps.size() == 2 || (!turnsBack && !arc.empty() && std::ranges::all_of(steps, isNear))) {
            outline.vertices.push_back({from, bulge});
            return;
        }
    }
    addArcs(steps.first(half + 1), reach, outline);
    addArcs(steps.subspan(half), reach, outline);
}

// Up to which step each bend goes. A spline may have corners where it is made of parts.
std::vector<size_t> bendsOf(const Curve& curve, int stepsPerSpan, size_t steps) {
    std::vector<size_t> ends;
    if (std::holds_alternative<PathShape>(curve.shape)) {
        for (size_t i = 1; i < steps; ++i)
            ends.push_back(i);
    } else if (const auto* shape = std::get_if<SplineShape>(&curve.shape)) {
        const auto spline = Handle(Geom_BSplineCurve)::DownCast(geomSpline(*shape));
        const int first = spline->FirstUKnotIndex();
        for (int knot = first + 1; knot < spline->LastUKnotIndex(); ++knot) {
            if (spline->Multiplicity(knot) == spline->Degree())
                ends.push_back(size_t(knot - first) * stepsPerSpan);
        }
    }
    ends.push_back(steps);
    return ends;
}

// Drawing programs make round corners of splines, and whole outlines, or write these as lines in space.
bool outlineOf(const Curve& curve, OutlineShape& outline) {
    constexpr int kStepsPerSpan = 64;
    if (curve.toOutline(outline)) {
        dropEmptySegments(outline);
        return true;
    }
    const std::vector<AcGePoint3d> points = curve.points(kStepsPerSpan);
    const bool closed = curve.isClosed();
    if (points.empty() || (closed && std::holds_alternative<EllipseShape>(curve.shape)))
        return false;
    const AcGeVector3d normal = normalOf(points);
    const AcGeMatrix3d toPlane = AcGeMatrix3d::planeToWorld(normal).inverse();
    const double length = curve.length(), elevation = (toPlane * points[0]).z;
    std::vector<OutlineShape::Vertex> steps;
    for (const AcGePoint3d& point : points) {
        const AcGePoint3d flat = toPlane * point;
        if (std::abs(flat.z - elevation) > slackAmong(length))
            return false;
        steps.push_back({{flat.x, flat.y}});
    }
    outline = {{}, closed, elevation, normal};
    size_t from = 0;
    for (size_t to : bendsOf(curve, kStepsPerSpan, steps.size() - 1)) {
        addArcs(std::span(steps).subspan(from, to - from + 1), std::min(0.02, length / 5000), outline);
        from = to;
    }
    if (!closed)
        outline.vertices.push_back(steps.back());
    dropEmptySegments(outline);
    return true;
}

// With the segments at both ends of an open outline, as they lead out of it.
struct Piece {
    size_t number; // in the list
    OutlineShape shape;
    std::array<PlaneSegment, 2> ends = endsOf(shape);

    static std::array<PlaneSegment, 2> endsOf(const OutlineShape& outline) {
        const auto first = outline.vertices.begin(), last = outline.vertices.end() - 1;
        return {segmentBetween(first[1].point, first->point, -first->bulge),
                segmentBetween(last[-1].point, last->point, last[-1].bulge)};
    }
};

std::vector<Piece> inPlaneOf(const OutlineShape& outline, const std::vector<Piece>& pieces, double slack) {
    std::vector<Piece> beside;
    for (const auto& [number, shape, ends] : pieces) {
        if (OutlineShape moved = shape; moveToPlane(moved, outline, slack))
            beside.push_back({number, moved});
    }
    return beside;
}

// Nearly: a line that is there twice has been moved at its end where one of them was joined.
bool liesOn(const PlaneSegment& line, const PlaneSegment& other, double slack) {
    const double reach = std::min(slack, line.length() / 100);
    return std::ranges::all_of(std::array{0.0, 0.5, 1.0},
                               [&](double place) { return other.distanceTo(line.at(place)) <= reach; });
}

constexpr double kExact = 1e-6, kApart = std::numeric_limits<double>::max();

// 0 where they meet exactly, kApart where they don't meet. Many drawings hold their lines twice, and the
// second would only lead back.
double gapBetween(const PlaneSegment& a, const PlaneSegment& b, double slack, bool isOnePiece = false) {
    const double gap = a.end.distanceTo(b.end);
    const bool isInMetres = slack < kMostSlack;
    for (const PlaneSegment* segment : {&a, &b}) {
        if (segment->round && !isInMetres) // its end follows from an angle, which has as few decimals
            slack += std::min(0.2, segment->arc.radius / 10000);
    }
    if (gap > std::max(kExact, slack))
        return kApart;
    const auto& [shorter, longer] = std::ranges::minmax(a, b, {}, &PlaneSegment::length);
    // A last point that is there twice leads nowhere, unless it is a line of its own.
    if ((shorter.length() > slack || (isOnePiece && b.length() <= slack)) && liesOn(shorter, longer, slack))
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
// else the nearest. Where a piece is as near as its own other end, it closes. Gives those that were used.
std::vector<size_t> joinPieces(OutlineShape& outline, std::vector<Piece> pieces, double slack) {
    std::vector<size_t> joined;
    while (!outline.closed && outline.vertices.size() > 1) {
        const auto ends = Piece::endsOf(outline);
        const bool mayClose = !joined.empty() && outline.vertices.size() > 2;
        double least = mayClose ? gapBetween(ends[0], ends[1], slack) - kExact : kApart;
        auto next = pieces.end();
        int ownEnd = 0, itsEnd = 0;
        for (auto piece = pieces.begin(); piece != pieces.end() && least > 0; ++piece) {
            const bool isOne = piece->shape.vertices.size() == 2;
            for (const auto& [own, its] : {std::pair{0, 0}, {0, 1}, {1, 0}, {1, 1}}) {
                if (const double gap = gapBetween(ends[own], piece->ends[its], slack, isOne); gap < least) {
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
            joined.push_back(next->number);
        pieces.erase(next);
    }
    return joined;
}

// A straight line lies in many planes. Puts it into the one that a piece which goes on from it shares with
// it.
bool turnTowards(OutlineShape& line, const Curve& piece, double slack) {
    const std::vector<AcGePoint3d> next = piece.points(2);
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

} // namespace

std::optional<JoinedCurves> joinCurves(const Curve& first, const std::vector<Curve>& others) {
    OutlineShape alone;
    if (!outlineOf(first, alone))
        return {};
    JoinedCurves all;
    std::vector<Piece> open;
    for (size_t i = 0; i < others.size(); ++i) {
        OutlineShape shape;
        if (others[i].isClosed() || !outlineOf(others[i], shape) || shape.vertices.size() < 2)
            continue;
        open.push_back({i, shape});
        all.joined.push_back(i);
    }
    // How near its ends meet, the outline's own lines tell, not a long wall that was picked with them.
    for (double slack = kApart;;) {
        double longest = alone.closed ? 0 : first.length();
        for (size_t number : all.joined)
            longest = std::max(longest, others[number].length());
        if (slackAmong(longest) >= slack)
            return all;
        slack = slackAmong(longest);
        all.outline = alone;
        all.joined = joinPieces(all.outline, inPlaneOf(all.outline, open, slack), slack);
        for (size_t i = 0; i < others.size() && (all.joined.empty() || alone.vertices.size() == 2); ++i) {
            JoinedCurves turned{alone, {}};
            if (!turnTowards(turned.outline, others[i], slack) || turned.outline.normal == all.outline.normal)
                continue;
            // A hair and the parts of one straight line lie in the other plane, too.
            if (OutlineShape soFar = all.outline; !moveToPlane(soFar, turned.outline, slack))
                continue;
            turned.joined = joinPieces(turned.outline, inPlaneOf(turned.outline, open, slack), slack);
            const bool hasOnlyHair = Curve{all.outline}.length() <= first.length() + 2 * slack;
            if (turned.joined.size() > all.joined.size() && (hasOnlyHair || turned.outline.closed))
                all = turned;
        }
    }
}
