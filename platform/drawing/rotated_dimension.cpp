#include "platform/drawing/rotated_dimension.h"

#include "platform/geometry/plane.h"

AcGeVector3d AcDbRotatedDimension::direction() const {
    const AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(normal);
    return plane.axis(0) * std::cos(rotation) + plane.axis(1) * std::sin(rotation);
}

AcGePoint3d AcDbRotatedDimension::measuredEnd() const {
    return AcGeLine3d{xLine1Point, direction()}.closestPointTo(xLine2Point);
}

bool AcDbRotatedDimension::getGeomExtents(AcDbExtents& extents) const {
    AcDbAlignedDimension::getGeomExtents(extents);
    for (const AcGePoint3d& point : {xLine1Point, xLine2Point})
        extents.addPoint(AcGeLine3d{dimLinePoint, direction()}.closestPointTo(point));
    return true;
}

bool AcDbRotatedDimension::transformGeometry(const AcGeMatrix3d& matrix) {
    const AcGeVector3d along = matrix * direction(), front = matrix * normal;
    if (along.isZeroLength() || front.isZeroLength())
        return false;
    normal = front.normal();
    const AcGeVector3d inPlane = AcGeMatrix3d::planeToWorld(normal).inverse() * along;
    rotation = AcGeVector2d{inPlane.x, inPlane.y}.angle();
    return AcDbAlignedDimension::transformGeometry(matrix);
}
