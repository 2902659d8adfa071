#include "platform/solids/sweeps.h"

#include "platform/geometry/matrix.h"
#include "platform/geometry/plane.h"
#include "platform/solids/measures.h"
#include "platform/solids/shapes.h"
#include "platform/solids/soundness.h"
#include "platform/solids/wires.h"

#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <BRepAdaptor_Curve.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepGProp.hxx>
#include <BRepLib.hxx>
#include <BRepOffsetAPI_MakePipeShell.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <BRepTools.hxx>
#include <BRepTools_WireExplorer.hxx>
#include <GProp_GProps.hxx>
#include <TopExp.hxx>
#include <TopoDS.hxx>

namespace {

using Vertices = std::vector<OutlineShape::Vertex>;

// Measuring takes a good part of the time that sweeping does, so it is done once.
struct Swept {
    Swept(const TopoDS_Shape& shape) : solid(shape), volume(roughVolumeOf(shape)) {}

    TopoDS_Shape solid;
    double volume;
};

// The way from which a flat wire is seen to run counter-clockwise.
gp_XYZ windingAxis(const TopoDS_Wire& wire) {
    constexpr int kSteps = 8;
    std::vector<gp_XYZ> points;
    for (BRepTools_WireExplorer edge(wire); edge.More(); edge.Next()) {
        const BRepAdaptor_Curve curve(edge.Current());
        for (int step = 0; step < kSteps; ++step) {
            const double part = double(edge.Orientation() == TopAbs_REVERSED ? kSteps - step : step) / kSteps;
            points.push_back(
                curve.Value(std::lerp(curve.FirstParameter(), curve.LastParameter(), part)).XYZ());
        }
    }
    gp_XYZ axis;
    for (size_t i = 2; i < points.size(); ++i)
        axis += (points[i - 1] - points[0]).Crossed(points[i] - points[0]);
    return axis;
}

// The same edge on a curve that runs the way in which its wire passes it.
TopoDS_Edge runningForwards(const TopoDS_Edge& edge) {
    if (edge.Orientation() != TopAbs_REVERSED)
        return edge;
    double from, to;
    const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, from, to);
    return BRepBuilderAPI_MakeEdge(curve->Reversed(), TopExp::LastVertex(edge), TopExp::FirstVertex(edge),
                                   curve->ReversedParameter(to), curve->ReversedParameter(from));
}

// The outline of a section that sets out that way. The modeller mixes up the edges in the mitres of a round
// profile, unless it begins with a straight edge and is seen counter-clockwise from behind.
TopoDS_Wire profileOf(const TopoDS_Shape& face, const AcGeVector3d& way) {
    TopoDS_Wire outline = BRepTools::OuterWire(TopoDS::Face(face));
    if (windingAxis(outline).Dot({way.x, way.y, way.z}) > 0)
        outline.Reverse();
    std::vector<TopoDS_Edge> edges;
    for (BRepTools_WireExplorer edge(outline); edge.More(); edge.Next())
        edges.push_back(runningForwards(edge.Current()));
    const auto isStraight = [](const TopoDS_Edge& edge) {
        return BRepAdaptor_Curve(edge).GetType() == GeomAbs_Line;
    };
    std::ranges::rotate(edges, std::ranges::find_if(edges, isStraight));
    const BRep_Builder builder;
    TopoDS_Wire wire;
    builder.MakeWire(wire);
    for (const TopoDS_Edge& edge : edges)
        builder.Add(wire, edge);
    wire.Closed(true);
    return wire;
}

TopoDS_Shape pipe(const TopoDS_Shape& face, const Curve& path) {
    const TopoDS_Wire spine = wireOf(path);
    if (spine.IsNull())
        return {};
    return attempt([&] {
        BRepOffsetAPI_MakePipeShell pipe(spine);
        // The profile keeps its upright in a flat path; one that winds through space turns it along.
        AcGePlane plane;
        if (path.isPlanar(&plane))
            pipe.SetMode(dir(plane.normal));
        else
            pipe.SetMode(false);
        pipe.SetTransitionMode(BRepBuilderAPI_RightCorner);
        pipe.Add(profileOf(face, path.firstDeriv(path.startParam())));
        pipe.Build();
        if (!pipe.IsDone() || !pipe.MakeSolid())
            return TopoDS_Shape();
        // Where an arc meets a corner, the mitre's edges stray a little farther than the modeller has noted.
        constexpr double kStraying = 1e-5;
        BRepLib::SameParameter(pipe.Shape(), kStraying, true);
        return pipe.Shape();
    });
}

// Of the segment that begins at a vertex, at its start or its end.
AcGeVector2d direction(const OutlineShape& path, size_t segment, bool atEnd) {
    const auto& [point, bulge] = path.vertices[segment];
    AcGeVector2d chord = path.vertices[(segment + 1) % path.vertices.size()].point - point;
    return chord.rotateBy((atEnd ? 2 : -2) * std::atan(bulge));
}

