#include "platform/solids/plain_sweeps.h"

#include "platform/solids/faces.h"
#include "platform/solids/sweeps.h"
#include "platform/solids/wires.h"

namespace {

AcGeVector2d rightOf(const PlaneSegment& leg, double place) {
    return -leg.direction(place).normal().perpVector();
}

bool isTiny(const PlaneSegment& segment) { return segment.length() < kClear; }

// Whether a segment follows the leg at that distance, though it may be longer or shorter.
bool runsBeside(const PlaneSegment& leg, const PlaneSegment& segment, double toRight) {
    if (isTiny(segment) || segment.round != leg.round)
        return false;
    if (leg.round)
        return segment.arc.center.distanceTo(leg.arc.center) < kClear &&
               segment.arc.sweep * leg.arc.sweep > 0;
    const auto isBeside = [&](const AcGePoint2d& point) {
        return std::abs((point - leg.start).dotProduct(rightOf(leg, 0)) - toRight) < kFlush;
    };
    return isBeside(segment.start) && isBeside(segment.end) &&
           segment.direction(0).dotProduct(leg.direction(0)) > 0;
}

// Along the one line and back along the other.
OutlineShape outlineBetween(OutlineShape one, const OutlineShape& other) {
    Curve back{other};
    back.reverse();
    one.vertices.back().bulge = 0;
    std::ranges::copy(std::get<OutlineShape>(back.shape).vertices, std::back_inserter(one.vertices));
    one.closed = true;
    return one;
}

} // namespace

std::optional<PlainSweep> PlainSweep::of(const Curve& section, const Curve& path) {
    PlainSweep made;
    made.section = section;
    if (!path.toOutline(made.path) || made.path.closed != path.isClosed())
        return std::nullopt;
    made.legs = segmentsOf(made.path);
    if (made.legs.empty() || std::ranges::any_of(made.legs, isTiny))
        return std::nullopt;
    made.path = outlineOf(made.legs, made.path.closed, made.path);

    const PlaneSegment& first = made.legs.front();
    const AcGePoint3d start = made.inWorld(first.start);
    const AcGeVector2d sideways = rightOf(first, 0);
    const AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(made.path.normal);
    const AcGeVector3d right = plane * AcGeVector3d{sideways.x, sideways.y, 0}, up = plane.axis(2);
    Curve seen = section;
    if (!seen.transformBy(
            AcGeMatrix3d().setCoordSystem(start, right, up, right.crossProduct(up)).inverse()) ||
        !seen.extents(made.min, made.max) || made.min.z < -kFlush || made.max.z > kFlush)
        return std::nullopt;
    made.profile = Footprint::of(seen);
    return made;
}

std::optional<Prism> PlainSweep::prism() const {
    if (profile && profile->isRectangle()) {
        if (std::optional<Strip> covered = strip())
            return std::move(covered->prism);
    }
    if (legs.size() == 1 && !legs[0].round)
        return Prism::over(section, inWorld(legs[0].end) - inWorld(legs[0].start));
    return std::nullopt;
}

TopoDS_Shape PlainSweep::shape(const TopoDS_Shape& face) const {
    if (const std::optional<Curve> segment = onlySegment())
        return sweep(face, *segment);
    if (!profile || !profile->isPolygon() || std::ranges::any_of(profile->segments(), isTiny) ||
        std::ranges::any_of(legs, &PlaneSegment::round))
        return {};
    const std::optional<Strip> covered = strip();
    return covered ? mitred(*covered) : TopoDS_Shape();
}

AcGePoint3d PlainSweep::inWorld(const AcGePoint2d& point, double height) const {
    return AcGeMatrix3d::planeToWorld(path.normal) * AcGePoint3d{point.x, point.y, path.elevation + height};
}

