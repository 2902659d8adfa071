#pragma once

// Curves as plain values, apart from any drawing. A curve holds one of the shapes below; its functions answer
// for all of them. A curve without size is ordinary: it has no length and no offsets.

#include "platform/geometry/points.h"

#include <variant>
#include <vector>

struct AcGePlane;

struct LineShape {
    AcGePoint3d startPoint, endPoint;
    bool operator==(const LineShape&) const = default;
};

// Runs counter-clockwise about its normal, angles counted from the X axis of the plane that the normal fixes
// (AcGeMatrix3d::planeToWorld). From 0 to a full turn it is a circle.
struct ArcShape {
    AcGePoint3d center;
    AcGeVector3d normal = AcGeVector3d::kZAxis;
    double radius = 0;
    double startAngle = 0, endAngle = fullTurn;
    bool operator==(const ArcShape&) const = default;
};

// The same on an ellipse: angles are its parameter, counted from the major axis.
struct EllipseShape {
    AcGePoint3d center;
    AcGeVector3d normal = AcGeVector3d::kZAxis;
    AcGeVector3d majorAxis; // as long as the greater radius
    double radiusRatio = 1; // of the other radius to it
    double startAngle = 0, endAngle = fullTurn;
    bool operator==(const EllipseShape&) const = default;
};

struct SplineShape {
    int degree = 3;
    std::vector<AcGePoint3d> controlPoints;
    std::vector<double> knots;   // each as often as it counts: control points + degree + 1 of them
    std::vector<double> weights; // empty: all 1
    bool operator==(const SplineShape&) const = default;
};

// A flat outline of straight and round segments. Bulge: the tangent of a quarter of the arc's angle, above
// zero counter-clockwise. Vertices that repeat are ordinary; they make segments without length.
struct OutlineShape {
    struct Vertex {
        AcGePoint2d point; // in the plane's own coordinates
        double bulge = 0;  // of the segment that begins here
        bool operator==(const Vertex&) const = default;
    };
    std::vector<Vertex> vertices;
    bool closed = false;
    double elevation = 0;
    AcGeVector3d normal = AcGeVector3d::kZAxis;
    bool operator==(const OutlineShape&) const = default;
};

OutlineShape polygonThrough(const std::vector<AcGePoint2d>& points, bool closed); // in the XY plane

// Straight segments in space.
struct PathShape {
    std::vector<AcGePoint3d> vertices;
    bool closed = false;
    bool operator==(const PathShape&) const = default;
};

struct Curve {
    std::variant<LineShape, ArcShape, EllipseShape, SplineShape, OutlineShape, PathShape> shape;
    bool operator==(const Curve&) const = default;

    // The parameter runs from 0 to 1 on a line, with the angle on arcs and ellipses, with the knots on a
    // spline; on outlines and paths it is the number of a vertex and the part of the segment behind it.
    double startParam() const;
    double endParam() const;
    AcGePoint3d startPoint() const;
    AcGePoint3d endPoint() const;
    AcGePoint3d pointAtParam(double param) const;
    AcGeVector3d firstDeriv(double param) const; // at a corner that of the segment behind it
    // False when the point doesn't lie on the curve.
    bool paramAtPoint(const AcGePoint3d& point, double& param) const;

    double length() const;
    bool pointAtDist(double distance, AcGePoint3d& point) const;

    // Its end meets its start, whether it is marked as closed or just comes back.
    bool isClosed() const;
    // A straight curve is planar too; of the planes that hold it, it names the most level one. The plane of a
    // line, path or spline faces up, or to the front where it is upright.
    bool isPlanar(AcGePlane* plane = nullptr) const;
    // Of a planar curve; an open one is closed by a straight line.
    bool area(double& area) const;
    bool extents(AcGePoint3d& min, AcGePoint3d& max) const;

    AcGePoint3d closestPointTo(const AcGePoint3d& point) const;

    // The points from start to end, arcs, ellipses and the spans of a spline divided into that many steps. A
    // closed curve ends with its first point.
    std::vector<AcGePoint3d> points(int stepsPerArc) const;

    // Beside the curve at that distance, to the right of the direction of travel when above zero. Segments
    // are extended or trimmed to meet at the corners, those that vanish are left out: the result may be no
    // curve or several.
    std::vector<Curve> offset(double distance) const;

    // The pieces in the order of travel. A closed curve is cut at its start too, so that n places make n + 1
    // pieces, the first and the last meeting there. Places beyond the ends are passed over.
    std::vector<Curve> splitAtParams(std::vector<double> params) const;

    void reverse();

    // False, and nothing changes, where the image is no such shape (an outline with arcs stretched one way).
    // A stretched circle becomes an ellipse. Mirroring carries the normal along like any other arrow: an
    // outline's bulges then change sign, and an arc, which always runs counter-clockwise, swaps its ends.
    bool transformBy(const AcGeMatrix3d& matrix);

    // The same as an outline of straight and round segments; false for what isn't flat or has other segments.
    bool toOutline(OutlineShape& outline) const;
};

// Adds the other outline where one of its ends meets the end of the first, or else its start, turned round
// where needed; false when none does. An outline that so comes back to its start is closed.
bool joinOutline(OutlineShape& outline, const OutlineShape& other, const AcGeTol& tol = {1e-6, 1e-6});

// Drops vertices that repeat the one before, and the last of a closed outline when it repeats the first. With
// a length, also those to which the way is no longer.
void dropEmptySegments(OutlineShape& outline, double shortest = 0);

// Cuts a closed outline short where it comes back to itself after a way that is no longer.
void dropLoops(OutlineShape& outline, double longest);

// Whether the outline crosses or touches itself, so that it bounds no face.
bool crossesItself(const OutlineShape& outline);

// From one direction to another: above zero to the left, at most half a turn.
double turnBetween(const AcGeVector2d& in, const AcGeVector2d& out);

// The arc of a segment with a bulge; a sweep above zero runs counter-clockwise. A straight segment has none.
struct BulgeArc {
    AcGePoint2d center;
    double radius = 0, startAngle = 0, sweep = 0;
};
bool bulgeArc(const AcGePoint2d& from, const AcGePoint2d& to, double bulge, BulgeArc& arc);
