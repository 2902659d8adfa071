/*
 * Answers questions about a curve, such as its range, points, length, plane, area and box,
 * whichever shape it holds. A query has piecesOf take the curve apart anew, puts its question to
 * the pieces in order of travel and joins the answers; no pieces are kept between calls. Without
 * pieces, the functions that return a point fall back on anyPoint, and pieceAt and closest need
 * that case settled beforehand.
 */
#include "platform/geometry/curve_pieces.h"
#include "platform/geometry/matrix.h"
#include "platform/geometry/plane.h"

#include <algorithm>
#include <optional>

namespace {

// Where a curve lies that has shrunk to a point; nowhere without any vertex.
using Place = std::optional<AcGePoint3d>;
Place anyPoint(const LineShape& line) { return line.startPoint; }
Place anyPoint(const ArcShape& arc) { return arc.center; }
Place anyPoint(const EllipseShape& ellipse) { return ellipse.center; }
Place anyPoint(const SplineShape& s) { return s.controlPoints.empty() ? Place{} : s.controlPoints[0]; }
Place anyPoint(const PathShape& path) { return path.vertices.empty() ? Place{} : path.vertices[0]; }
Place anyPoint(const OutlineShape& outline) {
    if (outline.vertices.empty())
        return {};
    AcGePoint2d p = outline.vertices[0].point;
    // The elevation serves as height along the normal; the matrix then turns all three plane
    // coordinates into world ones.
    return AcGeMatrix3d::planeToWorld(outline.normal) * AcGePoint3d{p.x, p.y, outline.elevation};
}
Place anyPoint(const Curve& curve) {
    return std::visit([](const auto& shape) { return anyPoint(shape); }, curve.shape);
}

// The piece that holds the parameter; at a corner, and among segments without length, the one behind it.
const CurvePiece& pieceAt(const CurvePieces& pieces, double param) {
    // With pieces 0 to 1 and 1 to 2, parameter 1 picks the second. With pieces 0 to 1 and 2 to 3,
    // 1.5 falls in the gap and picks the later one.
    auto behind =
        std::find_if(pieces.begin(), pieces.end(), [&](const auto& piece) { return piece->to > param; });
    // At or past the curve's end the last piece answers, so the list must not be empty.
    return behind == pieces.end() ? *pieces.back() : **behind;
}

// Needed for gaps and for parameters beyond the ends: 1.5 on a piece from 2 to 3 becomes 2.
double within(const CurvePiece& piece, double param) { return std::clamp(param, piece.from, piece.to); }

AcGePoint3d closest(const CurvePieces& pieces, const AcGePoint3d& point, double& param) {
    AcGePoint3d best;
    double distance = HUGE_VAL;
    for (const auto& piece : pieces) {
        double place = piece->closestParam(point);
        AcGePoint3d candidate = piece->at(place);
        // Strictly nearer, so of two pieces equally near the earlier one keeps the place.
        if (candidate.distanceTo(point) < distance) {
            distance = candidate.distanceTo(point);
            best = candidate;
            param = place;
        }
    }
    return best;
}

bool findParam(const CurvePieces& pieces, const AcGePoint3d& point, double& param) {
    double place;
    // The empty check comes first because closest sets no parameter without pieces. On failure the
    // caller's param stays untouched.
    if (pieces.empty() || closest(pieces, point, place).distanceTo(point) > onCurve)
        return false;
    // Callers ask whether a point is the start or the end: rounding must not move it inwards.
    if (point.isEqualTo(pieces.front()->start(), {samePlace}))
        place = pieces.front()->from;
    else if (point.isEqualTo(pieces.back()->end(), {samePlace}))
        place = pieces.back()->to;
    param = place;
    return true;
}

// The rays share the first point as pole, so the straight way back from an open end adds nothing.
// Vectors are summed before a length is taken, so that sweeps in opposite directions cancel, as a
// dent in an outline needs. In a square of side 2, the two sides at the pole sweep nothing and the
// others 2 each: 4.
AcGeVector3d sweptArea(const CurvePieces& pieces) {
    AcGeVector3d sum;
    for (const auto& piece : pieces)
        sum += piece->sweptArea(pieces.front()->start());
    return sum;
}

} // namespace

AcGeVector3d normalOf(const std::vector<AcGePoint3d>& points) {
    AcGeVector3d along, normal;
    for (const AcGePoint3d& p : points)
        along = (p - points[0]).length() > along.length() ? p - points[0] : along;
    for (const AcGePoint3d& p : points) {
        // The direction has unit length here, so the product's length is the point's distance from
        // the line; the farthest point wins.
        AcGeVector3d square = along.normal().crossProduct(p - points[0]);
        normal = square.length() > normal.length() ? square : normal;
    }
    // The points lie on one line. The double product is the part of the Z axis square to it: along
    // (1, 0, 1) gives (-1, 0, 1). On an upright line that would vanish, so the Y axis stands in.
    if (normal.length() <= onCurve) {
        bool upright = along.isParallelTo(AcGeVector3d::kZAxis);
        normal =
            upright ? AcGeVector3d::kYAxis : along.crossProduct(AcGeVector3d::kZAxis).crossProduct(along);
    }
    normal.normalize();
    constexpr double none = 1e-9;
    if (std::abs(normal.z) > none)
        return normal.z > 0 ? normal : -normal;
    // An upright plane's normal (0, 1, 0) comes back as (0, -1, 0); where y is near zero too,
    // positive x decides.
    return normal.y < -none || (normal.y < none && normal.x > 0) ? normal : -normal;
}

