#include "platform/solids/solid_mesh.h"

#include "platform/solids/faces.h"
#include "platform/solids/shapes.h"
#include "platform/solids/solids.h"

#include <Bnd_Box.hxx>
#include <BRep_Tool.hxx>
#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_Copy.hxx>
#include <BRepMesh_IncrementalMesh.hxx>
#include <BRepTools_WireExplorer.hxx>
#include <ElSLib.hxx>
#include <GCPnts_TangentialDeflection.hxx>
#include <Geom2d_Curve.hxx>
#include <Poly_Triangulation.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <TopoDS_Wire.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopTools_IndexedMapOfShape.hxx>

namespace {

constexpr double kAngleStep = std::numbers::pi / 4; // the smallest hole is drawn with eight corners

// A corner of a face's outline: its place on the surface, the number of the vertex in space, and whether the
// edge to the next corner is one of the solid.
struct Corner {
    AcGePoint2d uv;
    int vertex = 0;
    bool isEdge = true;
};
using Loop = std::vector<Corner>;

double area(const Loop& loop) {
    double twice = 0;
    for (size_t i = 0; i < loop.size(); ++i) {
        const AcGePoint2d &a = loop[i].uv, &b = loop[(i + 1) % loop.size()].uv;
        twice += a.x * b.y - b.x * a.y;
    }
    return twice / 2;
}

// Above zero when c lies to the left of the way from a to b.
double side(const AcGePoint2d& a, const AcGePoint2d& b, const AcGePoint2d& c) {
    return (b - a).crossProduct(c - a);
}

bool inside(const AcGePoint2d& p, const AcGePoint2d& a, const AcGePoint2d& b, const AcGePoint2d& c) {
    return side(a, b, p) >= 0 && side(b, c, p) >= 0 && side(c, a, p) >= 0;
}

class Mesher {
public:
    Mesher(const TopoDS_Shape& shape, double chordError) : chordError(chordError) {
        TopExp::MapShapes(shape, TopAbs_VERTEX, corners);
        for (int i = 1; i <= corners.Extent(); ++i)
            addVertex(BRep_Tool::Pnt(TopoDS::Vertex(corners(i))));
        TopExp::MapShapes(shape, TopAbs_EDGE, edges);
        lines.resize(edges.Extent() + 1);
        for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next())
            add(TopoDS::Face(face.Current()));
    }

    void addEdges(const TopoDS_Shape& shape) {
        TopTools_IndexedDataMapOfShapeListOfShape besides;
        TopExp::MapShapesAndAncestors(shape, TopAbs_EDGE, TopAbs_FACE, besides);
        std::vector<Meeting> meetings;
        for (int i = 1; i <= besides.Extent(); ++i) {
            const TopoDS_Edge& edge = TopoDS::Edge(besides.FindKey(i));
            const TopTools_ListOfShape& faces = besides(i);
            if (BRep_Tool::Degenerated(edge) || faces.IsEmpty())
                continue;
            // A round surface meets itself at an edge, which it then has twice.
            const gp_Vec one = normalBeside(edge, TopoDS::Face(faces.First())),
                         other = normalBeside(edge, TopoDS::Face(faces.Last()));
            meetings.push_back({mesh.edges.size(), middleOf(edge), one, other});
            mesh.edges.push_back({lineOf(edge).vertices, faces.Extent() > 1 && goesOver(one, other)});
        }
        softenSeams(meetings);
    }

    SolidMesh mesh;

private:
    // An edge as a row of points, the same for both faces beside it.
    struct EdgeLine {
        std::vector<double> params;
        std::vector<int> vertices;
    };

    double chordError;
    TopTools_IndexedMapOfShape corners, edges;
    std::vector<EdgeLine> lines;

    // What is larger than a room gets no more vertices than that: a mistyped radius would take hours.
    double errorFor(double size) const {
        constexpr double kRoom = 4000;
        return chordError * std::max(1.0, size / kRoom);
    }

    double errorFor(const TopoDS_Shape& part) const {
        Bnd_Box box;
        BRepBndLib::Add(part, box, false);
        return errorFor(std::sqrt(box.SquareExtent()));
    }

