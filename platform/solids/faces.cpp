/*
 * Assembles faces and solids directly from vertices, edges and wires. Neighbouring faces have to
 * hold the very same edge, once forward and once reversed, and both ways of building see to that.
 * Walls between two wires share the posts at their corners, while a polyhedron keeps each new edge
 * in a table until the second face asks for it.
 */
#include "platform/solids/faces.h"

#include "platform/solids/shapes.h"

#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <Geom2d_Line.hxx>
#include <Geom_Circle.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <TopExp.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Iterator.hxx>

#include <map>

namespace {

AcGePoint3d pointOf(const TopoDS_Vertex& vertex) { return toPoint(BRep_Tool::Pnt(vertex)); }

std::vector<TopoDS_Edge> edgesOf(const TopoDS_Shape& wire) {
    std::vector<TopoDS_Edge> edges;
    if (!wire.IsNull() && wire.Closed()) {
        for (TopoDS_Iterator edge(wire); edge.More(); edge.Next())
            edges.push_back(TopoDS::Edge(edge.Value()));
    }
    return edges;
}

// The posts stand on the start and the end of the foot. A wall that goes all round has one post for both.
struct Wall {
    TopoDS_Edge foot, head, firstPost, lastPost;

    TopoDS_Shape face() const {
        double from, to;
        const auto circle = Handle(Geom_Circle)::DownCast(BRep_Tool::Curve(foot, from, to));
        if (circle)
            return roundFace(*circle, from, to);
        const AcGePoint3d start = pointOf(TopExp::FirstVertex(foot)), end = pointOf(TopExp::LastVertex(foot));
        // For a foot along x and a rise along z this gives -y, the right-hand side of the foot,
        // which is outside when the wire runs counter-clockwise.
        return flatFace(start, (end - start).crossProduct(rise()), {rim()});
    }

private:
    AcGeVector3d rise() const {
        return pointOf(TopExp::LastVertex(firstPost)) - pointOf(TopExp::FirstVertex(firstPost));
    }

    TopoDS_Wire rim() const {
        const BRep_Builder builder;
        TopoDS_Wire wire;
        builder.MakeWire(wire);
        builder.Add(wire, foot);
        builder.Add(wire, lastPost);
        builder.Add(wire, head.Reversed());
        builder.Add(wire, firstPost.Reversed());
        wire.Closed(true);
        return wire;
    }

    // On a round surface each edge has to be told where it runs: by angle and height.
    TopoDS_Face roundFace(const Geom_Circle& circle, double from, double to) const {
        const BRep_Builder builder;
        TopoDS_Face face;
        builder.MakeFace(face, new Geom_CylindricalSurface(circle.Position(), circle.Radius()), kFlush);
        // A circle whose axis points against the rise runs clockwise about it, as a hole does.
        // Heights on the cylinder count along that axis, so a rise of 5 then puts the head at -5.
        const bool isHollow = dir(rise()).Dot(circle.Axis().Direction()) < 0;
        const double up = isHollow ? -1 : 1;
        // The edge's own parameter serves as the angle, so the head must share the foot's axis and
        // starting direction.
        const auto level = [](double height) { return new Geom2d_Line({0, height}, gp::DX2d()); };
        const auto upright = [&](double angle) { return new Geom2d_Line({angle, 0}, {0, up}); };
        builder.UpdateEdge(foot, level(0), face, kFlush);
        builder.UpdateEdge(head, level(up * rise().length()), face, kFlush);
        if (firstPost.IsSame(lastPost)) {
            // The single post is a seam with two curves: the first for the post going up at the
            // end angle, the second for the reversed post at the start angle.
            builder.UpdateEdge(firstPost, upright(to), upright(from), face, kFlush);
        } else {
            builder.UpdateEdge(firstPost, upright(from), face, kFlush);
            builder.UpdateEdge(lastPost, upright(to), face, kFlush);
        }
        // This comes before the rim is added: Add stores a part relative to its parent's
        // orientation, so the rim keeps its direction. Turned afterwards, it would run backwards.
        if (isHollow)
            face.Reverse();
        builder.Add(face, rim());
        return face;
    }
};

} // namespace

