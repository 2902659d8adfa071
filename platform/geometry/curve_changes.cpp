/*
 * Cuts a curve at parameters, turns it round and maps it through a matrix. The three methods of
 * Curve visit the shape and hand it to the overload of part, turnRound or transform for its kind.
 * The first two stay within that kind, while transform may change it, as when an uneven scale
 * makes an ellipse of an arc. Parameters are angles for arcs and ellipses, knots for splines, and
 * segment number plus fraction for outlines and paths.
 */
#include "platform/geometry/curve_pieces.h"
#include "platform/geometry/matrix.h"
#include "platform/geometry/plane_segments.h"

#include <Geom_BSplineCurve.hxx>
#include <Standard_Failure.hxx>

#include <algorithm>

namespace {

// The piece between two parameters.

LineShape part(const LineShape& line, double from, double to) {
    AcGeVector3d way = line.endPoint - line.startPoint;
    return {from == 0 ? line.startPoint : line.startPoint + way * from,
            to == 1 ? line.endPoint : line.startPoint + way * to};
}

ArcShape part(const ArcShape& arc, double from, double to) {
    return {arc.center, arc.normal, arc.radius, from, to};
}

EllipseShape part(const EllipseShape& e, double from, double to) {
    return {e.center, e.normal, e.majorAxis, e.radiusRatio, from, to};
}

SplineShape part(const SplineShape& spline, double from, double to) {
    Handle(Geom_BSplineCurve) curve = Handle(Geom_BSplineCurve)::DownCast(geomSpline(spline));
    try {
        // Segment changes the curve in place, which leaves the source alone because geomSpline
        // builds a new one per call. A failure gives a spline without points, which makes no
        // pieces.
        curve->Segment(from, to);
        return splineShape(curve);
    } catch (const Standard_Failure&) {
        return {};
    }
}

OutlineShape part(const OutlineShape& outline, double from, double to) {
    std::vector<PlaneSegment> pieces;
    size_t count = outline.vertices.size();
    // From 1.25 to 3 this takes segment 1 from 0.25 to 1 and segment 2 whole; segment 3 is left
    // out because 3 isn't below the end.
    for (size_t i = size_t(from); double(i) < to; ++i) {
        OutlineShape one{{outline.vertices[i], outline.vertices[(i + 1) % count]}};
        for (const PlaneSegment& segment : segmentsOf(one))
            pieces.push_back(segment.part(std::max(from - i, 0.0), std::min(to - i, 1.0)));
    }
    return outlineOf(pieces, false, outline);
}

PathShape part(const PathShape& path, double from, double to) {
    PathShape piece;
    size_t count = path.vertices.size();
    auto at = [&](double param) {
        size_t i = size_t(param);
        const AcGePoint3d& a = path.vertices[i % count];
        return param == double(i) ? a : a + (path.vertices[(i + 1) % count] - a) * (param - i);
    };
    piece.vertices.push_back(at(from));
    // From 0.5 to 2.5 the corners 1 and 2 go between the ends. Starting one past the floor keeps a
    // corner at the start itself from coming twice.
    for (double corner = std::floor(from) + 1; corner < to; ++corner)
        piece.vertices.push_back(at(corner));
    piece.vertices.push_back(at(to));
    return piece;
}

// A ring center + x cos(angle) + y sin(angle) as an ellipse, whatever the angle between x and y.
EllipseShape ellipseOf(const AcGePoint3d& center, const AcGeVector3d& x, const AcGeVector3d& y,
                       const AcGeVector3d& normal, double startAngle, double endAngle) {
    double skew = 2 * x.dotProduct(y), excess = x.dotProduct(x) - y.dotProduct(y);
    double size = x.dotProduct(x) + y.dotProduct(y);
    // Without this, square axes of equal length would leave atan2 two rounding errors to work
    // with, and a circle would get a random shift.
    bool asItIs = std::abs(skew) <= 1e-12 * size && excess >= -1e-12 * size;
    double shift = asItIs ? 0 : std::atan2(skew, excess) / 2;
    // With x = (1, 0) and y = (0, 2) skew is 0 and excess -3, so shift is a quarter turn: major
    // becomes (0, 2), minor (-1, 0), the ratio 0.5, and the old angle of 90 degrees becomes 0.
    AcGeVector3d major = x * std::cos(shift) + y * std::sin(shift);
    AcGeVector3d minor = y * std::cos(shift) - x * std::sin(shift);
    double ratio = minor.length() / major.length();
    EllipseShape ellipse{center, normal, major, ratio, startAngle - shift, endAngle - shift};
    // An ellipse's minor axis is taken as normal cross major. Where these axes turn the other way,
    // the angles change sign and the ends change places, which keeps the sweep positive.
    if (major.crossProduct(minor).dotProduct(normal) < 0)
        std::tie(ellipse.startAngle, ellipse.endAngle) = std::pair(-ellipse.endAngle, -ellipse.startAngle);
    double sweep = ellipse.endAngle - ellipse.startAngle;
    // A whole ring starts at 0; other starts move into one turn, as -90 degrees to 270, and the
    // end follows by the sweep.
    bool ring = sweep >= fullTurn - 1e-12;
    ellipse.startAngle = ring ? 0 : ellipse.startAngle - std::floor(ellipse.startAngle / fullTurn) * fullTurn;
    ellipse.endAngle = ellipse.startAngle + (ring ? fullTurn : sweep);
    return ellipse;
}

// The image of a plane's normal: square to the image of the plane, on the side to which the old one points.
AcGeVector3d imageOfNormal(const AcGeMatrix3d& m, const AcGeMatrix3d& plane) {
    AcGeVector3d square = (m * plane.axis(0)).crossProduct(m * plane.axis(1)).normal();
    // A mirroring turns the cross product over. Mirrored at its own plane, XY has images that
    // still cross to +Z, but the old normal now points to -Z, and det is -1.
    return m.det() < 0 ? -square : square;
}

// Whether circles stay circles in a plane whose axes have these images.
bool keepsRings(const AcGeVector3d& x, const AcGeVector3d& y) {
    constexpr double accuracy = 1e-9;
    return std::abs(x.length() - y.length()) <= accuracy * x.length() &&
           x.isPerpendicularTo(y, {accuracy, accuracy});
}

double sweepOf(double startAngle, double endAngle) {
    // From 350 to 10 degrees is a sweep of 20, and equal angles are a full turn.
    return endAngle - startAngle + (endAngle <= startAngle ? fullTurn : 0);
}

void moveAll(std::vector<AcGePoint3d>& points, const AcGeMatrix3d& m) {
    for (AcGePoint3d& p : points)
        p.transformBy(m);
}

// The image of each shape; false when it is none that a curve can hold.

bool transform(Curve& curve, LineShape line, const AcGeMatrix3d& m) {
    curve.shape = LineShape{m * line.startPoint, m * line.endPoint};
    return true;
}

bool transform(Curve& curve, SplineShape spline, const AcGeMatrix3d& m) {
    moveAll(spline.controlPoints, m);
    curve.shape = std::move(spline);
    return true;
}

bool transform(Curve& curve, PathShape path, const AcGeMatrix3d& m) {
    moveAll(path.vertices, m);
    curve.shape = std::move(path);
    return true;
}

bool transform(Curve& curve, ArcShape arc, const AcGeMatrix3d& m) {
    AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(arc.normal);
    AcGeVector3d x = m * plane.axis(0), y = m * plane.axis(1), normal = imageOfNormal(m, plane);
    double sweep = sweepOf(arc.startAngle, arc.endAngle);
    if (!keepsRings(x, y)) {
        curve.shape = ellipseOf(m * arc.center, x * arc.radius, y * arc.radius, normal, arc.startAngle,
                                arc.startAngle + sweep);
        return true;
    }
    ArcShape image{m * arc.center, normal, arc.radius * x.length()};
    if (sweep < fullTurn - 1e-12) {
        // Seen along the new normal a mirrored arc runs backwards, so it starts at the image of
        // its old end: 0 to 90 degrees mirrored at the Y axis becomes 90 to 180.
        double first = m.det() < 0 ? arc.startAngle + sweep : arc.startAngle;
        // Measured anew, because planeToWorld chooses its X axis from the normal alone and x
        // needn't lie on it.
        AcGeVector3d start =
            AcGeMatrix3d::planeToWorld(normal).inverse() * (x * std::cos(first) + y * std::sin(first));
        image.startAngle = AcGeVector2d{start.x, start.y}.angle();
        image.endAngle = image.startAngle + sweep;
    }
    curve.shape = image;
    return true;
}

bool transform(Curve& curve, EllipseShape ellipse, const AcGeMatrix3d& m) {
    AcGeVector3d z = ellipse.normal.normal(), minor = z.crossProduct(ellipse.majorAxis) * ellipse.radiusRatio;
    AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(z);
    curve.shape =
        ellipseOf(m * ellipse.center, m * ellipse.majorAxis, m * minor, imageOfNormal(m, plane),
                  ellipse.startAngle, ellipse.startAngle + sweepOf(ellipse.startAngle, ellipse.endAngle));
    return true;
}

bool transform(Curve& curve, OutlineShape outline, const AcGeMatrix3d& m) {
    AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(outline.normal);
    AcGeVector3d x = m * plane.axis(0), y = m * plane.axis(1);
    bool arcs = std::any_of(outline.vertices.begin(), outline.vertices.end(),
                            [](const auto& v) { return v.bulge != 0; });
    // A bulge can hold no arc of an ellipse. The curve is still untouched here.
    if (arcs && !keepsRings(x, y))
        return false;
    OutlineShape image = outline;
    image.normal = imageOfNormal(m, plane);
    AcGeMatrix3d change = AcGeMatrix3d::planeToWorld(image.normal).inverse() * m * plane;
    image.elevation = (change * AcGePoint3d{0, 0, outline.elevation}).z;
    for (OutlineShape::Vertex& v : image.vertices) {
        AcGePoint3d p = change * AcGePoint3d{v.point.x, v.point.y, outline.elevation};
        v = {{p.x, p.y}, m.det() < 0 ? 0 - v.bulge : v.bulge};
    }
    curve.shape = std::move(image);
    return true;
}

// The same way back.

void turnRound(LineShape& line) { std::swap(line.startPoint, line.endPoint); }

void turnRound(ArcShape& arc) {
    // Seen from the other side, the plane's X axis points the other way.
    arc = part(arc, std::numbers::pi - arc.endAngle, std::numbers::pi - arc.startAngle);
    arc.normal = -arc.normal;
}

void turnRound(EllipseShape& ellipse) {
    // The major axis stays and the minor one flips with the normal, so an angle a becomes -a.
    ellipse = part(ellipse, -ellipse.endAngle, -ellipse.startAngle);
    ellipse.normal = -ellipse.normal;
}

void turnRound(SplineShape& spline) {
    // Knots are mirrored within their own range: 0 0 1 3 3 becomes 0 0 2 3 3, so they rise again
    // and the range stays.
    double ends = spline.knots.empty() ? 0 : spline.knots.front() + spline.knots.back();
    std::reverse(spline.controlPoints.begin(), spline.controlPoints.end());
    std::reverse(spline.weights.begin(), spline.weights.end());
    std::reverse(spline.knots.begin(), spline.knots.end());
    for (double& knot : spline.knots)
        knot = ends - knot;
}

// A closed outline or path still starts at its first vertex.
template <class Vertex> void turnRound(std::vector<Vertex>& vertices, bool closed) {
    if (!vertices.empty())
        std::reverse(vertices.begin() + closed, vertices.end());
}

void turnRound(PathShape& path) { turnRound(path.vertices, path.closed); }

void turnRound(OutlineShape& outline) {
    std::vector<OutlineShape::Vertex>& vertices = outline.vertices;
    turnRound(vertices, outline.closed);
    if (vertices.empty())
        return;
    // A bulge belongs to its segment, which now begins at the other end. Zero must not become minus zero.
    double first = vertices.front().bulge;
    // A closed A B C with bulges a b c is now A C B with a c b, and this makes them -c, -b and -a.
    // Going forward reads a bulge before it is overwritten.
    for (size_t i = 0; i + 1 < vertices.size(); ++i)
        vertices[i].bulge = 0 - vertices[i + 1].bulge;
    vertices.back().bulge = outline.closed ? 0 - first : 0;
}

} // namespace

