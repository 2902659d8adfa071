#include "platform/drawing/text_entities.h"

#include "platform/geometry/matrix.h"

bool AcDbPoint::getGeomExtents(AcDbExtents& extents) const {
    extents = {};
    extents.addPoint(position);
    return true;
}

bool AcDbPoint::transformGeometry(const AcGeMatrix3d& matrix) {
    position.transformBy(matrix);
    return true;
}

// The strokes of a font aren't known here: wide characters are as wide as high, others a good half of it.
static double widthOf(const QString& text, double height) {
    constexpr double narrow = 0.6;
    constexpr char16_t firstWide = 0x2e80;
    double width = 0;
    for (QChar c : text)
        width += c.unicode() >= firstWide ? height : height * narrow;
    return width;
}

bool AcDbText::getGeomExtents(AcDbExtents& extents) const {
    if (textString.trimmed().isEmpty())
        return false;
    double width = widthOf(textString, height) * widthFactor, left = 0, bottom = 0;
    if (horizontalMode == AcDb::kTextCenter || horizontalMode == AcDb::kTextMid)
        left = -width / 2;
    else if (horizontalMode == AcDb::kTextRight)
        left = -width;
    if (verticalMode == AcDb::kTextVertMid || horizontalMode == AcDb::kTextMid)
        bottom = -height / 2;
    else if (verticalMode == AcDb::kTextTop)
        bottom = -height;
    AcGeMatrix3d place = AcGeMatrix3d::planeToWorld(normal);
    AcGeVector3d along = place.axis(0) * std::cos(rotation) + place.axis(1) * std::sin(rotation);
    AcGeVector3d up = normal.normal().crossProduct(along);
    const AcGePoint3d& at = isDefaultAlignment() ? position : alignmentPoint;
    extents = {};
    for (double x : {left, left + width}) {
        for (double y : {bottom, bottom + height})
            extents.addPoint(at + along * x + up * y);
    }
    return true;
}

bool AcDbText::transformGeometry(const AcGeMatrix3d& matrix) {
    AcGeMatrix3d place = AcGeMatrix3d::planeToWorld(normal);
    AcGeVector3d along = matrix * (place.axis(0) * std::cos(rotation) + place.axis(1) * std::sin(rotation));
    AcGeVector3d front = matrix * normal;
    if (along.isZeroLength() || front.isZeroLength())
        return false;
    // A mirrored text stays readable: only its place and its direction follow.
    normal = front.normal();
    AcGeMatrix3d turned = AcGeMatrix3d::planeToWorld(normal);
    rotation = AcGeVector2d{along.dotProduct(turned.axis(0)), along.dotProduct(turned.axis(1))}.angle();
    height *= matrix.scale();
    position.transformBy(matrix);
    alignmentPoint.transformBy(matrix);
    return true;
}

bool AcDbFace::getGeomExtents(AcDbExtents& extents) const {
    extents = {};
    for (const AcGePoint3d& vertex : vertices)
        extents.addPoint(vertex);
    return true;
}

bool AcDbFace::transformGeometry(const AcGeMatrix3d& matrix) {
    for (AcGePoint3d& vertex : vertices)
        vertex.transformBy(matrix);
    return true;
}

bool AcDbAlignedDimension::getGeomExtents(AcDbExtents& extents) const {
    extents = {};
    for (const AcGePoint3d& point : {xLine1Point, xLine2Point, dimLinePoint})
        extents.addPoint(point);
    if (ownTextPosition)
        extents.addPoint(textPosition);
    return true;
}

bool AcDbAlignedDimension::transformGeometry(const AcGeMatrix3d& matrix) {
    for (AcGePoint3d* point : {&xLine1Point, &xLine2Point, &dimLinePoint, &textPosition})
        point->transformBy(matrix);
    return true;
}

bool AcDbRadialDimension::getGeomExtents(AcDbExtents& extents) const {
    extents = {};
    extents.addPoint(center);
    extents.addPoint(chordPoint);
    return true;
}

bool AcDbRadialDimension::transformGeometry(const AcGeMatrix3d& matrix) {
    center.transformBy(matrix);
    chordPoint.transformBy(matrix);
    leaderLength *= matrix.scale();
    return true;
}