// What the solid must hold: the section times the way of its centre, which is longer on the outside of bends
// and mitred corners.
double expectedVolume(const TopoDS_Shape& face, const OutlineShape& path) {
    GProp_GProps section;
    BRepGProp::SurfaceProperties(face, section);
    const AcGePoint3d flat =
        AcGeMatrix3d::planeToWorld(path.normal).inverse() * toPoint(section.CentreOfMass());
    const AcGeVector2d start = direction(path, 0, false).normal();
    const double toRight = start.crossProduct(path.vertices[0].point - AcGePoint2d{flat.x, flat.y});

    const size_t segments = path.vertices.size() - (path.closed ? 0 : 1);
    double turns = 0;
    for (size_t i = 0; i < segments; ++i) {
        turns += 4 * std::atan(path.vertices[i].bulge);
        if (i > 0 || path.closed)
            turns += 2 * std::tan(turnBetween(direction(path, (i + segments - 1) % segments, true),
                                              direction(path, i, false)) /
                                  2);
    }
    return section.Mass() * (Curve{path}.length() + toRight * turns);
}

// The same closed path from the middle of its first edge, if that is straight, and the face there.
bool startMidEdge(OutlineShape& path, TopoDS_Shape& face) {
    Vertices& v = path.vertices;
    if (!path.closed || v[0].bulge != 0)
        return false;
    const AcGeVector2d half = (v[1].point - v[0].point) / 2;
    v.insert(v.begin() + 1, {v[0].point + half});
    std::rotate(v.begin(), v.begin() + 1, v.end());
    const AcGeVector3d way = AcGeMatrix3d::planeToWorld(path.normal) * AcGeVector3d{half.x, half.y, 0};
    gp_Trsf move;
    move.SetTranslation({way.x, way.y, way.z});
    face.Move(TopLoc_Location(move));
    return true;
}

bool divideArcs(OutlineShape& path) {
    constexpr int kSteps = 24;
    Vertices divided;
    for (size_t i = 0; i < path.vertices.size(); ++i) {
        const auto& [from, bulge] = path.vertices[i];
        divided.push_back({from});
        BulgeArc arc;
        if (!bulgeArc(from, path.vertices[(i + 1) % path.vertices.size()].point, bulge, arc))
            continue;
        for (int step = 1; step < kSteps; ++step) {
            const double angle = arc.startAngle + arc.sweep * step / kSteps;
            divided.push_back({arc.center + AcGeVector2d{std::cos(angle), std::sin(angle)} * arc.radius});
        }
    }
    const bool any = divided.size() > path.vertices.size();
    path.vertices = std::move(divided);
    return any;
}

// The modeller now and then loses pieces, or leaves them loose, at sharp corners: where a closed path begins
// in one, and where arcs meet in one. Then another start helps, or straight steps in place of the arcs.
Swept sweepOutline(const TopoDS_Shape& face, OutlineShape path) {
    dropEmptySegments(path);
    if (path.vertices.size() < 2)
        return TopoDS_Shape();
    const double expected = expectedVolume(face, path);
    const auto isWhole = [&](const Swept& swept) {
        constexpr double kNear = 0.005;
        return std::abs(std::abs(swept.volume) - expected) <= kNear * expected && isSound(swept.solid);
    };
    const Swept first = pipe(face, Curve{path});
    if (isWhole(first))
        return first;
    TopoDS_Shape moved = face;
    const bool startsAnew = startMidEdge(path, moved);
    if (startsAnew) {
        if (const Swept again = pipe(moved, Curve{path}); isWhole(again))
            return again;
    }
    if (divideArcs(path)) {
        if (!startsAnew)
            startMidEdge(path, moved);
        if (const Swept again = pipe(moved, Curve{path}); isWhole(again))
            return again;
    }
    return isSound(first.solid) ? first : TopoDS_Shape();
}

Swept alongPath(const TopoDS_Shape& face, const Curve& path) {
    if (auto* line = std::get_if<LineShape>(&path.shape))
        return BRepPrimAPI_MakePrism(face, gp_Vec(pnt(line->startPoint), pnt(line->endPoint))).Shape();
    if (auto* arc = std::get_if<ArcShape>(&path.shape)) {
        const gp_Ax1 axis(pnt(arc->center), dir(arc->normal));
        return BRepPrimAPI_MakeRevol(face, axis, path.endParam() - path.startParam()).Shape();
    }
    if (auto* outline = std::get_if<OutlineShape>(&path.shape))
        return sweepOutline(face, *outline);
    // A leg that is too short for its mitres leaves the modeller with loose faces, and it doesn't say so.
    const TopoDS_Shape solid = pipe(face, path);
    return !std::holds_alternative<PathShape>(path.shape) || isSound(solid) ? solid : TopoDS_Shape();
}

} // namespace

TopoDS_Shape sweep(const TopoDS_Shape& face, const Curve& path) {
    constexpr double kNothing = 1e-6;
    const auto [solid, volume] = alongPath(face, path);
    if (std::abs(volume) < kNothing)
        return {};
    return volume < 0 ? solid.Reversed() : solid;
}
