/*
 * Converts outlines with bulges into straight and round segments and back, and measures, cuts,
 * moves and intersects those segments. Points on a segment are told as places, which placeOf and
 * at convert in both directions and meetings returns in pairs. Meetings are sought on endless
 * lines and full rings, so whoever wants real crossings filters them with onSegment, as
 * distanceBetween does. Sweeps and turns are above zero counter-clockwise.
 */
#include "platform/geometry/plane_segments.h"

#include "platform/geometry/curve_pieces.h"

#include <algorithm>

namespace {

AcGePoint2d onRing(const BulgeArc& arc, double angle) {
    return {arc.center.x + arc.radius * std::cos(angle), arc.center.y + arc.radius * std::sin(angle)};
}

void add(std::vector<Meeting>& found, const PlaneSegment& a, const PlaneSegment& b,
         const AcGePoint2d& point) {
    found.push_back({point, a.placeOf(point), b.placeOf(point)});
}

// The points at the distance from the center on the line through the foot of its perpendicular.
void addPair(std::vector<Meeting>& found, const PlaneSegment& a, const PlaneSegment& b,
             const AcGePoint2d& foot, const AcGeVector2d& along, double radius, double distance) {
    if (distance > radius + samePlace)
        return;
    // Half the chord by Pythagoras: radius 5 and distance 3 give 4. The 0 covers a distance that
    // exceeds the radius by no more than samePlace.
    double half = std::sqrt(std::max(0.0, (radius - distance) * (radius + distance)));
    // A touch: rounding makes two points of it, or none.
    if (std::abs(radius - distance) <= AcGeTol{}.equalPoint || half == 0) {
        add(found, a, b, foot);
        return;
    }
    add(found, a, b, foot - along * half);
    add(found, a, b, foot + along * half);
}

// The least distance from b of those points of a that can be nearest to it: the ends, and where an arc runs
// parallel to b.
double nearestFrom(const PlaneSegment& a, const PlaneSegment& b) {
    double least = std::min(b.distanceTo(a.start), b.distanceTo(a.end));
    if (!a.round)
        return least;
    // The ring runs parallel to b where its radius points along the line of centers, or square to
    // a straight b. That happens at two opposite angles, and only those the arc covers count.
    const AcGeVector2d towards = b.round ? b.arc.center - a.arc.center : (b.end - b.start).perpVector();
    for (double angle : {towards.angle(), towards.angle() + std::numbers::pi}) {
        if (const AcGePoint2d point = onRing(a.arc, angle); onSegment(a, a.placeOf(point)))
            least = std::min(least, b.distanceTo(point));
    }
    return least;
}

} // namespace

bool bulgeArc(const AcGePoint2d& from, const AcGePoint2d& to, double bulge, BulgeArc& arc) {
    constexpr double straight = 1e-8;
    AcGeVector2d chord = to - from;
    if (std::abs(bulge) < straight || chord.length() <= AcGeTol{}.equalPoint)
        return false;
    // The center lies on the chord's perpendicular, to the left for a small arc that turns left.
    arc.center = from + chord / 2 + chord.perpVector() * ((1 - bulge * bulge) / (4 * bulge));
    // From (0,0) to (2,0) with bulge 1 the center is (1,0), the radius 2 * 2 / 4 = 1 and the sweep
    // pi: a half circle below the chord.
    arc.radius = chord.length() * (1 + bulge * bulge) / (4 * std::abs(bulge));
    arc.startAngle = (from - arc.center).angle();
    arc.sweep = 4 * std::atan(bulge);
    return true;
}

// The bulge is the tangent of a quarter of the sweep. Through (0,0), (1,-1) and (2,0) the chords
// turn by pi / 2, so the bulge is tan(pi / 4) = 1.
double bulgeThrough(const AcGePoint2d& from, const AcGePoint2d& middle, const AcGePoint2d& to) {
    // The arc turns by twice the angle between its two chords.
    return std::tan(turnBetween(middle - from, to - middle) / 2);
}