double Curve::startParam() const {
    CurvePieces pieces = piecesOf(*this);
    // Not always 0: an outline whose first two vertices coincide starts at 1.
    return pieces.empty() ? 0 : pieces.front()->from;
}

double Curve::endParam() const {
    CurvePieces pieces = piecesOf(*this);
    return pieces.empty() ? 0 : pieces.back()->to;
}

AcGePoint3d Curve::startPoint() const {
    CurvePieces pieces = piecesOf(*this);
    return pieces.empty() ? anyPoint(*this).value_or(AcGePoint3d{}) : pieces.front()->start();
}

AcGePoint3d Curve::endPoint() const {
    CurvePieces pieces = piecesOf(*this);
    return pieces.empty() ? startPoint() : pieces.back()->end();
}

AcGePoint3d Curve::pointAtParam(double param) const {
    CurvePieces pieces = piecesOf(*this);
    if (pieces.empty())
        return startPoint();
    const CurvePiece& piece = pieceAt(pieces, param);
    return piece.at(within(piece, param));
}

AcGeVector3d Curve::firstDeriv(double param) const {
    CurvePieces pieces = piecesOf(*this);
    if (pieces.empty())
        return {};
    const CurvePiece& piece = pieceAt(pieces, param);
    return piece.derivative(within(piece, param));
}

bool Curve::paramAtPoint(const AcGePoint3d& point, double& param) const {
    return findParam(piecesOf(*this), point, param);
}

double Curve::length() const {
    double sum = 0;
    for (const auto& piece : piecesOf(*this))
        sum += piece->length(piece->to);
    return sum;
}

bool Curve::pointAtDist(double distance, AcGePoint3d& point) const {
    CurvePieces pieces = piecesOf(*this);
    if (pieces.empty() || distance < -onCurve)
        return false;
    double rest = std::max(distance, 0.0);
    for (const auto& piece : pieces) {
        double length = piece->length(piece->to);
        // With lengths 3 and 4, distance 5 leaves 2 on the second piece; exactly 3 leaves 0 and
        // gives that piece's start.
        if (rest < length) {
            point = piece->at(piece->paramAtLength(rest));
            return true;
        }
        rest -= length;
    }
    // An overshoot within onCurve counts as rounding and gives the end.
    if (rest > onCurve)
        return false;
    point = pieces.back()->end();
    return true;
}

bool Curve::isClosed() const {
    CurvePieces pieces = piecesOf(*this);
    // Tighter than onCurve: ends 1e-7 apart leave the curve open.
    return !pieces.empty() && pieces.front()->start().isEqualTo(pieces.back()->end(), {samePlace, samePlace});
}

bool Curve::isPlanar(AcGePlane* plane) const {
    const bool isFlat =
        std::holds_alternative<OutlineShape>(shape) || std::holds_alternative<ArcShape>(shape);
    // Outlines and arcs are flat by definition, so one step will do; the finer steps let a
    // spline's bend out of the plane show.
    std::vector<AcGePoint3d> points = this->points(isFlat ? 1 : 8);
    if (points.empty())
        return false;
    AcGeVector3d normal;
    if (auto outline = std::get_if<OutlineShape>(&shape))
        normal = outline->normal;
    else if (auto arc = std::get_if<ArcShape>(&shape))
        normal = arc->normal;
    else if (auto ellipse = std::get_if<EllipseShape>(&shape))
        normal = ellipse->normal;
    else
        normal = normalOf(points);

    AcGePlane found{points[0], normal.normal()};
    for (const AcGePoint3d& p : points) {
        if (std::abs(found.signedDistanceTo(p)) > onCurve)
            return false;
    }
    if (plane)
        *plane = found;
    return true;
}

bool Curve::area(double& area) const {
    if (!isPlanar())
        return false;
    area = sweptArea(piecesOf(*this)).length();
    return true;
}

bool Curve::extents(AcGePoint3d& min, AcGePoint3d& max) const {
    CurvePieces pieces = piecesOf(*this);
    // A curve shrunk to a point thus gets a box without size.
    min = max = startPoint();
    for (const auto& piece : pieces) {
        for (const AcGePoint3d& p : piece->outermost()) {
            min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
            max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
        }
    }
    return !pieces.empty() || anyPoint(*this);
}

AcGePoint3d Curve::closestPointTo(const AcGePoint3d& point) const {
    CurvePieces pieces = piecesOf(*this);
    double param;
    return pieces.empty() ? startPoint() : closest(pieces, point, param);
}

std::vector<AcGePoint3d> Curve::points(int stepsPerArc) const {
    std::vector<AcGePoint3d> points;
    for (const auto& piece : piecesOf(*this)) {
        if (points.empty())
            points.push_back(piece->start());
        std::vector<double> params = piece->divided(std::max(stepsPerArc, 1));
        // A piece begins where the one before ended, so its first parameter is skipped: two arcs
        // at 4 steps give 1 + 4 + 4 = 9 points.
        for (size_t i = 1; i < params.size(); ++i)
            points.push_back(piece->at(params[i]));
    }
    return points;
}
