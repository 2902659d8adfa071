#include "platform/editor/drawing_commands/flat_curves.h"

#include "platform/editor/prompts.h"
#include "platform/editor/ucs.h"
#include "platform/geometry/curves.h"

namespace {
AcGeMatrix3d ucsToPlane() { return AcGeMatrix3d::planeToWorld(ucsNormal()).inverse() * ucsMatrix(); }
} // namespace

std::unique_ptr<AcDbPolyline> makeOutline(const std::vector<AcDbPolyline::Vertex>& vertices, double z,
                                          bool closed) {
    const AcGeMatrix3d toPlane = ucsToPlane();
    auto outline = std::make_unique<AcDbPolyline>();
    for (const AcDbPolyline::Vertex& vertex : vertices) {
        const AcGePoint3d p = toPlane * AcGePoint3d{vertex.point.x, vertex.point.y, z};
        outline->addVertex({p.x, p.y}, vertex.bulge);
        outline->elevation = p.z;
    }
    outline->normal = ucsNormal();
    outline->closed = closed;
    return outline;
}

std::unique_ptr<AcDbCircle> makeCircle(const AcGePoint3d& center, double radius) {
    return std::make_unique<AcDbCircle>(ucsToWorld(center), ucsNormal(), radius);
}

std::unique_ptr<AcDbArc> makeArc(const AcGePoint3d& from, const AcGePoint3d& to, double bulge) {
    BulgeArc arc;
    if (!bulgeArc({from.x, from.y}, {to.x, to.y}, bulge, arc))
        return nullptr;
    // An arc runs counter-clockwise, whichever way it was drawn.
    const double first = (arc.sweep > 0 ? arc.startAngle : arc.startAngle + arc.sweep) + ucsAngleInPlane();
    return std::make_unique<AcDbArc>(ucsToWorld({arc.center.x, arc.center.y, from.z}), ucsNormal(),
                                     arc.radius, first, first + std::abs(arc.sweep));
}

double ucsAngleInPlane() {
    const AcGeVector3d x = ucsToPlane() * AcGeVector3d::kXAxis;
    return std::atan2(x.y, x.x);
}

double bulgeAlong(const AcGePoint3d& from, double direction, const AcGePoint3d& to) {
    const double turn = acutAngle(from, to) - direction;
    return std::tan(std::atan2(std::sin(turn), std::cos(turn)) / 2);
}
