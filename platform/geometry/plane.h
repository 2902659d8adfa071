#pragma once

// Flat and straight things: infinite lines, segments, infinite planes, and planes bounded by a parallelogram.
// Where things don't meet (parallel, apart, without length) the answer is false and the result stays.

#include "platform/geometry/points.h"

struct AcGeLine3d {
    AcGePoint3d point;
    AcGeVector3d direction;

    static AcGeLine3d through(const AcGePoint3d& a, const AcGePoint3d& b) { return {a, b - a}; }

    AcGePoint3d closestPointTo(const AcGePoint3d& p) const;
    double distanceTo(const AcGePoint3d& p) const { return closestPointTo(p).distanceTo(p); }
    bool intersectWith(const AcGeLine3d& other, AcGePoint3d& at, const AcGeTol& tol = {}) const;
};

struct AcGeLineSeg3d {
    AcGePoint3d startPoint, endPoint;

    AcGeLine3d line() const { return AcGeLine3d::through(startPoint, endPoint); }
    double length() const { return startPoint.distanceTo(endPoint); }

    AcGePoint3d closestPointTo(const AcGePoint3d& p) const;
    double distanceTo(const AcGePoint3d& p) const { return closestPointTo(p).distanceTo(p); }
    bool intersectWith(const AcGeLineSeg3d& other, AcGePoint3d& at, const AcGeTol& tol = {}) const;
};

struct AcGePlane {
    AcGePoint3d point;
    AcGeVector3d normal = AcGeVector3d::kZAxis;

    // Above zero on the side to which the normal points.
    double signedDistanceTo(const AcGePoint3d& p) const { return (p - point).dotProduct(normal.normal()); }
    // The foot of the perpendicular from p.
    AcGePoint3d orthoProject(const AcGePoint3d& p) const { return p - normal.normal() * signedDistanceTo(p); }

    bool intersectWith(const AcGeLine3d& line, AcGePoint3d& at, const AcGeTol& tol = {}) const;
    bool intersectWith(const AcGePlane& other, AcGeLine3d& along, const AcGeTol& tol = {}) const;
};

// The parallelogram between a corner and its two neighbours.
struct AcGeBoundedPlane {
    AcGePoint3d corner, first, second;

    AcGePlane plane() const { return {corner, (first - corner).crossProduct(second - corner)}; }
    // Where the two faces run through each other; a touch in one point is none.
    bool intersectWith(const AcGeBoundedPlane& other, AcGeLineSeg3d& along, const AcGeTol& tol = {}) const;
};

// For other modules; nothing here calls this. Where the lines from a1 to b1 and from a2 to b2 meet; limited:
// within both segments.
inline bool acdbInters(const AcGePoint3d& a1, const AcGePoint3d& b1, const AcGePoint3d& a2,
                       const AcGePoint3d& b2, bool limited, AcGePoint3d& at) {
    AcGeLineSeg3d first{a1, b1}, second{a2, b2};
    return limited ? first.intersectWith(second, at) : first.line().intersectWith(second.line(), at);
}

inline AcGePoint3d AcGeLine3d::closestPointTo(const AcGePoint3d& p) const {
    AcGeVector3d u = direction.normal();
    return point + u * u.dotProduct(p - point);
}

inline bool AcGeLine3d::intersectWith(const AcGeLine3d& other, AcGePoint3d& at, const AcGeTol& tol) const {
    AcGeVector3d u = direction.normal(), v = other.direction.normal(), square = u.crossProduct(v);
    if (square.length() <= tol.equalVector)
        return false;
    AcGeVector3d between = other.point - point;
    AcGePoint3d nearest =
        point + u * (between.crossProduct(v).dotProduct(square) / square.dotProduct(square));
    if (other.distanceTo(nearest) > std::max(tol.equalPoint, between.length() * tol.equalPoint))
        return false;
    at = nearest;
    return true;
}

inline AcGePoint3d AcGeLineSeg3d::closestPointTo(const AcGePoint3d& p) const {
    AcGeVector3d way = endPoint - startPoint;
    double t = way.dotProduct(p - startPoint), whole = way.dotProduct(way);
    return t <= 0 || whole == 0 ? startPoint : t >= whole ? endPoint : startPoint + way * (t / whole);
}

inline bool AcGeLineSeg3d::intersectWith(const AcGeLineSeg3d& other, AcGePoint3d& at,
                                         const AcGeTol& tol) const {
    AcGePoint3d meeting;
    if (!line().intersectWith(other.line(), meeting, tol) || distanceTo(meeting) > tol.equalPoint ||
        other.distanceTo(meeting) > tol.equalPoint)
        return false;
    at = meeting;
    return true;
}

inline bool AcGePlane::intersectWith(const AcGeLine3d& line, AcGePoint3d& at, const AcGeTol& tol) const {
    AcGeVector3d u = line.direction.normal();
    double slope = u.dotProduct(normal.normal());
    if (std::abs(slope) <= tol.equalVector)
        return false;
    at = line.point - u * (signedDistanceTo(line.point) / slope);
    return true;
}

inline bool AcGePlane::intersectWith(const AcGePlane& other, AcGeLine3d& along, const AcGeTol& tol) const {
    AcGeVector3d direction = normal.normal().crossProduct(other.normal.normal());
    AcGePoint3d at;
    if (direction.length() <= tol.equalVector ||
        !other.intersectWith(AcGeLine3d{point, direction.crossProduct(normal)}, at, tol))
        return false;
    along = {at, direction.normal()};
    return true;
}