// Nothing unless each leg has its segment in it: on the inside of tight bends some are lost.
std::optional<OutlineShape> PlainSweep::parallel(double toRight) const {
    const std::vector<Curve> moved = Curve{path}.offset(toRight);
    OutlineShape line;
    if (moved.size() != 1 || !moved[0].toOutline(line) || line.closed != path.closed)
        return std::nullopt;
    const std::vector<PlaneSegment> segments = segmentsOf(line);
    const auto follows = [&](const PlaneSegment& leg, const PlaneSegment& segment) {
        return runsBeside(leg, segment, toRight);
    };
    const auto endsSquare = [&](const PlaneSegment& leg, const PlaneSegment& segment, double place) {
        return path.closed ||
               segment.at(place).distanceTo(leg.at(place) + rightOf(leg, place) * toRight) < kFlush;
    };
    if (!std::ranges::equal(legs, segments, follows) || !endsSquare(legs.front(), segments.front(), 0) ||
        !endsSquare(legs.back(), segments.back(), 1))
        return std::nullopt;
    return line;
}

// Nothing where it runs into itself.
std::optional<PlainSweep::Strip> PlainSweep::strip() const {
    const std::optional<OutlineShape> left = parallel(min.x), right = parallel(max.x);
    if (!left || !right || max.x - min.x < kClear || max.y - min.y < kClear)
        return std::nullopt;
    const auto raised = [this](OutlineShape outline) {
        outline.elevation += min.y;
        return crossesItself(outline) ? std::nullopt
                                      : Prism::over({outline}, path.normal.normal() * (max.y - min.y));
    };
    std::optional<Prism> prism;
    if (path.closed) {
        const bool turnsLeft = signedArea(legs) > 0;
        prism = raised(turnsLeft ? *right : *left);
        const std::optional<Prism> hollow = raised(turnsLeft ? *left : *right);
        if (!prism || !hollow || !prism->subtract(*hollow))
            return std::nullopt;
    } else {
        prism = raised(outlineBetween(*left, *right));
    }
    return prism ? std::optional(Strip{*left, *right, std::move(*prism)}) : std::nullopt;
}

// The path as a line or an arc. A section that reaches to the arc's axis can't be turned about it.
std::optional<Curve> PlainSweep::onlySegment() const {
    if (legs.size() != 1)
        return std::nullopt;
    const PlaneSegment& leg = legs[0];
    if (!leg.round)
        return Curve{LineShape{inWorld(leg.start), inWorld(leg.end)}};
    const bool turnsLeft = leg.arc.sweep > 0;
    if ((turnsLeft ? -min.x : max.x) > leg.arc.radius - kClear)
        return std::nullopt;
    const AcGeVector3d axis = turnsLeft ? path.normal : -path.normal;
    const AcGePoint3d center = inWorld(leg.arc.center);
    const double from = axis.perpVector().angleTo(inWorld(leg.start) - center, axis);
    return Curve{ArcShape{center, axis, leg.arc.radius, from, from + std::abs(leg.arc.sweep)}};
}

// At each corner the profile stands upright between the strip's two sides. It runs counter-clockwise about
// the way back.
TopoDS_Shape PlainSweep::mitred(const Strip& strip) const {
    Shapes mitres;
    for (size_t i = 0; i < path.vertices.size(); ++i) {
        const AcGePoint2d &left = strip.left.vertices[i].point, &right = strip.right.vertices[i].point;
        PathShape mitre{.closed = true};
        for (const PlaneSegment& side : profile->segments()) {
            const double across = (side.start.x - min.x) / (max.x - min.x);
            mitre.vertices.push_back(inWorld(left + (right - left) * across, side.start.y));
        }
        mitres.push_back(wireOf({mitre}));
    }
    Shapes faces;
    for (size_t i = 0; i < legs.size(); ++i)
        std::ranges::move(wallsBetween(mitres[(i + 1) % mitres.size()], mitres[i]),
                          std::back_inserter(faces));
    if (!path.closed) {
        const auto back = [this](const PlaneSegment& leg) { return inWorld(leg.start) - inWorld(leg.end); };
        faces.push_back(flatFace(inWorld(legs.front().start), back(legs.front()), {mitres.front()}));
        faces.push_back(flatFace(inWorld(legs.back().end), back(legs.back()), {mitres.back()}).Reversed());
    }
    return solidWithin(faces);
}