PlaneSegment segmentBetween(const AcGePoint2d& start, const AcGePoint2d& end, double bulge) {
    PlaneSegment segment{start, end, false, {}};
    segment.round = bulgeArc(start, end, bulge, segment.arc);
    return segment;
}

PlaneSegment straightSegment(const AcGePoint2d& start, const AcGePoint2d& end) {
    return {start, end, false, {}};
}

PlaneSegment roundSegment(const BulgeArc& arc) {
    return {onRing(arc, arc.startAngle), onRing(arc, arc.startAngle + arc.sweep), true, arc};
}

AcGePoint2d PlaneSegment::at(double place) const {
    // The ends come back as stored, not computed, so segments that share an end point still share
    // it exactly.
    if (place == 0 || place == 1)
        return place == 0 ? start : end;
    return round ? onRing(arc, arc.startAngle + arc.sweep * place) : start + (end - start) * place;
}

double PlaneSegment::placeOf(const AcGePoint2d& point) const {
    // The point is projected on the line, so it may lie beside it. The division needs a segment
    // that has a length.
    if (!round)
        return (end - start).dotProduct(point - start) / (end - start).dotProduct(end - start);
    double turned = ((point - arc.center).angle() - arc.startAngle) * (arc.sweep > 0 ? 1 : -1);
    turned -= std::floor(turned / fullTurn) * fullTurn;
    double sweep = std::abs(arc.sweep);
    // Off the arc the nearer end decides. With a sweep of 90 degrees, a point 350 degrees on is
    // 260 past the end but 10 before the start, so its place is -10 / 90.
    return (turned - sweep > fullTurn - turned ? turned - fullTurn : turned) / sweep;
}

double PlaneSegment::length() const {
    return round ? arc.radius * std::abs(arc.sweep) : start.distanceTo(end);
}

double PlaneSegment::distanceTo(const AcGePoint2d& point) const {
    double place = placeOf(point);
    if (place <= 0 || place >= 1)
        return std::min(start.distanceTo(point), end.distanceTo(point));
    return round ? std::abs(arc.center.distanceTo(point) - arc.radius) : at(place).distanceTo(point);
}

PlaneSegment PlaneSegment::part(double from, double to) const {
    PlaneSegment result{at(from), at(to), round, arc};
    // A half circle cut from 0.25 to 0.75 starts a quarter of its sweep later and keeps half of
    // it.
    result.arc.startAngle += arc.sweep * from;
    result.arc.sweep *= to - from;
    return result;
}

std::vector<PlaneSegment> segmentsOf(const OutlineShape& outline) {
    std::vector<PlaneSegment> segments;
    size_t count = outline.vertices.size();
    // An open outline has one segment fewer than vertices. Adding to i, not subtracting from the
    // unsigned count, keeps an empty one from looping.
    for (size_t i = 0; i + !outline.closed < count; ++i) {
        const OutlineShape::Vertex& a = outline.vertices[i];
        const AcGePoint2d &from = a.point, &to = outline.vertices[(i + 1) % count].point;
        if (!from.isEqualTo(to) && inSpace({from.x, from.y, to.x, to.y, a.bulge}))
            segments.push_back(segmentBetween(from, to, a.bulge));
    }
    return segments;
}

OutlineShape outlineOf(const std::vector<PlaneSegment>& segments, bool closed, const OutlineShape& plane) {
    OutlineShape outline{{}, closed, plane.elevation, plane.normal};
    for (const PlaneSegment& segment : segments)
        outline.vertices.push_back({segment.start, segment.bulge()});
    if (!closed && !segments.empty())
        outline.vertices.push_back({segments.back().end, 0});
    return outline;
}

