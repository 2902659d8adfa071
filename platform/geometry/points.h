#pragma once

// Points and vectors in drawing units. A point minus a point is a vector; a point plus a vector is a point.
// Functions named like an order (normalize, rotateBy, transformBy) change the value and return it.

#include <algorithm>
#include <cmath>
#include <iosfwd>
#include <numbers>

class AcGeMatrix3d;

inline constexpr double fullTurn = 2 * std::numbers::pi;

// How far apart two points, or two unit vectors, may be and still count as equal. The values here are the
// ones that hold wherever a call names no others.
struct AcGeTol {
    double equalPoint = 1e-10;
    double equalVector = 1e-10;
};

struct AcGeVector2d {
    double x = 0, y = 0;

    constexpr double dotProduct(const AcGeVector2d& v) const { return x * v.x + y * v.y; }
    // Above zero when v lies to the left of this vector.
    constexpr double crossProduct(const AcGeVector2d& v) const { return x * v.y - y * v.x; }
    double length() const { return std::hypot(x, y); }
    // From the X axis counter-clockwise, 0 <= angle < 2 pi.
    double angle() const;
    // The unit vector; a vector without length stays as it is.
    AcGeVector2d normal() const;
    // A quarter turn counter-clockwise.
    constexpr AcGeVector2d perpVector() const { return {-y, x}; }
    AcGeVector2d& rotateBy(double angle);
};

struct AcGePoint2d {
    double x = 0, y = 0;

    double distanceTo(const AcGePoint2d& p) const { return std::hypot(p.x - x, p.y - y); }
    bool isEqualTo(const AcGePoint2d& p, const AcGeTol& tol = {}) const {
        return distanceTo(p) <= tol.equalPoint;
    }
};

struct AcGeVector3d {
    double x = 0, y = 0, z = 0;

    static const AcGeVector3d kXAxis, kYAxis, kZAxis;

    constexpr double dotProduct(const AcGeVector3d& v) const { return x * v.x + y * v.y + z * v.z; }
    constexpr AcGeVector3d crossProduct(const AcGeVector3d& v) const {
        return {y * v.z - z * v.y, z * v.x - x * v.z, x * v.y - y * v.x};
    }
    double length() const { return std::hypot(x, y, z); }
    bool isZeroLength(const AcGeTol& tol = {}) const { return length() <= tol.equalVector; }
    // The unit vector; a vector without length stays as it is.
    AcGeVector3d normal() const;
    AcGeVector3d& normalize() { return *this = normal(); }

    // The angle between the two vectors, 0 to pi.
    double angleTo(const AcGeVector3d& v) const;
    // The angle from this vector to v counter-clockwise about the reference, 0 <= angle < 2 pi.
    double angleTo(const AcGeVector3d& v, const AcGeVector3d& reference) const;

    // A unit vector square to this one, always the same for the same direction: the X axis that a flat
    // entity's own coordinate system gets from its normal.
    AcGeVector3d perpVector() const;

    // A vector without length has no direction, so all three answer false for it.
    bool isParallelTo(const AcGeVector3d& v, const AcGeTol& tol = {}) const;
    bool isCodirectionalTo(const AcGeVector3d& v, const AcGeTol& tol = {}) const;
    bool isPerpendicularTo(const AcGeVector3d& v, const AcGeTol& tol = {}) const;

    AcGeVector3d& rotateBy(double angle, const AcGeVector3d& axis);
    AcGeVector3d& transformBy(const AcGeMatrix3d& m); // needs matrix.h
};

struct AcGePoint3d {
    double x = 0, y = 0, z = 0;

    double distanceTo(const AcGePoint3d& p) const { return std::hypot(p.x - x, p.y - y, p.z - z); }
    bool isEqualTo(const AcGePoint3d& p, const AcGeTol& tol = {}) const {
        return distanceTo(p) <= tol.equalPoint;
    }
    AcGePoint3d& transformBy(const AcGeMatrix3d& m); // needs matrix.h
};

// The scale factors of a block reference along its three axes.
struct AcGeScale3d {
    double sx = 1, sy = 1, sz = 1;
};

inline constexpr AcGeVector3d AcGeVector3d::kXAxis{1, 0, 0};
inline constexpr AcGeVector3d AcGeVector3d::kYAxis{0, 1, 0};
inline constexpr AcGeVector3d AcGeVector3d::kZAxis{0, 0, 1};

// Arithmetic.

constexpr AcGeVector2d operator-(const AcGePoint2d& a, const AcGePoint2d& b) {
    return {a.x - b.x, a.y - b.y};
}
constexpr AcGePoint2d operator+(const AcGePoint2d& p, const AcGeVector2d& v) {
    return {p.x + v.x, p.y + v.y};
}
constexpr AcGePoint2d operator-(const AcGePoint2d& p, const AcGeVector2d& v) {
    return {p.x - v.x, p.y - v.y};
}
constexpr AcGeVector2d operator+(const AcGeVector2d& a, const AcGeVector2d& b) {
    return {a.x + b.x, a.y + b.y};
}
constexpr AcGeVector2d operator-(const AcGeVector2d& a, const AcGeVector2d& b) {
    return {a.x - b.x, a.y - b.y};
}
constexpr AcGeVector2d operator-(const AcGeVector2d& v) { return {-v.x, -v.y}; }
constexpr AcGeVector2d operator*(const AcGeVector2d& v, double f) { return {v.x * f, v.y * f}; }
constexpr AcGeVector2d operator*(double f, const AcGeVector2d& v) { return v * f; }
constexpr AcGeVector2d operator/(const AcGeVector2d& v, double f) { return {v.x / f, v.y / f}; }

