/*
 * Shrinks a counter-clockwise loop whose segments each move inwards by their own distance.
 * pulledIn moves the segments, lets joinAllSides trim or extend neighbours to their meetings,
 * fills the gaps that remain with steps, and checks the resulting loop. The sides carry the state
 * between these stages: from and to are places on the moved segment, rewritten in each round of
 * joining. A side that ends up with no length is dropped and the joining starts again, since its
 * neighbours now meet each other.
 */
#include "platform/geometry/uneven_offset.h"

#include "platform/geometry/plane_segments.h"

#include <algorithm>
#include <numbers>

namespace {

constexpr double kGentleTurn = 6 * std::numbers::pi / 180; // an outline that turns by less has no corner
constexpr double kNearEnds = 10; // times the distance moved: so far off lines meet at the gentlest corner
constexpr double kTouching = 0.01, kSlack = 1e-7;

struct Side {
    PlaneSegment source, moved;
    double distance;
    // The places on the moved segment between which it is kept.
    double from = 0, to = 1;

    double keptLength() const { return (to - from) * moved.length(); }
};

bool isRoundingWithin(const PlaneSegment& segment, double distance) {
    return segment.round && segment.arc.sweep > 0 && segment.arc.radius <= distance + kSlack;
}

// A rounding can't be moved past its centre: it stays, for its neighbours to cut off.
Side movedSide(const PlaneSegment& segment, double distance) {
    if (isRoundingWithin(segment, distance))
        distance = 0;
    return {segment, segment.moved(-distance), distance};
}

std::vector<Side> movedSides(const std::vector<PlaneSegment>& segments,
                             const std::vector<double>& distances) {
    std::vector<Side> sides;
    const size_t count = segments.size();
    for (size_t i = 0; i < count; ++i) {
        const size_t before = (i + count - 1) % count, next = (i + 1) % count;
        // A rounding goes when a neighbour moves at least as far as its radius: radius 2 between
        // sides moved by 3 and 1 is left out. Neighbours that are held back themselves count as
        // moved by 0.
        const double beside = std::max(movedSide(segments[before], distances[before]).distance,
                                       movedSide(segments[next], distances[next]).distance);
        if (!isRoundingWithin(segments[i], beside))
            sides.push_back(movedSide(segments[i], distances[i]));
    }
    return sides;
}

bool meetsAtCorner(const Side& a, const Side& b, const Meeting& meeting) {
    const bool bothTrimmed = meeting.first <= 1 + kSlack && meeting.second >= -kSlack;
    // At a turn of 6 degrees, a line moved by 1 meets an unmoved one 1 / sin(6) = 9.6 from the
    // corner, within the 10 allowed. The gap between the source ends is added for a side left out
    // between them.
    const double reach =
        kNearEnds * std::max(a.distance, b.distance) + a.source.end.distanceTo(b.source.start);
    return bothTrimmed || meeting.point.distanceTo(a.source.end) <= reach;
}

// Without a corner, the side that has moved farther runs on until the other one has turned away into it.
bool runsOnInto(const Side& a, const Side& b, const Meeting& meeting) {
    const bool forwards = a.distance > b.distance;
    const PlaneSegment& other = forwards ? b.moved : a.moved;
    const double extended = forwards ? meeting.first - 1 : -meeting.second;
    const double trimmed = forwards ? meeting.second : 1 - meeting.first;
    if (extended < 0 || trimmed < 0)
        return false;
    const double step = std::abs(a.distance - b.distance);
    // The meeting lies past the far end of the other side, which is accepted only if that side is
    // short enough to be swallowed whole.
    if (trimmed > 1)
        return other.length() <= kNearEnds * step;
    // A line set off by step from a ring's tangent meets the ring about sqrt(2 * radius * step)
    // along. For radius 100 and step 1 that is 14, beyond the 10 of kNearEnds but within the 20
    // allowed here.
    const double alongRounding = 2 * std::sqrt(std::max(a.moved.arc.radius, b.moved.arc.radius) * step);
    return meeting.point.distanceTo(a.moved.end) <= std::max(kNearEnds * step, alongRounding);
}

// Ends `a` and begins `b` where they meet, or at their own ends.
void joinSides(Side& a, Side& b) {
    a.to = 1;
    b.from = 0;
    // Taken from the source segments, so the corner is judged the same however far the sides have
    // moved.
    const double turn = turnBetween(a.source.direction(1), b.source.direction(0));
    const bool corner = std::abs(turn) > kGentleTurn;
    if (!corner && a.moved.end.distanceTo(b.moved.start) < kTouching)
        return;
    double nearest = HUGE_VAL;
    for (const Meeting& meeting : meetings(a.moved, b.moved)) {
        const double distance = meeting.point.distanceTo(a.moved.end);
        const bool fits =
            corner || a.distance == b.distance ? meetsAtCorner(a, b, meeting) : runsOnInto(a, b, meeting);
        if (fits && distance < nearest) {
            nearest = distance;
            a.to = meeting.first;
            b.from = meeting.second;
        }
    }
}

// False when the sides leave nothing of each other.
bool joinAllSides(std::vector<Side>& sides) {
    while (sides.size() > 1) {
        for (size_t i = 0; i < sides.size(); ++i)
            joinSides(sides[i], sides[(i + 1) % sides.size()]);
        const auto shortest = std::ranges::min_element(sides, {}, &Side::keptLength);
        // Where trimming from both ends overlaps, from exceeds to and the length is below zero.
        // Only the shortest side goes in each round, because its removal can give the others
        // length again.
        if (shortest->keptLength() > kSlack)
            return true;
        sides.erase(shortest);
    }
    return false;
}

std::vector<PlaneSegment> withSteps(const std::vector<Side>& sides) {
    std::vector<PlaneSegment> loop;
    for (size_t i = 0; i < sides.size(); ++i) {
        const Side &side = sides[i], &next = sides[(i + 1) % sides.size()];
        loop.push_back(side.moved.part(side.from, side.to));
        const AcGePoint2d end = loop.back().end, start = next.moved.at(next.from);
        // A smaller gap needs no step: outlineOf reads only the starts in a closed loop, so each
        // segment ends where the next begins.
        if (end.distanceTo(start) >= kTouching)
            loop.push_back(straightSegment(end, start));
    }
    return loop;
}

} // namespace

std::optional<OutlineShape> pulledIn(const OutlineShape& outline, const std::vector<double>& distances) {
    const std::vector<PlaneSegment> segments = segmentsOf(outline);
    if (segments.size() != distances.size())
        return std::nullopt;
    std::vector<Side> sides = movedSides(segments, distances);
    if (!joinAllSides(sides))
        return std::nullopt;
    const std::vector<PlaneSegment> loop = withSteps(sides);
    const OutlineShape inner = outlineOf(loop, true, outline);
    // Sides that have passed through each other can leave a loop that runs clockwise, with an area
    // below zero, or one that crosses itself.
    return signedArea(loop) > kSlack && !crossesItself(inner) ? std::optional(inner) : std::nullopt;
}