std::vector<Meeting> meetings(const PlaneSegment& a, const PlaneSegment& b) {
    std::vector<Meeting> found;
    if (!a.round && !b.round) {
        AcGeVector2d u = a.end - a.start, v = b.end - b.start;
        double turn = u.crossProduct(v);
        if (std::abs(turn) > AcGeTol{}.equalVector * u.length() * v.length())
            add(found, a, b, a.start + u * ((b.start - a.start).crossProduct(v) / turn));
    } else if (a.round && b.round) {
        AcGeVector2d between = b.arc.center - a.arc.center;
        double apart = between.length(), r = a.arc.radius;
        if (apart <= samePlace)
            return found;
        // How far from a's center, towards b's, the common chord lies: radii of 5 and centers 6
        // apart give 36 / 12 = 3. It is below zero when the chord lies behind a's center, hence
        // the absolute value for addPair.
        double foot = (apart * apart + (r - b.arc.radius) * (r + b.arc.radius)) / (2 * apart);
        addPair(found, a, b, a.arc.center + between * (foot / apart), between.normal().perpVector(), r,
                std::abs(foot));
    } else {
        const PlaneSegment &line = a.round ? b : a, &ring = a.round ? a : b;
        AcGeVector2d along = (line.end - line.start).normal();
        AcGePoint2d foot = line.start + along * along.dotProduct(ring.arc.center - line.start);
        // Passed on as a and b, not as line and ring, so that first stays a place on a.
        addPair(found, a, b, foot, along, ring.arc.radius, foot.distanceTo(ring.arc.center));
    }
    return found;
}

double distanceBetween(const PlaneSegment& a, const PlaneSegment& b) {
    const auto isOnBoth = [&](const Meeting& m) { return onSegment(a, m.first) && onSegment(b, m.second); };
    // Without a crossing, the shortest way may start at an end of either segment, so both are
    // asked.
    return std::ranges::any_of(meetings(a, b), isOnBoth) ? 0 : std::min(nearestFrom(a, b), nearestFrom(b, a));
}

bool encloses(const std::vector<PlaneSegment>& loop, const AcGePoint2d& point) {
    double turned = 0; // by somebody who stands at the point and follows the loop with his eyes
    for (const PlaneSegment& s : loop) {
        const double angle = turnBetween(s.start - point, s.end - point);
        // From between an arc and its chord, the chord looks wider than from the arc, which passes behind.
        const bool passesBehind = s.round && angle * s.arc.sweep < 0 &&
                                  std::abs(angle) > std::numbers::pi - std::abs(s.arc.sweep) / 2;
        turned += passesBehind ? angle + std::copysign(fullTurn, s.arc.sweep) : angle;
    }
    // The turns add up to a full turn inside and to 0 outside, so half a turn tells them apart
    // despite rounding.
    return std::abs(turned) > std::numbers::pi;
}

bool onSegment(const PlaneSegment& segment, double place) {
    double slack = samePlace / segment.length();
    return place >= -slack && place <= 1 + slack;
}

AcGeVector2d PlaneSegment::direction(double place) const {
    if (!round)
        return end - start;
    AcGeVector2d out = at(place) - arc.center;
    return arc.sweep > 0 ? out.perpVector() : -out.perpVector();
}

PlaneSegment PlaneSegment::moved(double distance) const {
    if (!round) {
        AcGeVector2d way = -(end - start).normal().perpVector() * distance;
        return straightSegment(start + way, end + way);
    }
    BulgeArc beside = arc;
    beside.radius = movedRadius(distance);
    // A radius below zero means the opposite side of the center, told here by half a turn. A
    // counter-clockwise arc of radius 2 moved by -5 gets radius 3.
    if (beside.radius <= samePlace) {
        beside.radius = -beside.radius;
        beside.startAngle += std::numbers::pi;
    }
    return roundSegment(beside);
}

double signedArea(const std::vector<PlaneSegment>& loop) {
    double sum = 0;
    for (const PlaneSegment& s : loop) {
        sum += (s.start - loop[0].start).crossProduct(s.end - loop[0].start);
        // Twice the area between arc and chord, below zero for a clockwise arc. A half circle of
        // radius 1 adds pi, halved at the end.
        if (s.round)
            sum += s.arc.radius * s.arc.radius * (s.arc.sweep - std::sin(s.arc.sweep));
    }
    return sum / 2;
}

double turnBetween(const AcGeVector2d& in, const AcGeVector2d& out) {
    return std::atan2(in.crossProduct(out), in.dotProduct(out));
}