    static gp_Vec normalBeside(const TopoDS_Edge& edge, const TopoDS_Face& face) {
        double from, to;
        const Handle(Geom2d_Curve) way = BRep_Tool::CurveOnSurface(edge, face, from, to);
        if (way.IsNull())
            return {};
        const gp_Pnt2d at = way->Value((from + to) / 2);
        TopLoc_Location place;
        gp_Pnt point;
        gp_Vec along, across;
        BRep_Tool::Surface(face, place)->D1(at.X(), at.Y(), point, along, across);
        const gp_Vec normal = along.Crossed(across).Transformed(place);
        return face.Orientation() == TopAbs_REVERSED ? normal.Reversed() : normal;
    }

    // An edge with the normals of the surfaces that meet there.
    struct Meeting {
        size_t edge;
        gp_Pnt middle;
        gp_Vec one, other;
    };

    // A moulding that goes all round ends where it begins: end face on end face, and nothing of it is seen.
    void softenSeams(std::vector<Meeting>& meetings) {
        constexpr double kSamePlace = 1e-3;
        std::ranges::sort(meetings, {}, [](const Meeting& m) { return m.middle.X(); });
        const auto meetsEnd = [](const gp_Vec& end, const gp_Vec& side, const Meeting& b) {
            return (goesOver(end.Reversed(), b.one) && goesOver(side, b.other)) ||
                   (goesOver(end.Reversed(), b.other) && goesOver(side, b.one));
        };
        for (size_t i = 0; i < meetings.size(); ++i) {
            const Meeting& a = meetings[i];
            for (size_t k = i + 1; k < meetings.size() && meetings[k].middle.X() < a.middle.X() + kSamePlace;
                 ++k) {
                const Meeting& b = meetings[k];
                if (a.middle.IsEqual(b.middle, kSamePlace) &&
                    (meetsEnd(a.one, a.other, b) || meetsEnd(a.other, a.one, b)))
                    mesh.edges[a.edge].isSoft = mesh.edges[b.edge].isSoft = true;
            }
        }
    }

    static gp_Pnt middleOf(const TopoDS_Edge& edge) {
        const BRepAdaptor_Curve curve(edge);
        return curve.Value((curve.FirstParameter() + curve.LastParameter()) / 2);
    }

    // Whether surfaces with these normals meet without a crease.
    static bool goesOver(const gp_Vec& one, const gp_Vec& other) {
        constexpr double kCreaseCosine = 0.9986; // three degrees: swept surfaces are approximated
        return one * other > kCreaseCosine * one.Magnitude() * other.Magnitude();
    }

    int addVertex(const gp_Pnt& p) {
        mesh.vertices.push_back(toPoint(p));
        return int(mesh.vertices.size());
    }

    void add(const TopoDS_Face& face) {
        BRepAdaptor_Surface surface(face, false);
        GeomAbs_SurfaceType kind = surface.GetType();
        bool isFlat = kind == GeomAbs_Plane;
        bool isStraightAcross =
            kind == GeomAbs_Cylinder || kind == GeomAbs_Cone || kind == GeomAbs_SurfaceOfExtrusion;
        std::vector<Loop> loops;
        if (isFlat || isStraightAcross) {
            for (TopoDS_Iterator wire(face.Oriented(TopAbs_FORWARD)); wire.More(); wire.Next()) {
                if (wire.Value().ShapeType() == TopAbs_WIRE)
                    loops.push_back(loopOf(TopoDS::Wire(wire.Value()), face, surface));
            }
        }
        size_t first = mesh.faces.size();
        if (isFlat)
            fillFlat(loops);
        else if (isStraightAcross)
            fillStrips(loops, surface);
        else
            fillCurved(face);
        if (face.Orientation() == TopAbs_REVERSED) {
            for (size_t i = first; i < mesh.faces.size(); ++i)
                turnRound(mesh.faces[i]);
        }
    }

    // The hidden mark belongs to the edge behind a corner, so it goes to the other end of that edge.
    static void turnRound(SolidMesh::Face& face) {
        int count = face[3] ? 4 : 3;
        SolidMesh::Face turned{};
        for (int i = 0; i < count; ++i) {
            int edge = face[(2 * count - 2 - i) % count];
            turned[i] = std::abs(face[count - 1 - i]) * (edge < 0 ? -1 : 1);
        }
        face = turned;
    }

