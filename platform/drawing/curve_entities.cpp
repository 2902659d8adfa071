#include "platform/drawing/curve_entities.h"

#include "platform/geometry/matrix.h"
#include "platform/geometry/plane.h"

static bool isFullTurn(double startAngle, double endAngle) {
    return std::abs(endAngle - startAngle) >= fullTurn - 1e-12;
}

std::unique_ptr<AcDbCurve> AcDbCurve::create(const Curve& curve) {
    std::unique_ptr<AcDbCurve> entity;
    if (std::holds_alternative<LineShape>(curve.shape))
        entity = std::make_unique<AcDbLine>();
    else if (const auto* arc = std::get_if<ArcShape>(&curve.shape);
             arc && isFullTurn(arc->startAngle, arc->endAngle))
        entity = std::make_unique<AcDbCircle>();
    else if (arc)
        entity = std::make_unique<AcDbArc>();
    else if (std::holds_alternative<EllipseShape>(curve.shape))
        entity = std::make_unique<AcDbEllipse>();
    else if (std::holds_alternative<SplineShape>(curve.shape))
        entity = std::make_unique<AcDbSpline>();
    else if (std::holds_alternative<OutlineShape>(curve.shape))
        entity = std::make_unique<AcDbPolyline>();
    else
        entity = std::make_unique<AcDb3dPolyline>();
    entity->setCurve(curve);
    return entity;
}

bool AcDbCurve::isPlanar(AcGePlane* plane) const { return curve().isPlanar(plane); }
double AcDbCurve::length() const { return curve().length(); }
bool AcDbCurve::getArea(double& area) const { return curve().area(area); }
std::vector<AcGePoint3d> AcDbCurve::points(int stepsPerArc) const { return curve().points(stepsPerArc); }

bool AcDbCurve::getStartPoint(AcGePoint3d& point) const { return getPointAtDist(0, point); }

bool AcDbCurve::getEndPoint(AcGePoint3d& point) const {
    Curve own = curve();
    AcGePoint3d min, max;
    if (!own.extents(min, max))
        return false;
    point = own.endPoint();
    return true;
}

bool AcDbCurve::getPointAtDist(double distance, AcGePoint3d& point) const {
    return curve().pointAtDist(distance, point);
}

bool AcDbCurve::getFirstDeriv(const AcGePoint3d& at, AcGeVector3d& derivative) const {
    Curve own = curve();
    double param;
    if (!own.paramAtPoint(at, param))
        return false;
    derivative = own.firstDeriv(param);
    return true;
}

bool AcDbCurve::getClosestPointTo(const AcGePoint3d& given, AcGePoint3d& onCurve) const {
    Curve own = curve();
    AcGePoint3d min, max;
    if (!own.extents(min, max))
        return false;
    onCurve = own.closestPointTo(given);
    return true;
}

bool AcDbCurve::getOffsetCurves(double distance, std::vector<std::unique_ptr<AcDbCurve>>& curves) const {
    const std::vector<Curve> beside = curve().offset(distance);
    for (const Curve& one : beside) {
        curves.push_back(create(one));
        curves.back()->setPropertiesFrom(*this);
    }
    return !beside.empty();
}

bool AcDbCurve::getGeomExtents(AcDbExtents& extents) const {
    AcGePoint3d min, max;
    if (!curve().extents(min, max))
        return false;
    extents = {};
    extents.addPoint(min);
    extents.addPoint(max);
    return true;
}

EntityList AcDbCurve::explode() const {
    Curve own = curve();
    if (!std::holds_alternative<OutlineShape>(own.shape) && !std::holds_alternative<PathShape>(own.shape))
        return {};
    std::vector<double> corners;
    for (double param = own.startParam() + 1; param < own.endParam(); ++param)
        corners.push_back(param);
    EntityList parts;
    for (const Curve& piece : own.splitAtParams(corners)) {
        Curve segment{LineShape{piece.startPoint(), piece.endPoint()}};
        const auto* outline = std::get_if<OutlineShape>(&piece.shape);
        BulgeArc arc;
        if (outline && outline->vertices.size() == 2 &&
            bulgeArc(outline->vertices[0].point, outline->vertices[1].point, outline->vertices[0].bulge,
                     arc)) {
            double start = arc.sweep < 0 ? arc.startAngle + arc.sweep : arc.startAngle;
            AcGePoint3d center = AcGeMatrix3d::planeToWorld(outline->normal) *
                                 AcGePoint3d{arc.center.x, arc.center.y, outline->elevation};
            segment.shape = ArcShape{center, outline->normal, arc.radius, start, start + std::abs(arc.sweep)};
        }
        parts.push_back(create(segment));
        parts.back()->setPropertiesFrom(*this);
    }
    return parts;
}

bool AcDbCurve::transformGeometry(const AcGeMatrix3d& matrix) {
    Curve own = curve();
    return own.transformBy(matrix) && setCurve(own);
}

Curve AcDbCircle::curve() const { return {ArcShape{center, normal, radius}}; }

bool AcDbCircle::setCurve(const Curve& curve) {
    const auto* arc = std::get_if<ArcShape>(&curve.shape);
    if (!arc || !isFullTurn(arc->startAngle, arc->endAngle))
        return false;
    center = arc->center;
    normal = arc->normal;
    radius = arc->radius;
    return true;
}

bool AcDbCircle::transformGeometry(const AcGeMatrix3d& matrix) {
    AcGeVector3d depth = matrix * (normal.normal() * thickness);
    if (!AcDbCurve::transformGeometry(matrix))
        return false;
    thickness = depth.dotProduct(normal.normal());
    return true;
}

bool AcDbCircle::getGeomExtents(AcDbExtents& extents) const {
    if (!AcDbCurve::getGeomExtents(extents))
        return false;
    AcGeVector3d depth = normal.normal() * thickness;
    AcDbExtents other;
    other.addPoint(extents.minPoint + depth);
    other.addPoint(extents.maxPoint + depth);
    extents.addExt(other);
    return true;
}

// Angles may be stored a turn apart, or the end before the start.
Curve AcDbArc::curve() const {
    ArcShape arc = *this;
    const double sweep = std::fmod(endAngle - startAngle, fullTurn);
    arc.endAngle = startAngle + (sweep <= 0 ? sweep + fullTurn : sweep);
    return {arc};
}

bool AcDbEllipse::isClosed() const { return isFullTurn(startAngle, endAngle); }

Curve AcDbEllipse::curve() const {
    EllipseShape ellipse = *this;
    ellipse.endAngle += endAngle <= startAngle ? fullTurn : 0;
    return {ellipse};
}

// Grows with the line's plane, which may be all that does.
double AcDbPolyline::widthAt(const AcGeMatrix3d& place) const {
    const AcGeMatrix3d placed = place * getEcs();
    return width * std::sqrt(placed.axis(0).crossProduct(placed.axis(1)).length());
}

bool AcDbPolyline::transformGeometry(const AcGeMatrix3d& matrix) {
    const double moved = widthAt(matrix);
    if (!AcDbCurve::transformGeometry(matrix))
        return false;
    width = moved;
    return true;
}

AcGeMatrix3d AcDbPolyline::getEcs() const {
    AcGeMatrix3d toWorld = AcGeMatrix3d::planeToWorld(normal);
    return toWorld * AcGeMatrix3d::translation({0, 0, elevation});
}

AcGePoint3d AcDbPolyline::getPointAt(int index) const {
    if (index < 0 || index >= numVerts())
        return {};
    return getEcs() * AcGePoint3d{vertices[index].point.x, vertices[index].point.y, 0};
}
