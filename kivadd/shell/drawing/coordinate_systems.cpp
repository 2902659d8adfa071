/*
 * Builds matrices from points on the axes of coordinate systems, switches the editor's current
 * system, and converts and halves points. The matrix functions only compute, while kiv_Ucs3Point
 * and TemporaryUcs act on the editor. A TemporaryUcs changes the system when constructed and takes
 * that back when destroyed, so nested ones have to end in reverse order.
 */
#include "kivadd/shell/drawing/coordinate_systems.h"

#include "kivadd/shell/drawing/command_bracket.h"
#include "platform/editor/commands.h"
#include "platform/editor/prompts.h"

AcGeMatrix3d kiv_GetUcsMatrix(const AcGePoint3d& origin, const AcGePoint3d& onX, const AcGePoint3d& onY) {
    // Only directions count: from origin (0,0,0), an onX of (5,0,0) gives x = (1,0,0). y isn't
    // squared up to x, so the points must form a right angle at origin or the matrix skews.
    const AcGeVector3d x = (onX - origin).normal(), y = (onY - origin).normal();
    return AcGeMatrix3d().setCoordSystem(origin, x, y, x.crossProduct(y).normal());
}

AcGeMatrix3d kiv_GetTransformMatrix(const AcGePoint3d& fromOrigin, const AcGePoint3d& fromX,
                                    const AcGePoint3d& fromY, const AcGePoint3d& fromZ,
                                    const AcGePoint3d& toOrigin, const AcGePoint3d& toX,
                                    const AcGePoint3d& toY, const AcGePoint3d& toZ) {
    return AcGeMatrix3d().setToAlignCoordSys(fromOrigin, (fromX - fromOrigin).normal(),
                                             (fromY - fromOrigin).normal(), (fromZ - fromOrigin).normal(),
                                             toOrigin, (toX - toOrigin).normal(), (toY - toOrigin).normal(),
                                             (toZ - toOrigin).normal());
}

void kiv_Ucs3Point(const AcGePoint3d& origin, const AcGePoint3d& onX, const AcGePoint3d& onY) {
    acedCommand("UCS", {"n", "3", origin, onX, onY});
}

TemporaryUcs::TemporaryUcs() { kiv_SETWCS(); }

TemporaryUcs::TemporaryUcs(const AcGePoint3d& origin, const AcGePoint3d& onX, const AcGePoint3d& onY) {
    // The command reads points in the current system, hence the conversion, which is finished for
    // all three before the system changes.
    kiv_Ucs3Point(worldToUcs(origin), worldToUcs(onX), worldToUcs(onY));
}

TemporaryUcs::~TemporaryUcs() { kiv_SETPUCS(); }

AcGePoint3d kiv_Point2dTo3d(const AcGePoint2d& point) { return {point.x, point.y, 0}; }
AcGePoint2d kiv_Point3dTo2d(const AcGePoint3d& point) { return {point.x, point.y}; }
AcGePoint3d kiv_MidPoint(const AcGePoint3d& a, const AcGePoint3d& b) {
    return {(a.x + b.x) / 2, (a.y + b.y) / 2, (a.z + b.z) / 2};
}
AcGePoint2d kiv_MidPoint(const AcGePoint2d& a, const AcGePoint2d& b) {
    return {(a.x + b.x) / 2, (a.y + b.y) / 2};
}