std::vector<Curve> Curve::splitAtParams(std::vector<double> params) const {
    CurvePieces pieces = piecesOf(*this);
    if (pieces.empty())
        return {};
    double start = pieces.front()->from, end = pieces.back()->to;
    // Written as a negation so that a NaN, which fails both comparisons, goes too.
    std::erase_if(params, [&](double param) { return !(param >= start && param <= end); });
    if (params.empty())
        return {*this};
    // The curve's ends are cuts as well, also on a closed one: a circle from 0 that is cut at 90
    // degrees gives 0 to 90 and 90 to 360. Repeated cuts and those at an end are skipped below as
    // stretches without width.
    params.push_back(start);
    params.push_back(end);
    std::sort(params.begin(), params.end());

    std::vector<Curve> result;
    for (size_t i = 1; i < params.size(); ++i) {
        double from = params[i - 1], to = params[i];
        if (from == to)
            continue;
        Curve piece{
            std::visit([&](const auto& whole) -> decltype(shape) { return part(whole, from, to); }, shape)};
        if (piece.length() > samePlace)
            result.push_back(std::move(piece));
    }
    return result;
}

void Curve::reverse() {
    std::visit([](auto& own) { turnRound(own); }, shape);
}

bool Curve::transformBy(const AcGeMatrix3d& m) {
    // By value: the image may be a shape of another kind.
    return m.det() != 0 && std::visit([&](auto own) { return transform(*this, std::move(own), m); }, shape);
}
