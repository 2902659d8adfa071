#include "platform/geometry/curve_pieces.h"
#include "platform/geometry/matrix.h"
#include "platform/geometry/plane.h"
#include "platform/geometry/plane_segments.h"

#include <algorithm>
#include <deque>
#include <optional>

bool moveToPlane(OutlineShape& outline, const OutlineShape& plane, double slack) {
    bool round = std::any_of(outline.vertices.begin(), outline.vertices.end(),
                             [](const auto& v) { return v.bulge != 0; });
    if (round && !outline.normal.isParallelTo(plane.normal, {onCurve, onCurve}))
        return false;
    AcGeMatrix3d change =
        AcGeMatrix3d::planeToWorld(plane.normal).inverse() * AcGeMatrix3d::planeToWorld(outline.normal);
    OutlineShape moved{{}, outline.closed, plane.elevation, plane.normal};
    for (const OutlineShape::Vertex& v : outline.vertices) {
        AcGePoint3d p = change * AcGePoint3d{v.point.x, v.point.y, outline.elevation};
        if (std::abs(p.z - plane.elevation) > slack)
            return false;
        moved.vertices.push_back(
            {{p.x, p.y}, outline.normal.dotProduct(plane.normal) < 0 ? 0 - v.bulge : v.bulge});
    }
    outline = std::move(moved);
    return true;
}

bool Curve::toOutline(OutlineShape& outline) const {
    if (auto own = std::get_if<OutlineShape>(&shape)) {
        outline = *own;
        return true;
    }
    AcGePlane plane;
    bool ellipse =
        std::holds_alternative<EllipseShape>(shape) && std::get<EllipseShape>(shape).radiusRatio != 1;
    if (ellipse || std::holds_alternative<SplineShape>(shape) || !isPlanar(&plane))
        return false;

    AcGeMatrix3d toPlane = AcGeMatrix3d::planeToWorld(plane.normal).inverse();
    bool closed = isClosed();
    OutlineShape found{{}, closed, (toPlane * plane.point).z, plane.normal};
    CurvePieces pieces = piecesOf(*this);
    auto add = [&](const AcGePoint3d& point, double bulge) {
        AcGePoint3d p = toPlane * point;
        found.vertices.push_back({{p.x, p.y}, bulge});
    };
    if (std::holds_alternative<ArcShape>(shape) || std::holds_alternative<EllipseShape>(shape)) {
        // No single segment goes all the way round: a ring takes two halves.
        double sweep = pieces[0]->to - pieces[0]->from;
        int parts = closed ? 2 : 1;
        for (int i = 0; i < parts; ++i)
            add(pieces[0]->at(pieces[0]->from + sweep * i / parts), std::tan(sweep / parts / 4));
    } else {
        for (const auto& piece : pieces)
            add(piece->start(), 0);
    }
    if (!closed)
        add(pieces.back()->end(), 0);
    outline = std::move(found);
    return true;
}

void dropEmptySegments(OutlineShape& outline, double shortest) {
    const auto isEmpty = [shortest](const OutlineShape::Vertex& from, const OutlineShape::Vertex& to) {
        const double apart = from.point.distanceTo(to.point);
        const double detour = std::max(1.0, std::abs(from.bulge)); // an arc can nearly come back to its start
        return apart <= AcGeTol{}.equalPoint || apart * detour <= shortest;
    };
    std::vector<OutlineShape::Vertex> kept;
    for (const OutlineShape::Vertex& v : outline.vertices) {
        if (!kept.empty() && isEmpty(kept.back(), v))
            kept.back().bulge = v.bulge;
        else
            kept.push_back(v);
    }
    while (outline.closed && kept.size() > 1 && isEmpty(kept.back(), kept.front()))
        kept.pop_back();
    outline.vertices = std::move(kept);
}

namespace {

// Where the first of two segments leaves the second behind.
std::optional<Meeting> lastMeeting(const PlaneSegment& a, const PlaneSegment& b) {
    std::vector<Meeting> found = meetings(a, b);
    std::erase_if(found, [&](const Meeting& m) { return !onSegment(a, m.first) || !onSegment(b, m.second); });
    // Segments that run along each other have none.
    for (const AcGePoint2d& end : {b.start, a.end}) {
        if (a.distanceTo(end) <= onCurve && b.distanceTo(end) <= onCurve)
            found.push_back({end, a.placeOf(end), b.placeOf(end)});
    }
    const auto last = std::ranges::max_element(found, {}, &Meeting::first);
    return last == found.end() ? std::nullopt : std::optional(*last);
}

} // namespace

