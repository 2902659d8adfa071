#include "platform/geometry/curve_pieces.h"
#include "platform/geometry/plane.h"
#include "platform/geometry/plane_segments.h"

#include <Geom_BSplineCurve.hxx>
#include <Geom_OffsetCurve.hxx>
#include <GeomConvert_ApproxCurve.hxx>
#include <Standard_Failure.hxx>

#include <algorithm>

namespace {

// Corners that turn less than this, as rounded bulges make them, count as smooth.
constexpr double smoothTurn = 1e-5;
// Ends of slices that are no farther apart belong together.
constexpr double reach = 1e-7;

// How a moved segment goes over into the next one.
struct Corner {
    double end = 1, start = 0; // up to where the one and from where the other is followed
    AcGePoint2d point;
    enum { smooth, extended, trimmed, bridged } kind = smooth;
    double turn = 0;
};

struct MovedOutline {
    std::vector<PlaneSegment> source, segments;
    std::vector<bool> vanished; // an arc that has shrunk through its center
    std::vector<Corner> corners;
    double distance;

    size_t next(size_t i) const { return (i + 1) % source.size(); }
};

void moveSegments(MovedOutline& moved) {
    for (const PlaneSegment& s : moved.source) {
        moved.segments.push_back(s.moved(moved.distance));
        moved.vanished.push_back(s.round && s.movedRadius(moved.distance) <= samePlace);
    }
}

Corner cornerAfter(const MovedOutline& moved, size_t i) {
    const PlaneSegment &a = moved.segments[i], &b = moved.segments[moved.next(i)];
    AcGePoint2d vertex = moved.source[i].end;
    AcGeVector2d in = moved.source[i].direction(1), out = moved.source[moved.next(i)].direction(0);
    Corner corner;
    corner.turn = turnBetween(in, out);
    corner.point = a.end;
    if (std::abs(corner.turn) < smoothTurn || a.end.distanceTo(b.start) <= samePlace)
        return corner;
    if (std::abs(corner.turn) > std::numbers::pi - smoothTurn) // straight back: round the tip
        corner.turn = std::copysign(std::numbers::pi, moved.distance);

    bool outside = corner.turn * moved.distance > 0;
    corner.kind = Corner::bridged;
    if (moved.vanished[i] || moved.vanished[moved.next(i)])
        return corner;
    double nearest = HUGE_VAL;
    for (const Meeting& m : meetings(a, b)) {
        bool fits = outside ? m.first >= 1 && m.second <= 0
                            : m.first >= 0 && m.first <= 1 && m.second >= 0 && m.second <= 1;
        if (fits && m.point.distanceTo(vertex) < nearest) {
            nearest = m.point.distanceTo(vertex);
            corner = {m.first, m.second, m.point, outside ? Corner::extended : Corner::trimmed, corner.turn};
        }
    }
    return corner;
}

// A segment that is trimmed away from both sides must not lead its neighbours: they meet elsewhere.
void releaseShortSegments(MovedOutline& moved, bool closed) {
    size_t count = moved.source.size();
    std::vector<bool> release(moved.corners.size());
    for (size_t i = closed ? 0 : 1; i < moved.corners.size(); ++i) {
        size_t before = (i + count - 1) % count;
        if (moved.corners[before].start >= moved.corners[i].end)
            release[before] = release[i] = true;
    }
    for (size_t i = 0; i < moved.corners.size(); ++i) {
        if (release[i] && moved.corners[i].kind == Corner::trimmed)
            moved.corners[i] = {1, 0, {}, Corner::bridged, moved.corners[i].turn};
    }
}

// One unbroken run; where it turns back on itself it is sorted out afterwards.
std::vector<PlaneSegment> connected(const MovedOutline& moved, bool closed) {
    std::vector<PlaneSegment> run;
    for (size_t i = 0; i < moved.source.size(); ++i) {
        const Corner* before = i > 0 ? &moved.corners[i - 1] : closed ? &moved.corners.back() : nullptr;
        const Corner* behind = i < moved.corners.size() ? &moved.corners[i] : nullptr;
        PlaneSegment part = moved.segments[i].part(before ? before->start : 0, behind ? behind->end : 1);
        if (before && before->kind != Corner::bridged)
            part.start = before->point;
        if (behind && behind->kind != Corner::bridged)
            part.end = behind->point;
        run.push_back(part);
        if (behind && behind->kind == Corner::bridged) {
            AcGePoint2d vertex = moved.source[i].end;
            PlaneSegment bridge =
                roundSegment({vertex, std::abs(moved.distance), (part.end - vertex).angle(), behind->turn});
            bridge.start = part.end;
            bridge.end = moved.segments[moved.next(i)].start;
            run.push_back(bridge);
        }
    }
    return run;
}

struct Slice {
    size_t segment;
    double from, to;
    PlaneSegment shape;
    bool used = false;
};

// The run cut where it crosses itself, without the slices that come nearer to the source than they may.
std::vector<Slice> validSlices(const std::vector<PlaneSegment>& run, const MovedOutline& moved) {
    std::vector<std::vector<std::pair<double, AcGePoint2d>>> cuts(run.size());
    auto cut = [&](size_t i, double place, const AcGePoint2d& point) {
        if (std::min(point.distanceTo(run[i].start), point.distanceTo(run[i].end)) > samePlace)
            cuts[i].push_back({place, point});
    };
    for (size_t i = 0; i < run.size(); ++i) {
        for (size_t j = i + 1; j < run.size(); ++j) {
            for (const Meeting& m : meetings(run[i], run[j])) {
                if (onSegment(run[i], m.first) && onSegment(run[j], m.second)) {
                    cut(i, m.first, m.point);
                    cut(j, m.second, m.point);
                }
            }
        }
    }
    std::vector<Slice> slices;
    for (size_t i = 0; i < run.size(); ++i) {
        cuts[i].push_back({0, run[i].start});
        cuts[i].push_back({1, run[i].end});
        std::sort(cuts[i].begin(), cuts[i].end(),
                  [](const auto& a, const auto& b) { return a.first < b.first; });
        for (size_t k = 1; k < cuts[i].size(); ++k) {
            Slice slice{i, cuts[i][k - 1].first, cuts[i][k].first, {}};
            slice.shape = run[i].part(slice.from, slice.to);
            slice.shape.start = cuts[i][k - 1].second;
            slice.shape.end = cuts[i][k].second;
            AcGePoint2d middle = slice.shape.at(0.5);
            bool clear = slice.shape.length() > samePlace &&
                         std::all_of(moved.source.begin(), moved.source.end(), [&](const PlaneSegment& s) {
                             return s.distanceTo(middle) >= std::abs(moved.distance) - samePlace;
                         });
            if (clear)
                slices.push_back(slice);
        }
    }
    return slices;
}

// The unused slice that goes on from the end of this one. Where an extended corner reaches across another
// stretch there are two: the one that keeps farther from the source bounds the result.
Slice* sliceAfter(std::vector<Slice>& slices, const Slice& last, double distance) {
    Slice* best = nullptr;
    double most = 0;
    for (Slice& slice : slices) {
        if (slice.used || slice.shape.start.distanceTo(last.shape.end) > reach)
            continue;
        double away =
            turnBetween(last.shape.direction(1), slice.shape.direction(0)) * (distance > 0 ? -1 : 1);
        if (!best || away > most) {
            best = &slice;
            most = away;
        }
    }
    return best;
}

// Follows the slices from the first one until it comes back to a place where it was, or can't go on. What
// leads into a loop is the tip of an extended corner, and dropped.
std::vector<Slice> follow(std::vector<Slice>& slices, Slice& first, double distance, bool& loop) {
    std::vector<Slice> chain;
    loop = false;
    for (Slice* slice = &first; slice && !loop; slice = sliceAfter(slices, chain.back(), distance)) {
        slice->used = true;
        chain.push_back(*slice);
        for (size_t i = 0; i < chain.size() && chain.size() > 1 && !loop; ++i) {
            loop = chain[i].shape.start.distanceTo(slice->shape.end) <= reach;
            if (loop)
                chain.erase(chain.begin(), chain.begin() + i);
        }
    }
    return chain;
}

// Slices of one segment that follow each other were cut by a stretch that is gone: one segment again.
std::vector<PlaneSegment> mended(const std::vector<Slice>& chain, const std::vector<PlaneSegment>& run) {
    std::vector<PlaneSegment> segments;
    double from = 0;
    for (size_t i = 0; i < chain.size(); ++i) {
        const Slice& slice = chain[i];
        if (i == 0 || chain[i - 1].segment != slice.segment || chain[i - 1].to != slice.from) {
            segments.push_back(slice.shape);
            from = slice.from;
            continue;
        }
        AcGePoint2d start = segments.back().start;
        segments.back() = run[slice.segment].part(from, slice.to);
        segments.back().start = start;
        segments.back().end = slice.shape.end;
    }
    return segments;
}

std::vector<Curve> offsetOutline(const OutlineShape& outline, double distance) {
    MovedOutline moved{segmentsOf(outline), {}, {}, {}, distance};
    if (moved.source.empty())
        return {};
    bool closed = moved.source.size() > 1 &&
                  moved.source.back().end.distanceTo(moved.source.front().start) <= samePlace;
    moveSegments(moved);
    for (size_t i = 0; i + !closed < moved.source.size(); ++i)
        moved.corners.push_back(cornerAfter(moved, i));
    releaseShortSegments(moved, closed);
    std::vector<PlaneSegment> run = connected(moved, closed);
    std::vector<Slice> slices = validSlices(run, moved);

    std::vector<Curve> result;
    double sourceArea = closed ? signedArea(moved.source) : 0;
    for (Slice& first : slices) {
        if (first.used)
            continue;
        bool loop;
        std::vector<PlaneSegment> segments = mended(follow(slices, first, distance, loop), run);
        if (closed) {
            // What has shrunk to a line, or turned inside out, bounds nothing.
            double area = signedArea(segments) * (sourceArea < 0 ? -1 : 1);
            if (!loop || area <= onCurve)
                continue;
        }
        result.push_back(Curve{outlineOf(segments, loop && (outline.closed || !closed), outline)});
    }
    return result;
}

// The offset of an ellipse is none, nor that of a spline: a spline that keeps to it within a thousandth.
std::vector<Curve> offsetFreeCurve(const Curve& curve, double distance) {
    AcGePlane plane;
    CurvePieces pieces = piecesOf(curve);
    if (!curve.isPlanar(&plane))
        return {};
    try {
        Handle(Geom_Curve) source = pieces[0]->geomCurve();
        Handle(Geom_OffsetCurve) moved =
            new Geom_OffsetCurve(source, distance, gp_Dir(plane.normal.x, plane.normal.y, plane.normal.z));
        // Where the distance exceeds the curve's radius the offset runs backwards: it has collapsed.
        constexpr int samples = 200;
        double first = source->FirstParameter(), width = source->LastParameter() - first;
        for (int i = 0; i <= samples; ++i) {
            double param = first + width * i / samples;
            if (moved->DN(param, 1).Dot(source->DN(param, 1)) <= 0)
                return {};
        }
        GeomConvert_ApproxCurve approximation(moved, 1e-4, GeomAbs_C1, 200, 5);
        if (!approximation.HasResult())
            return {};
        return {Curve{splineShape(approximation.Curve())}};
    } catch (const Standard_Failure&) {
        return {};
    }
}

} // namespace

std::vector<Curve> Curve::offset(double distance) const {
    if (piecesOf(*this).empty())
        return {};
    if (std::abs(distance) <= samePlace)
        return {*this};
    if (auto line = std::get_if<LineShape>(&shape)) {
        AcGePlane plane;
        isPlanar(&plane);
        AcGeVector3d way = (line->endPoint - line->startPoint).crossProduct(plane.normal).normal() * distance;
        return {Curve{LineShape{line->startPoint + way, line->endPoint + way}}};
    }
    if (auto arc = std::get_if<ArcShape>(&shape)) {
        ArcShape moved = *arc;
        moved.radius += distance;
        return moved.radius > samePlace ? std::vector<Curve>{Curve{moved}} : std::vector<Curve>{};
    }
    OutlineShape outline;
    return toOutline(outline) ? offsetOutline(outline, distance) : offsetFreeCurve(*this, distance);
}