    const EdgeLine& lineOf(const TopoDS_Edge& edge) {
        EdgeLine& line = lines[edges.FindIndex(edge)];
        if (!line.params.empty())
            return line;
        TopoDS_Edge forward = TopoDS::Edge(edge.Oriented(TopAbs_FORWARD));
        BRepAdaptor_Curve curve(forward);
        double from = curve.FirstParameter(), to = curve.LastParameter();
        line.params = {from};
        if (curve.GetType() == GeomAbs_Circle) {
            double radius = curve.Circle().Radius();
            double step = std::min(
                kAngleStep, 2 * std::acos(std::max(0.0, 1 - errorFor(2 * radius) / std::max(radius, 1e-9))));
            const double turn = std::min(to - from, 2 * std::numbers::pi); // a made-up file may say more
            int count = std::max(1, int(std::ceil(turn / step - 1e-9)));
            for (int i = 1; i < count; ++i)
                line.params.push_back(from + (to - from) * i / count);
        } else if (curve.GetType() != GeomAbs_Line) {
            GCPnts_TangentialDeflection points(curve, kAngleStep, errorFor(edge));
            for (int i = 2; i < points.NbPoints(); ++i)
                line.params.push_back(points.Parameter(i));
        }
        line.params.push_back(to);
        line.vertices = {corners.FindIndex(TopExp::FirstVertex(forward))};
        for (size_t i = 1; i + 1 < line.params.size(); ++i)
            line.vertices.push_back(addVertex(curve.Value(line.params[i])));
        line.vertices.push_back(corners.FindIndex(TopExp::LastVertex(forward)));
        return line;
    }

    Loop loopOf(const TopoDS_Wire& wire, const TopoDS_Face& face, const BRepAdaptor_Surface& surface) {
        Loop loop;
        bool isFlat = surface.GetType() == GeomAbs_Plane;
        TopoDS_Face forward = TopoDS::Face(face.Oriented(TopAbs_FORWARD));
        auto add = [&](const TopoDS_Edge& edge) {
            if (BRep_Tool::Degenerated(edge))
                return;
            const EdgeLine& line = lineOf(edge);
            double from, to;
            Handle(Geom2d_Curve) onSurface;
            if (!isFlat)
                onSurface = BRep_Tool::CurveOnSurface(edge, forward, from, to);
            if (!isFlat && onSurface.IsNull())
                return;
            bool isSeam = !isFlat && BRep_Tool::IsClosed(edge, forward);
            bool backwards = edge.Orientation() == TopAbs_REVERSED;
            size_t count = line.params.size();
            for (size_t i = 0; i + 1 < count; ++i) {
                size_t at = backwards ? count - 1 - i : i;
                double u, v;
                if (isFlat) {
                    const AcGePoint3d& p = mesh.vertices[line.vertices[at] - 1];
                    ElSLib::Parameters(surface.Plane(), {p.x, p.y, p.z}, u, v);
                } else {
                    onSurface->Value(line.params[at]).Coord(u, v);
                }
                loop.push_back({{u, v}, line.vertices[at], !isSeam});
            }
        };
        // Most wires are the circle of a hole, which needs no search for the order of its edges.
        if (wire.NbChildren() == 1) {
            add(TopoDS::Edge(TopoDS_Iterator(wire).Value()));
            return loop;
        }
        for (BRepTools_WireExplorer edge(wire, forward); edge.More(); edge.Next())
            add(edge.Current());
        return loop;
    }

    void addFace(const std::vector<Corner>& outline) {
        SolidMesh::Face face{};
        for (size_t i = 0; i < outline.size(); ++i)
            face[i] = outline[i].isEdge ? outline[i].vertex : -outline[i].vertex;
        mesh.faces.push_back(face);
    }

    void fillFlat(std::vector<Loop>& loops);
    void fillStrips(const std::vector<Loop>& loops, const BRepAdaptor_Surface& surface);
    void fillCurved(const TopoDS_Face& face);
    void cutEars(const Loop& outline);
};

// Whether the way from corner i to the point begins inside the outline.
bool beginsInside(const Loop& outline, size_t i, const AcGePoint2d& to) {
    size_t count = outline.size();
    const AcGePoint2d &before = outline[(i + count - 1) % count].uv, &at = outline[i].uv,
                      &after = outline[(i + 1) % count].uv;
    bool leftOfFirst = side(before, at, to) >= 0, leftOfSecond = side(at, after, to) >= 0;
    return side(before, at, after) > 0 ? leftOfFirst && leftOfSecond : leftOfFirst || leftOfSecond;
}

