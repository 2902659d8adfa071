/*
 * Turns a closed curve into its outline seen from above and tells how two such outlines lie to
 * each other. On creation the line is brought to height 0 and made to run counter-clockwise;
 * raising it to a height relies on the first, the rectangle test on the second.
 */
#include "platform/solids/footprints.h"

#include "platform/solids/shapes.h"

// The flatter an arc is, the less exactly its points are known.
static bool isVague(const PlaneSegment& segment) {
    constexpr double kGreatestRadius = 1e7;
    return segment.round && segment.arc.radius > kGreatestRadius;
}

std::optional<Footprint> Footprint::of(const Curve& curve) {
    OutlineShape outline;
    if (!curve.toOutline(outline) || !outline.closed ||
        !moveToPlane(outline, {.elevation = curve.startPoint().z}))
        return std::nullopt;
    outline.elevation = 0;
    dropEmptySegments(outline);

    Footprint made;
    made.line = {outline};
    if (signedArea(segmentsOf(outline)) < 0)
        made.line.reverse();
    // Taken before a circle replaces the line, so the loop holds segments while the line stays a
    // circle.
    made.loop = segmentsOf(std::get<OutlineShape>(made.line.shape));
    if (auto* circle = std::get_if<ArcShape>(&curve.shape))
        made.line = {ArcShape{{circle->center.x, circle->center.y, 0}, AcGeVector3d::kZAxis, circle->radius}};
    if (made.loop.size() < 2 || std::ranges::any_of(made.loop, isVague) ||
        !made.line.extents(made.min, made.max))
        return std::nullopt;
    return made;
}

Footprint::Relation Footprint::relationTo(const Footprint& other) const {
    if (min.x > other.max.x + kClear || min.y > other.max.y + kClear || other.min.x > max.x + kClear ||
        other.min.y > max.y + kClear)
        return Relation::Apart;
    if (comesNear(other))
        return Relation::Meeting;
    // The lines keep clear of each other here, so one point of a line tells where all of it lies.
    if (encloses(other.loop, loop.front().start))
        return Relation::Inside;
    return encloses(loop, other.loop.front().start) ? Relation::Around : Relation::Apart;
}

bool Footprint::comesNear(const Footprint& other) const {
    return std::ranges::any_of(loop, [&](const PlaneSegment& a) {
        return std::ranges::any_of(other.loop,
                                   [&](const PlaneSegment& b) { return distanceBetween(a, b) < kClear; });
    });
}

bool Footprint::isPolygon() const { return std::ranges::none_of(loop, &PlaneSegment::round); }

bool Footprint::isRectangle() const {
    // Such a rectangle fills its box: 4 by 3 leaves 12 - 12 = 0, while a 1 by 1 notch in a corner
    // leaves 1.
    return isPolygon() && (max.x - min.x) * (max.y - min.y) - signedArea(loop) < kFlush;
}

Curve Footprint::at(double height) const {
    Curve raised = line;
    raised.transformBy(AcGeMatrix3d::translation({0, 0, height}));
    return raised;
}