TopoDS_Shape flatFace(const AcGePoint3d& point, const AcGeVector3d& normal, const Shapes& wires) {
    const BRep_Builder builder;
    TopoDS_Face face;
    builder.MakeFace(face, new Geom_Plane(pnt(point), dir(normal)), kFlush);
    for (const TopoDS_Shape& wire : wires)
        builder.Add(face, wire);
    return face;
}

Shapes wallsBetween(const TopoDS_Shape& from, const TopoDS_Shape& to) {
    const std::vector<TopoDS_Edge> feet = edgesOf(from), heads = edgesOf(to);
    if (feet.empty() || feet.size() != heads.size())
        throw Standard_Failure("wires that don't match");
    std::vector<TopoDS_Edge> posts;
    // One post per corner serves the walls on both sides. Each foot must begin where the one
    // before it ends, or its last post would stand elsewhere.
    for (size_t i = 0; i < feet.size(); ++i)
        posts.push_back(BRepBuilderAPI_MakeEdge(TopExp::FirstVertex(feet[i]), TopExp::FirstVertex(heads[i])));
    Shapes walls;
    // With a single edge the modulo gives the same post twice, which roundFace takes as a seam.
    for (size_t i = 0; i < feet.size(); ++i)
        walls.push_back(Wall{feet[i], heads[i], posts[i], posts[(i + 1) % posts.size()]}.face());
    return walls;
}

TopoDS_Shape solidWithin(const Shapes& faces) {
    const BRep_Builder builder;
    TopoDS_Shell shell;
    builder.MakeShell(shell);
    for (const TopoDS_Shape& face : faces)
        builder.Add(shell, face);
    shell.Closed(true);
    TopoDS_Solid solid;
    builder.MakeSolid(solid);
    builder.Add(solid, shell);
    return solid;
}

TopoDS_Shape polyhedron(const std::vector<AcGePoint3d>& corners,
                        const std::vector<std::vector<size_t>>& faces) {
    const BRep_Builder builder;
    std::vector<TopoDS_Vertex> vertices(corners.size());
    for (size_t i = 0; i < corners.size(); ++i)
        builder.MakeVertex(vertices[i], pnt(corners[i]), kFlush);
    // An edge waits here for the second face, which passes it the other way.
    std::map<std::pair<size_t, size_t>, TopoDS_Edge> waiting;
    // A face passing from 2 to 5 files the edge under {2, 5}. Its neighbour passes from 5 to 2,
    // looks up {2, 5} and takes the edge out, reversed. Two faces passing it the same way would
    // not pair up.
    const auto edgeBetween = [&](size_t from, size_t to) -> TopoDS_Shape {
        if (const auto fellow = waiting.extract({to, from}))
            return fellow.mapped().Reversed();
        TopoDS_Edge& edge = waiting[{from, to}];
        const AcGeVector3d way = corners[to] - corners[from];
        builder.MakeEdge(edge, new Geom_Line(pnt(corners[from]), dir(way)), kFlush);
        builder.Add(edge, vertices[from].Oriented(TopAbs_FORWARD));
        builder.Add(edge, vertices[to].Oriented(TopAbs_REVERSED));
        builder.Range(edge, 0, way.length());
        return edge;
    };
    Shapes made;
    for (const std::vector<size_t>& face : faces) {
        const AcGePoint3d& first = corners[face.front()];
        AcGeVector3d normal;
        TopoDS_Wire rim;
        builder.MakeWire(rim);
        for (size_t i = 0; i < face.size(); ++i) {
            const size_t from = face[i], to = face[(i + 1) % face.size()];
            builder.Add(rim, edgeBetween(from, to));
            // Summing over the whole rim gives the right direction even with dents or corners in
            // line. A square with side 2 gives 4 + 4 = 8 along the normal, twice its area.
            normal += (corners[from] - first).crossProduct(corners[to] - first);
        }
        rim.Closed(true);
        made.push_back(flatFace(first, normal, {rim}));
    }
    return solidWithin(made);
}