constexpr AcGeVector3d operator-(const AcGePoint3d& a, const AcGePoint3d& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr AcGePoint3d operator+(const AcGePoint3d& p, const AcGeVector3d& v) {
    return {p.x + v.x, p.y + v.y, p.z + v.z};
}
constexpr AcGePoint3d operator-(const AcGePoint3d& p, const AcGeVector3d& v) {
    return {p.x - v.x, p.y - v.y, p.z - v.z};
}
constexpr AcGeVector3d operator+(const AcGeVector3d& a, const AcGeVector3d& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr AcGeVector3d operator-(const AcGeVector3d& a, const AcGeVector3d& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr AcGeVector3d operator-(const AcGeVector3d& v) { return {-v.x, -v.y, -v.z}; }
constexpr AcGeVector3d operator*(const AcGeVector3d& v, double f) { return {v.x * f, v.y * f, v.z * f}; }
constexpr AcGeVector3d operator*(double f, const AcGeVector3d& v) { return v * f; }
constexpr AcGeVector3d operator/(const AcGeVector3d& v, double f) { return {v.x / f, v.y / f, v.z / f}; }

constexpr AcGePoint3d& operator+=(AcGePoint3d& p, const AcGeVector3d& v) { return p = p + v; }
constexpr AcGePoint3d& operator-=(AcGePoint3d& p, const AcGeVector3d& v) { return p = p - v; }
constexpr AcGeVector3d& operator+=(AcGeVector3d& a, const AcGeVector3d& b) { return a = a + b; }
constexpr AcGeVector3d& operator*=(AcGeVector3d& v, double f) { return v = v * f; }

// Equal within the tolerance that holds everywhere.
inline bool operator==(const AcGePoint2d& a, const AcGePoint2d& b) { return a.isEqualTo(b); }
inline bool operator==(const AcGePoint3d& a, const AcGePoint3d& b) { return a.isEqualTo(b); }
inline bool operator==(const AcGeVector2d& a, const AcGeVector2d& b) {
    return (a - b).length() <= AcGeTol{}.equalVector;
}
inline bool operator==(const AcGeVector3d& a, const AcGeVector3d& b) { return (a - b).isZeroLength(); }

// The direction from a to b in the XY plane, from the X axis counter-clockwise, 0 <= angle < 2 pi.
inline double acutAngle(const AcGePoint3d& a, const AcGePoint3d& b) {
    return AcGeVector2d{b.x - a.x, b.y - a.y}.angle();
}
// The point at the distance from p in that direction, at the height of p.
inline AcGePoint3d acutPolar(const AcGePoint3d& p, double angle, double distance) {
    return {p.x + distance * std::cos(angle), p.y + distance * std::sin(angle), p.z};
}
inline double acutDistance(const AcGePoint3d& a, const AcGePoint3d& b) { return a.distanceTo(b); }

// How a failing test shows them.
void PrintTo(const AcGePoint2d& p, std::ostream* out);
void PrintTo(const AcGePoint3d& p, std::ostream* out);
void PrintTo(const AcGeVector2d& v, std::ostream* out);
void PrintTo(const AcGeVector3d& v, std::ostream* out);

// The bodies that take more than a line.

inline double AcGeVector2d::angle() const {
    double a = std::atan2(y, x);
    if (a < 0)
        a += fullTurn;
    return a < fullTurn ? a : 0;
}

inline AcGeVector2d AcGeVector2d::normal() const {
    double l = length();
    return l > 0 ? *this / l : *this;
}

inline AcGeVector2d& AcGeVector2d::rotateBy(double angle) {
    double c = std::cos(angle), s = std::sin(angle);
    return *this = {x * c - y * s, x * s + y * c};
}

inline AcGeVector3d AcGeVector3d::normal() const {
    double l = length();
    return l > 0 ? *this / l : *this;
}

inline double AcGeVector3d::angleTo(const AcGeVector3d& v) const {
    return std::atan2(crossProduct(v).length(), dotProduct(v));
}

inline double AcGeVector3d::angleTo(const AcGeVector3d& v, const AcGeVector3d& reference) const {
    double a = angleTo(v);
    // Rounding must not turn an angle of zero into a full turn.
    bool beyondHalf = a > AcGeTol{}.equalVector && crossProduct(v).dotProduct(reference) < 0;
    return beyondHalf ? fullTurn - a : a;
}

inline AcGeVector3d AcGeVector3d::perpVector() const {
    // Drawing files count on this very choice: near the Z axis a flat entity's X axis follows the world's.
    constexpr double nearZ = 1.0 / 64;
    AcGeVector3d n = normal();
    const AcGeVector3d& side = std::abs(n.x) < nearZ && std::abs(n.y) < nearZ ? kYAxis : kZAxis;
    return side.crossProduct(n).normal();
}

inline bool AcGeVector3d::isParallelTo(const AcGeVector3d& v, const AcGeTol& tol) const {
    return isCodirectionalTo(v, tol) || isCodirectionalTo(-v, tol);
}

inline bool AcGeVector3d::isCodirectionalTo(const AcGeVector3d& v, const AcGeTol& tol) const {
    AcGeVector3d a = normal(), b = v.normal();
    return a.dotProduct(b) > 0 && (a - b).length() <= tol.equalVector;
}

inline bool AcGeVector3d::isPerpendicularTo(const AcGeVector3d& v, const AcGeTol& tol) const {
    return length() > 0 && v.length() > 0 && std::abs(normal().dotProduct(v.normal())) <= tol.equalVector;
}

inline AcGeVector3d& AcGeVector3d::rotateBy(double angle, const AcGeVector3d& axis) {
    AcGeVector3d k = axis.normal();
    double c = std::cos(angle), s = std::sin(angle);
    return *this = *this * c + k.crossProduct(*this) * s + k * (k.dotProduct(*this) * (1 - c));
}
