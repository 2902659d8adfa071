#include "platform/solids/wires.h"

#include "platform/geometry/curve_pieces.h"
#include "platform/geometry/matrix.h"
#include "platform/solids/shapes.h"

#include <BRep_Builder.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Ellipse.hxx>
#include <TopoDS_Edge.hxx>

namespace {

// Strings edges together so that neighbours share their vertex; that is what makes a face or a sweep of
// them clean.
class WireBuilder {
public:
    WireBuilder() { builder.MakeWire(wire); }

    void begin(const gp_Pnt& point) { first = last = BRepBuilderAPI_MakeVertex(point); }

    void line(const gp_Pnt& to, bool closing) {
        if (BRep_Tool::Pnt(last).Distance(to) > kShortest)
            add([&](const TopoDS_Vertex& end) { return BRepBuilderAPI_MakeEdge(last, end); }, to, closing);
    }

    void curve(const Handle(Geom_Curve) & curve, double from, double to, const gp_Pnt& end, bool closing) {
        add([&](const TopoDS_Vertex& v) { return BRepBuilderAPI_MakeEdge(curve, last, v, from, to); }, end,
            closing);
    }

    TopoDS_Wire finish(bool closed) {
        if (empty)
            return {};
        wire.Closed(closed && last.IsSame(first));
        return wire;
    }

private:
    template <class Make> void add(Make make, const gp_Pnt& to, bool closing) {
        const TopoDS_Vertex end = closing ? first : TopoDS_Vertex(BRepBuilderAPI_MakeVertex(to));
        BRepBuilderAPI_MakeEdge edge = make(end);
        if (!edge.IsDone())
            return;
        builder.Add(wire, edge.Edge());
        last = end;
        empty = false;
    }

    BRep_Builder builder;
    TopoDS_Wire wire;
    TopoDS_Vertex first, last;
    bool empty = true;
};

void addOutline(WireBuilder& wire, OutlineShape outline) {
    // An arc has to begin where the last edge has ended. Some are written a millionth long, and in the world
    // that may be less.
    dropEmptySegments(outline, 1.1 * kShortest);
    const auto& vertices = outline.vertices;
    if (vertices.size() < 2)
        return;
    const AcGeMatrix3d toWorld = AcGeMatrix3d::planeToWorld(outline.normal);
    const auto world = [&](const AcGePoint2d& p) {
        return toWorld * AcGePoint3d{p.x, p.y, outline.elevation};
    };

    wire.begin(pnt(world(vertices[0].point)));
    const size_t segments = outline.closed ? vertices.size() : vertices.size() - 1;
    for (size_t i = 0; i < segments; ++i) {
        const auto& from = vertices[i];
        const auto& to = vertices[(i + 1) % vertices.size()];
        const bool closing = outline.closed && i + 1 == segments;
        BulgeArc arc;
        if (!bulgeArc(from.point, to.point, from.bulge, arc)) {
            wire.line(pnt(world(to.point)), closing);
            continue;
        }
        // A circle about the opposite normal runs clockwise.
        const AcGeVector3d x = toWorld * AcGeVector3d{std::cos(arc.startAngle), std::sin(arc.startAngle), 0};
        const AcGeVector3d normal = toWorld * AcGeVector3d{0, 0, arc.sweep > 0 ? 1.0 : -1.0};
        const gp_Ax2 axes(pnt(world(arc.center)), dir(normal), dir(x));
        wire.curve(new Geom_Circle(axes, arc.radius), 0, std::abs(arc.sweep), pnt(world(to.point)), closing);
    }
}

void addPath(WireBuilder& wire, const PathShape& path) {
    if (path.vertices.empty())
        return;
    wire.begin(pnt(path.vertices.front()));
    for (size_t i = 1; i < path.vertices.size(); ++i) {
        const bool closing = path.closed && i + 1 == path.vertices.size() &&
                             path.vertices[i].distanceTo(path.vertices.front()) <= kShortest;
        wire.line(pnt(path.vertices[i]), closing);
    }
    if (path.closed)
        wire.line(pnt(path.vertices.front()), true);
}

void addCurve(WireBuilder& wire, const Handle(Geom_Curve) & curve, double from, double to) {
    const gp_Pnt start = curve->Value(from), end = curve->Value(to);
    wire.begin(start);
    wire.curve(curve, from, to, end, start.Distance(end) <= kShortest);
}

} // namespace

TopoDS_Wire wireOf(const Curve& curve) {
    WireBuilder wire;
    const bool closed = curve.isClosed();
    try {
        if (auto* line = std::get_if<LineShape>(&curve.shape)) {
            wire.begin(pnt(line->startPoint));
            wire.line(pnt(line->endPoint), false);
        } else if (auto* arc = std::get_if<ArcShape>(&curve.shape)) {
            const AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(arc->normal);
            const gp_Ax2 axes(pnt(arc->center), dir(arc->normal), dir(plane.axis(0)));
            if (arc->radius > kShortest)
                addCurve(wire, new Geom_Circle(axes, arc->radius), curve.startParam(), curve.endParam());
        } else if (auto* ellipse = std::get_if<EllipseShape>(&curve.shape)) {
            const double major = ellipse->majorAxis.length(), minor = major * ellipse->radiusRatio;
            if (minor > kShortest && minor <= major) {
                const gp_Ax2 axes(pnt(ellipse->center), dir(ellipse->normal), dir(ellipse->majorAxis));
                addCurve(wire, new Geom_Ellipse(axes, major, minor), curve.startParam(), curve.endParam());
            }
        } else if (auto* spline = std::get_if<SplineShape>(&curve.shape)) {
            if (const Handle(Geom_Curve) c = geomSpline(*spline); !c.IsNull())
                addCurve(wire, c, c->FirstParameter(), c->LastParameter());
        } else if (auto* outline = std::get_if<OutlineShape>(&curve.shape)) {
            addOutline(wire, *outline);
        } else if (auto* path = std::get_if<PathShape>(&curve.shape)) {
            addPath(wire, *path);
        }
    } catch (const Standard_Failure&) {
        return {};
    }
    return wire.finish(closed);
}
