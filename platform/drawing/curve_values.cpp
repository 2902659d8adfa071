#include "platform/drawing/curve_entities.h"
#include "platform/geometry/curves.h"

Curve AcDbLine::curve() const { return {LineShape{startPoint, endPoint}}; }
Curve AcDbCircle::curve() const { return {ArcShape{center, normal, radius}}; }
Curve AcDbArc::curve() const {
    const double end = endAngle > startAngle ? endAngle : endAngle + 2 * std::numbers::pi;
    return {ArcShape{center, normal, radius, startAngle, end}};
}
Curve AcDbEllipse::curve() const {
    return {EllipseShape{center, normal, majorAxis, radiusRatio, startAngle, endAngle}};
}
Curve AcDbSpline::curve() const { return {SplineShape{degree, controlPoints, knots, weights}}; }
Curve AcDb3dPolyline::curve() const { return {PathShape{vertices, closed}}; }

Curve AcDbPolyline::curve() const {
    OutlineShape outline;
    for (const Vertex& vertex : vertices)
        outline.vertices.push_back({vertex.point, vertex.bulge});
    outline.closed = closed;
    outline.elevation = elevation;
    outline.normal = normal;
    return {outline};
}
