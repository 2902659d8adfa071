#pragma once

// A transformation of space: a 4 x 4 matrix whose first three columns are the images of the axes and whose
// fourth is the image of the origin. A new one changes nothing. (a * b) does b first, then a.

#include "platform/geometry/points.h"

class AcGeMatrix3d {
public:
    double entry[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    // From the coordinates of a system with these axes (any lengths and angles) into the world's.
    AcGeMatrix3d& setCoordSystem(const AcGePoint3d& origin, const AcGeVector3d& x, const AcGeVector3d& y,
                                 const AcGeVector3d& z);

    // Carries the first system onto the second.
    AcGeMatrix3d& setToAlignCoordSys(const AcGePoint3d& fromOrigin, const AcGeVector3d& fromX,
                                     const AcGeVector3d& fromY, const AcGeVector3d& fromZ,
                                     const AcGePoint3d& toOrigin, const AcGeVector3d& toX,
                                     const AcGeVector3d& toY, const AcGeVector3d& toZ);

    static AcGeMatrix3d translation(const AcGeVector3d& way);
    static AcGeMatrix3d rotation(double angle, const AcGeVector3d& axis, const AcGePoint3d& center = {});
    // At the plane through the point with that normal.
    static AcGeMatrix3d mirroring(const AcGePoint3d& onPlane, const AcGeVector3d& normal);
    static AcGeMatrix3d scaling(const AcGeScale3d& factors, const AcGePoint3d& center = {});
    static AcGeMatrix3d scaling(double factor, const AcGePoint3d& center = {});
    // From the own coordinate system of a flat entity with this normal into the world's.
    static AcGeMatrix3d planeToWorld(const AcGeVector3d& normal);

    AcGePoint3d origin() const { return {entry[0][3], entry[1][3], entry[2][3]}; }
    // The image of the X (0), Y (1) or Z (2) axis.
    AcGeVector3d axis(int i) const { return {entry[0][i], entry[1][i], entry[2][i]}; }

    // Below zero when the matrix mirrors, zero when it flattens space.
    double det() const { return axis(0).crossProduct(axis(1)).dotProduct(axis(2)); }
    // By how much lengths grow; the mean of the directions where it isn't the same for all.
    double scale() const { return std::cbrt(std::abs(det())); }
    // Undoes this matrix, whatever the angles between its axes. One that flattens space can't be undone: the
    // answer is then a matrix that changes nothing.
    AcGeMatrix3d inverse() const;

    bool operator==(const AcGeMatrix3d&) const = default;
};

inline AcGePoint3d operator*(const AcGeMatrix3d& m, const AcGePoint3d& p) {
    return m.origin() + m.axis(0) * p.x + m.axis(1) * p.y + m.axis(2) * p.z;
}

inline AcGeVector3d operator*(const AcGeMatrix3d& m, const AcGeVector3d& v) {
    return m.axis(0) * v.x + m.axis(1) * v.y + m.axis(2) * v.z;
}

inline AcGeMatrix3d operator*(const AcGeMatrix3d& a, const AcGeMatrix3d& b) {
    return AcGeMatrix3d{}.setCoordSystem(a * b.origin(), a * b.axis(0), a * b.axis(1), a * b.axis(2));
}

inline AcGePoint3d& AcGePoint3d::transformBy(const AcGeMatrix3d& m) { return *this = m * *this; }
inline AcGeVector3d& AcGeVector3d::transformBy(const AcGeMatrix3d& m) { return *this = m * *this; }

inline AcGeMatrix3d& AcGeMatrix3d::setCoordSystem(const AcGePoint3d& origin, const AcGeVector3d& x,
                                                  const AcGeVector3d& y, const AcGeVector3d& z) {
    return *this = {{{x.x, y.x, z.x, origin.x},
                     {x.y, y.y, z.y, origin.y},
                     {x.z, y.z, z.z, origin.z},
                     {0, 0, 0, 1}}};
}

inline AcGeMatrix3d& AcGeMatrix3d::setToAlignCoordSys(const AcGePoint3d& fromOrigin,
                                                      const AcGeVector3d& fromX, const AcGeVector3d& fromY,
                                                      const AcGeVector3d& fromZ, const AcGePoint3d& toOrigin,
                                                      const AcGeVector3d& toX, const AcGeVector3d& toY,
                                                      const AcGeVector3d& toZ) {
    AcGeMatrix3d from, to;
    from.setCoordSystem(fromOrigin, fromX, fromY, fromZ);
    to.setCoordSystem(toOrigin, toX, toY, toZ);
    return *this = to * from.inverse();
}

inline AcGeMatrix3d AcGeMatrix3d::translation(const AcGeVector3d& way) {
    return AcGeMatrix3d{}.setCoordSystem(AcGePoint3d{} + way, AcGeVector3d::kXAxis, AcGeVector3d::kYAxis,
                                         AcGeVector3d::kZAxis);
}

inline AcGeMatrix3d AcGeMatrix3d::rotation(double angle, const AcGeVector3d& axis,
                                           const AcGePoint3d& center) {
    AcGeVector3d x = AcGeVector3d::kXAxis, y = AcGeVector3d::kYAxis, z = AcGeVector3d::kZAxis;
    AcGeVector3d toOrigin = AcGePoint3d{} - center;
    return AcGeMatrix3d{}.setCoordSystem(center + toOrigin.rotateBy(angle, axis), x.rotateBy(angle, axis),
                                         y.rotateBy(angle, axis), z.rotateBy(angle, axis));
}

inline AcGeMatrix3d AcGeMatrix3d::mirroring(const AcGePoint3d& onPlane, const AcGeVector3d& normal) {
    AcGeVector3d n = normal.normal();
    auto mirrored = [&](const AcGeVector3d& v) { return v - n * (2 * n.dotProduct(v)); };
    return AcGeMatrix3d{}.setCoordSystem(onPlane + mirrored(AcGePoint3d{} - onPlane),
                                         mirrored(AcGeVector3d::kXAxis), mirrored(AcGeVector3d::kYAxis),
                                         mirrored(AcGeVector3d::kZAxis));
}

inline AcGeMatrix3d AcGeMatrix3d::scaling(const AcGeScale3d& f, const AcGePoint3d& c) {
    return AcGeMatrix3d{}.setCoordSystem({c.x * (1 - f.sx), c.y * (1 - f.sy), c.z * (1 - f.sz)}, {f.sx, 0, 0},
                                         {0, f.sy, 0}, {0, 0, f.sz});
}

inline AcGeMatrix3d AcGeMatrix3d::scaling(double factor, const AcGePoint3d& center) {
    return scaling(AcGeScale3d{factor, factor, factor}, center);
}

inline AcGeMatrix3d AcGeMatrix3d::planeToWorld(const AcGeVector3d& normal) {
    AcGeVector3d z = normal.normal(), x = z.perpVector();
    return AcGeMatrix3d{}.setCoordSystem({}, x, z.crossProduct(x), z);
}

inline AcGeMatrix3d AcGeMatrix3d::inverse() const {
    AcGeVector3d x = axis(0), y = axis(1), z = axis(2);
    double d = det();
    constexpr double flat = 1e-14; // the volume left of a unit cube, for axes of any length
    if (std::abs(d) <= flat * x.length() * y.length() * z.length())
        return {};
    // The rows of the inverse are square to the other two axes.
    AcGeVector3d rx = y.crossProduct(z) / d, ry = z.crossProduct(x) / d, rz = x.crossProduct(y) / d;
    AcGeVector3d o = origin() - AcGePoint3d{};
    return {{{rx.x, rx.y, rx.z, -rx.dotProduct(o)},
             {ry.x, ry.y, ry.z, -ry.dotProduct(o)},
             {rz.x, rz.y, rz.z, -rz.dotProduct(o)},
             {0, 0, 0, 1}}};
}