void dropLoops(OutlineShape& outline, double longest) {
    const std::vector<PlaneSegment> segments = segmentsOf(outline);
    std::deque<PlaneSegment> way(segments.begin(), segments.end());
    // Each segment in its turn is the first, and looks for those behind the next one.
    for (size_t left = way.size(); left > 0; --left) {
        double between = 0;
        for (size_t next = 2; next < way.size() && between <= longest; ++next) {
            between += way[next - 1].length();
            PlaneSegment &a = way[0], &b = way[next];
            const auto m = lastMeeting(a, b);
            if (!m || between + (1 - m->first) * a.length() + m->second * b.length() > longest)
                continue;
            a = a.part(0, m->first);
            b = b.part(m->second, 1);
            way.erase(way.begin() + 1, way.begin() + next);
            left = std::max(left, next) - next + 1;
            next = 1;
            between = 0;
        }
        way.push_back(way.front());
        way.pop_front();
    }
    outline = outlineOf({way.begin(), way.end()}, true, outline);
    dropEmptySegments(outline);
}

bool joinOutline(OutlineShape& outline, const OutlineShape& other, const AcGeTol& tol) {
    OutlineShape next = other;
    auto isOpen = [](const OutlineShape& o) { return !o.closed && o.vertices.size() > 1; };
    if (!isOpen(outline) || !isOpen(next) || !moveToPlane(next, outline))
        return false;

    auto meet = [&](const OutlineShape::Vertex& a, const OutlineShape::Vertex& b) {
        return a.point.isEqualTo(b.point, tol);
    };
    auto reversed = [](const OutlineShape& o) {
        Curve curve{o};
        curve.reverse();
        return std::get<OutlineShape>(curve.shape);
    };
    std::vector<OutlineShape::Vertex>& vertices = outline.vertices;
    bool atEnd = meet(vertices.back(), next.vertices.front()) || meet(vertices.back(), next.vertices.back());
    if (atEnd) {
        if (!meet(vertices.back(), next.vertices.front()))
            next = reversed(next);
        vertices.pop_back();
        vertices.insert(vertices.end(), next.vertices.begin(), next.vertices.end());
    } else {
        if (!meet(vertices.front(), next.vertices.back()))
            next = reversed(next);
        if (!meet(vertices.front(), next.vertices.back()))
            return false;
        vertices.insert(vertices.begin(), next.vertices.begin(), next.vertices.end() - 1);
    }
    if (vertices.size() > 2 && meet(vertices.front(), vertices.back())) {
        vertices.pop_back();
        outline.closed = true;
    }
    return true;
}

bool crossesItself(const OutlineShape& outline) {
    std::vector<PlaneSegment> segments = segmentsOf(outline);
    size_t count = segments.size();
    auto follow = [&](size_t i, size_t j, const AcGePoint2d& point) {
        // The flatter an arc is, the less exactly its corners are found.
        const double near = samePlace + 1e-12 * (segments[i].arc.radius + segments[j].arc.radius);
        return (i + 1) % count == j && segments[i].end.distanceTo(point) <= near &&
               segments[j].start.distanceTo(point) <= near;
    };
    for (size_t i = 0; i < count; ++i) {
        for (size_t j = i + 1; j < count; ++j) {
            const PlaneSegment &a = segments[i], &b = segments[j];
            for (const Meeting& m : meetings(a, b)) {
                bool ordinaryCorner = follow(i, j, m.point) || follow(j, i, m.point);
                if (onSegment(a, m.first) && onSegment(b, m.second) && !ordinaryCorner)
                    return true;
            }
            // Segments that run along each other have no single meeting.
            if (a.distanceTo(b.at(0.5)) <= samePlace || b.distanceTo(a.at(0.5)) <= samePlace)
                return true;
        }
    }
    return false;
}

OutlineShape polygonThrough(const std::vector<AcGePoint2d>& points, bool closed) {
    OutlineShape polygon{.closed = closed};
    for (const AcGePoint2d& point : points)
        polygon.vertices.push_back({point});
    return polygon;
}