// A hole becomes part of the outline by a cut from its rightmost corner to a corner that sees it.
void cutTo(Loop& outline, const Loop& hole) {
    size_t start = 0;
    for (size_t i = 1; i < hole.size(); ++i) {
        if (hole[i].uv.x > hole[start].uv.x)
            start = i;
    }
    AcGePoint2d from = hole[start].uv;
    // The edge that is met first on the way to the right; the outline's inside lies to the left of it.
    size_t best = outline.size();
    double nearest = std::numeric_limits<double>::max();
    for (size_t i = 0; i < outline.size(); ++i) {
        size_t next = (i + 1) % outline.size();
        const AcGePoint2d &a = outline[i].uv, &b = outline[next].uv;
        if (a.y > from.y || b.y < from.y || a.y == b.y)
            continue;
        double x = a.x + (from.y - a.y) * (b.x - a.x) / (b.y - a.y);
        if (x >= from.x && x < nearest) {
            nearest = x;
            best = a.x > b.x ? i : next;
        }
    }
    if (best == outline.size())
        return;
    // A corner inside the triangle between the two hides its far end; the one at the flattest angle is seen.
    // Corners where earlier cuts end stand there several times, and only one of them opens to this side.
    AcGePoint2d met{nearest, from.y}, end = outline[best].uv;
    double flattest = std::numeric_limits<double>::max();
    for (size_t i = 0; i < outline.size(); ++i) {
        const AcGePoint2d& p = outline[i].uv;
        bool isEnd = p.x == end.x && p.y == end.y;
        bool hides = end.y < from.y ? inside(p, from, end, met) : inside(p, from, met, end);
        if (p.x <= from.x || !(hides || isEnd) || !beginsInside(outline, i, from))
            continue;
        double slope = std::abs(p.y - from.y) / (p.x - from.x);
        if (slope < flattest) {
            flattest = slope;
            best = i;
        }
    }
    Loop way;
    for (size_t i = 0; i <= hole.size(); ++i)
        way.push_back(hole[(start + i) % hole.size()]);
    way.back().isEdge = false;
    way.push_back(outline[best]);
    outline[best].isEdge = false;
    outline.insert(outline.begin() + best + 1, way.begin(), way.end());
}

// Holes stand in rows. Seen at an angle that no drawing has, no two corners are level with each other.
void turnAway(std::vector<Loop>& loops) {
    constexpr double angle = 0.7234567;
    for (Loop& loop : loops) {
        for (Corner& corner : loop) {
            AcGeVector2d turned = (corner.uv - AcGePoint2d{}).rotateBy(angle);
            corner.uv = {turned.x, turned.y};
        }
    }
}

// By hand, since the modeller's mesher takes 15 to 80 times as long for it.
void Mesher::fillFlat(std::vector<Loop>& loops) {
    std::erase_if(loops, [](const Loop& loop) { return loop.size() < 3; });
    if (loops.empty())
        return;
    turnAway(loops);
    // The outline runs counter-clockwise, holes clockwise; the greatest loop is the outline.
    auto outer = std::max_element(loops.begin(), loops.end(), [](const Loop& a, const Loop& b) {
        return std::abs(area(a)) < std::abs(area(b));
    });
    std::swap(*outer, loops[0]);
    auto rightmost = [](const Loop& loop) {
        double x = loop[0].uv.x;
        for (const Corner& corner : loop)
            x = std::max(x, corner.uv.x);
        return x;
    };
    std::sort(loops.begin() + 1, loops.end(),
              [&](const Loop& a, const Loop& b) { return rightmost(a) > rightmost(b); });
    for (size_t i = 1; i < loops.size(); ++i)
        cutTo(loops[0], loops[i]);
    cutEars(loops[0]);
}

