#pragma once

#include "kivadd/export.h"
#include "platform/geometry/matrix.h"

// From the coordinates of a system, given by its origin and a point on the X and Y axes, to world
// coordinates.
KIVADD_API AcGeMatrix3d kiv_GetUcsMatrix(const AcGePoint3d& origin, const AcGePoint3d& onX,
                                         const AcGePoint3d& onY);

// Carries one system, given by its origin and a point on each axis, onto another.
KIVADD_API AcGeMatrix3d kiv_GetTransformMatrix(const AcGePoint3d& fromOrigin, const AcGePoint3d& fromX,
                                               const AcGePoint3d& fromY, const AcGePoint3d& fromZ,
                                               const AcGePoint3d& toOrigin, const AcGePoint3d& toX,
                                               const AcGePoint3d& toY, const AcGePoint3d& toZ);

// Makes a system the current one.
KIVADD_API void kiv_Ucs3Point(const AcGePoint3d& origin, const AcGePoint3d& onX, const AcGePoint3d& onY);

// The coordinate system that is current while this lives; afterwards the one before it is again.
class KIVADD_API TemporaryUcs {
public:
    TemporaryUcs(); // the world system
    // The points are in world coordinates, whatever system is current.
    TemporaryUcs(const AcGePoint3d& origin, const AcGePoint3d& onX, const AcGePoint3d& onY);
    ~TemporaryUcs();
    TemporaryUcs(const TemporaryUcs&) = delete;
    TemporaryUcs& operator=(const TemporaryUcs&) = delete;
};

KIVADD_API AcGePoint3d kiv_Point2dTo3d(const AcGePoint2d& point);
KIVADD_API AcGePoint2d kiv_Point3dTo2d(const AcGePoint3d& point);
KIVADD_API AcGePoint3d kiv_MidPoint(const AcGePoint3d& a, const AcGePoint3d& b);
KIVADD_API AcGePoint2d kiv_MidPoint(const AcGePoint2d& a, const AcGePoint2d& b);