void Mesher::cutEars(const Loop& outline) {
    Loop rest = outline;
    std::vector<Corner> last; // the triangle before, to be joined with the next where both make a quad
    size_t at = 0, misses = 0;
    while (rest.size() >= 3) {
        size_t count = rest.size(), before = (at + count - 1) % count, after = (at + 1) % count;
        const AcGePoint2d &a = rest[before].uv, &b = rest[at].uv, &c = rest[after].uv;
        bool isEar = side(a, b, c) > 0;
        auto [left, right] = std::minmax({a.x, b.x, c.x});
        auto [low, high] = std::minmax({a.y, b.y, c.y});
        for (size_t i = 0; isEar && i < count; ++i) {
            const AcGePoint2d& p = rest[i].uv;
            if (p.x < left || p.x > right || p.y < low || p.y > high)
                continue; // nearly all of them
            bool isCorner = i == before || i == at || i == after;
            bool pointsIn = side(rest[(i + count - 1) % count].uv, p, rest[(i + 1) % count].uv) <= 0;
            isEar = isCorner || !pointsIn || !inside(p, a, b, c);
        }
        // Where rounding leaves no ear, the corner that fits least badly is cut off.
        bool isFlat = std::abs(side(a, b, c)) < 1e-12;
        if (!isEar && !isFlat && misses < count) {
            at = after;
            ++misses;
            continue;
        }
        misses = 0;
        if (isEar) {
            std::vector<Corner> ear{rest[before], rest[at], rest[after]};
            ear[2].isEdge = count == 3 && rest[after].isEdge;
            // This triangle stands on the edge that the one before was cut off at.
            bool joins = last.size() == 3 && !last[2].isEdge && last[0].vertex == ear[0].vertex &&
                         last[2].vertex == ear[1].vertex && side(last[1].uv, last[2].uv, ear[2].uv) > 0 &&
                         side(ear[2].uv, ear[0].uv, last[1].uv) > 0;
            if (joins) {
                mesh.faces.pop_back();
                last[2].isEdge = ear[1].isEdge;
                last.push_back(ear[2]);
                addFace(last);
                last.clear();
            } else {
                addFace(ear);
                last = ear;
            }
        }
        rest[before].isEdge = false;
        rest.erase(rest.begin() + at);
        // Going on at the corner before makes fans, whose triangles join well.
        if (rest.size() >= 3)
            at %= rest.size();
    }
}

// A surface that is straight in one direction is cut along it at every corner of its outline.
void Mesher::fillStrips(const std::vector<Loop>& loops, const BRepAdaptor_Surface& surface) {
    struct Side {
        const Corner *from, *to; // in the order of u
        double at(double u) const {
            return from->uv.y + (to->uv.y - from->uv.y) * (u - from->uv.x) / (to->uv.x - from->uv.x);
        }
    };
    constexpr double same = 1e-9;
    std::vector<Side> sides;
    std::vector<double> cuts;
    for (const Loop& loop : loops) {
        for (size_t i = 0; i < loop.size(); ++i) {
            const Corner &a = loop[i], &b = loop[(i + 1) % loop.size()];
            cuts.push_back(a.uv.x);
            if (std::abs(a.uv.x - b.uv.x) > same)
                sides.push_back(a.uv.x < b.uv.x ? Side{&a, &b} : Side{&b, &a});
        }
    }
    std::sort(cuts.begin(), cuts.end());
    cuts.erase(std::unique(cuts.begin(), cuts.end(), [&](double a, double b) { return b - a <= same; }),
               cuts.end());
    auto vertexAt = [&](const Side& side, double u) {
        if (std::abs(u - side.from->uv.x) <= same)
            return side.from->vertex;
        if (std::abs(u - side.to->uv.x) <= same)
            return side.to->vertex;
        return addVertex(surface.Value(u, side.at(u)));
    };
    for (size_t i = 0; i + 1 < cuts.size(); ++i) {
        double left = cuts[i], right = cuts[i + 1], middle = (left + right) / 2;
        std::vector<const Side*> crossing;
        for (const Side& side : sides) {
            if (side.from->uv.x < middle && side.to->uv.x > middle)
                crossing.push_back(&side);
        }
        std::sort(crossing.begin(), crossing.end(),
                  [&](const Side* a, const Side* b) { return a->at(middle) < b->at(middle); });
        for (size_t k = 0; k + 1 < crossing.size(); k += 2) {
            const Side &low = *crossing[k], &high = *crossing[k + 1];
            std::vector<Corner> quad{{{}, vertexAt(low, left), true},
                                     {{}, vertexAt(low, right), false},
                                     {{}, vertexAt(high, right), true},
                                     {{}, vertexAt(high, left), false}};
            auto twice = std::adjacent_find(quad.begin(), quad.end(), [](const Corner& a, const Corner& b) {
                return a.vertex == b.vertex;
            });
            if (twice != quad.end())
                quad.erase(twice);
            else if (quad.front().vertex == quad.back().vertex)
                quad.pop_back();
            if (quad.size() >= 3)
                addFace(quad);
        }
    }
}

// Spheres, tori and free surfaces are left to the library; on a copy, since it notes its mesh in the shape,
// which others may be reading.
void Mesher::fillCurved(const TopoDS_Face& face) {
    TopoDS_Face copy = TopoDS::Face(BRepBuilderAPI_Copy(face.Oriented(TopAbs_FORWARD)).Shape());
    BRepMesh_IncrementalMesh(copy, errorFor(face), false, kAngleStep, false);
    TopLoc_Location place;
    Handle(Poly_Triangulation) triangles = BRep_Tool::Triangulation(copy, place);
    if (triangles.IsNull())
        return;
    int offset = int(mesh.vertices.size());
    for (int i = 1; i <= triangles->NbNodes(); ++i)
        addVertex(triangles->Node(i).Transformed(place));
    std::map<std::pair<int, int>, int> uses; // by edge: those between two triangles lie inside
    const auto countEdges = [&](int triangle, auto&& use) {
        int corners[3];
        triangles->Triangle(triangle).Get(corners[0], corners[1], corners[2]);
        for (int i = 0; i < 3; ++i)
            use(corners[i], std::minmax({corners[i], corners[(i + 1) % 3]}));
    };
    for (int i = 1; i <= triangles->NbTriangles(); ++i)
        countEdges(i, [&](int, std::pair<int, int> edge) { ++uses[edge]; });
    for (int i = 1; i <= triangles->NbTriangles(); ++i) {
        SolidMesh::Face piece{};
        int* next = piece.data();
        countEdges(i, [&](int from, std::pair<int, int> edge) {
            *next++ = uses[edge] > 1 ? -(offset + from) : offset + from;
        });
        mesh.faces.push_back(piece);
    }
}

} // namespace

SolidMesh meshOf(const TopoDS_Shape& shape, double chordError, bool withEdges) {
    Mesher mesher(shape, chordError);
    if (withEdges)
        mesher.addEdges(shape);
    return std::move(mesher.mesh);
}

TopoDS_Shape shapeOf(const AcDbEntity& entity) {
    if (entity.isKindOf(AcDb3dSolid::GetThisClass()))
        return static_cast<const AcDb3dSolid&>(entity).shape();
    return entity.isKindOf(AcDbRegion::GetThisClass()) ? static_cast<const AcDbRegion&>(entity).shape()
                                                       : TopoDS_Shape();
}

SolidMesh meshOf(const AcDbEntity& entity, double chordError, bool withEdges) {
    TopoDS_Shape shape = shapeOf(entity);
    return shape.IsNull() ? SolidMesh() : meshOf(shape, chordError, withEdges);
}

// Whether the fourth corner lies in the plane of the others.
static bool isFlat(const std::vector<AcGePoint3d>& corners, const std::vector<size_t>& face) {
    constexpr double kNear = 0.01;
    const AcGePoint3d& first = corners[face[0]];
    const AcGeVector3d normal = (corners[face[1]] - first).crossProduct(corners[face[2]] - first);
    return std::abs(normal.dotProduct(corners[face[3]] - first)) <= kNear * normal.length();
}

TopoDS_Shape shapeOfMesh(const SolidMesh& mesh) {
    constexpr double kSteps = 1e4; // in which files give places; what lies in one is one corner
    std::map<std::array<double, 3>, size_t> numbers;
    std::vector<AcGePoint3d> corners;
    std::vector<std::vector<size_t>> faces;
    double volume = 0;
    const auto add = [&](const std::vector<size_t>& face) {
        const AcGePoint3d& first = corners[face.front()];
        AcGeVector3d normal;
        for (size_t i = 2; i < face.size(); ++i)
            normal += (corners[face[i - 1]] - first).crossProduct(corners[face[i]] - first);
        if (normal.length() < kShortest)
            return;
        volume += normal.dotProduct(first - corners.front());
        faces.push_back(face);
    };
    for (const SolidMesh::Face& named : mesh.faces) {
        std::vector<size_t> face;
        for (int vertex : named) {
            const size_t place = std::abs(vertex);
            if (place == 0 || place > mesh.vertices.size())
                continue;
            const AcGePoint3d& p = mesh.vertices[place - 1];
            const auto step = [](double x) { return std::round(x * kSteps); };
            const auto [corner, isNew] =
                numbers.try_emplace({step(p.x), step(p.y), step(p.z)}, corners.size());
            if (isNew)
                corners.push_back(p);
            if (std::ranges::find(face, corner->second) == face.end())
                face.push_back(corner->second);
        }
        if (face.size() == 4 && !isFlat(corners, face)) {
            add({face[0], face[1], face[2]});
            add({face[0], face[2], face[3]});
        } else if (face.size() > 2) {
            add(face);
        }
    }
    if (volume < 0) // somebody has mirrored it
        std::ranges::for_each(faces, [](auto& face) { std::ranges::reverse(face); });
    return attempt([&] { return faces.empty() ? TopoDS_Shape() : polyhedron(corners, faces); });
}
