#include "app/entity_picture.h"

#include "app/text_shapes.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/polygon_mesh.h"
#include "platform/drawing/text_entities.h"
#include "platform/solids/solid_mesh.h"
#include "platform/solids/solids.h"

#include <Standard_Failure.hxx>
#include <TopoDS_Shape.hxx>

namespace {

constexpr int kStepsPerArc = 24, kStepsPerCircle = 96;
constexpr double kChordError = 0.12;   // of round edges
constexpr double kLetterError = 0.4;   // a letter is 80 high
constexpr double kCreaseCosine = 0.85; // surfaces that meet at a lesser angle look like one

// The normal of a piece, as long as twice its area.
AcGeVector3d normalOf(const SolidMesh& mesh, const SolidMesh::Face& face) {
    const auto corner = [&](int i) { return mesh.vertices[std::abs(face[i]) - 1]; };
    const AcGeVector3d half = (corner(1) - corner(0)).crossProduct(corner(2) - corner(0));
    return face[3] ? half + (corner(2) - corner(0)).crossProduct(corner(3) - corner(0)) : half;
}

// Pieces of a round surface get the normals between them where they meet, so that it looks round. Pieces of a
// flat one share their corners.
Surface surfaceOf(const SolidMesh& mesh) {
    struct Corner {
        std::vector<int> faces;  // of the mesh
        std::vector<int> points; // of the surface, one for each normal
    };
    std::vector<Corner> corners(mesh.vertices.size() + 1);
    std::vector<AcGeVector3d> normals;
    for (const SolidMesh::Face& face : mesh.faces) {
        for (int vertex : face)
            corners[std::abs(vertex)].faces.push_back(int(normals.size()));
        normals.push_back(normalOf(mesh, face));
    }

    Surface surface;
    const auto pointFor = [&](int vertex, const AcGeVector3d& own) {
        constexpr double kSame = 0.9999;
        AcGeVector3d sum;
        for (int face : corners[vertex].faces) {
            if (normals[face].dotProduct(own) > kCreaseCosine * normals[face].length())
                sum += normals[face];
        }
        const AcGeVector3d normal = sum.isZeroLength() ? AcGeVector3d::kZAxis : sum.normal();
        for (int point : corners[vertex].points) {
            if (surface.normals[point].dotProduct(normal) > kSame)
                return point;
        }
        surface.points.push_back(mesh.vertices[vertex - 1]);
        surface.normals.push_back(normal);
        corners[vertex].points.push_back(int(surface.points.size()) - 1);
        return corners[vertex].points.back();
    };
    for (size_t i = 0; i < mesh.faces.size(); ++i) {
        const SolidMesh::Face& face = mesh.faces[i];
        const AcGeVector3d own = normals[i].normal();
        int points[4];
        for (int k = 0; k < 4; ++k)
            points[k] = face[k] ? pointFor(std::abs(face[k]), own) : 0;
        surface.triangles.insert(surface.triangles.end(), {points[0], points[1], points[2]});
        if (face[3])
            surface.triangles.insert(surface.triangles.end(), {points[0], points[2], points[3]});
    }
    return surface;
}

class Painter {
public:
    Painter(Picture& picture, Ink ink, bool isGlass) : picture(picture), ink(ink), isGlass(isGlass) {}

    void paint(const AcDbEntity& entity) {
        if (auto* circle = as<AcDbCircle>(entity); circle && circle->thickness != 0)
            paintTube(*circle);
        else if (auto* curve = as<AcDbCurve>(entity))
            addLine(curve->points(isRound(*curve) ? kStepsPerCircle : kStepsPerArc));
        else if (auto* text = as<AcDbText>(entity))
            paintShape(textShape(*text), false);
        else if (auto* face = as<AcDbFace>(entity))
            paintFace(*face);
        else if (auto* mesh = as<AcDbPolygonMesh>(entity))
            paintMesh(*mesh);
        else if (auto* point = as<AcDbPoint>(entity))
            addChain({point->position, point->position}, Ink::Dot);
        else
            paintShape(shapeOf(entity));
    }

private:
    static bool isRound(const AcDbCurve& curve) {
        return as<AcDbCircle>(curve) || as<AcDbArc>(curve) || as<AcDbEllipse>(curve);
    }

    void addLine(const std::vector<AcGePoint3d>& points) { addChain(points, ink.stroke); }
    void addEdge(const std::vector<AcGePoint3d>& points) { addChain(points, Ink::Edge); }

    void addChain(const std::vector<AcGePoint3d>& points, Ink::Stroke stroke) {
        if (points.size() < 2)
            return;
        std::vector<AcGePoint3d>& lines = picture.lines[{ink.colour, stroke}];
        for (size_t i = 1; i < points.size(); ++i)
            lines.insert(lines.end(), {points[i - 1], points[i]});
    }

    // A round bar, as fittings are drawn.
    void paintTube(const AcDbCircle& circle) {
        const AcGeVector3d up = circle.normal.normal();
        std::vector<AcGePoint3d> ring = circle.points(kStepsPerArc), farRing = ring;
        Surface wall;
        for (size_t i = 0; i < ring.size(); ++i) {
            const AcGeVector3d outwards = (ring[i] - circle.center).normal();
            ring[i] += up * std::min(circle.thickness, 0.0);
            farRing[i] += up * std::max(circle.thickness, 0.0);
            wall.points.insert(wall.points.end(), {ring[i], farRing[i]});
            wall.normals.insert(wall.normals.end(), {outwards, outwards});
            if (const int at = int(2 * i); i + 1 < ring.size())
                wall.triangles.insert(wall.triangles.end(), {at, at + 2, at + 1, at + 1, at + 2, at + 3});
        }
        addSurface(surface(), wall);
        addEdge(ring);
        addEdge(farRing);
        for (size_t i = 0; i + 1 < ring.size(); i += kStepsPerArc / 4) // or it would be two loose rings
            addChain({ring[i], farRing[i]}, Ink::SoftEdge);
    }

    void paintFace(const AcDbFace& face) {
        const AcGePoint3d* p = face.vertices;
        const AcGeVector3d normal = (p[1] - p[0]).crossProduct(p[2] - p[0]).normal();
        addSurface(surface(),
                   {{p[0], p[1], p[2], p[3]}, {normal, normal, normal, normal}, {0, 1, 2, 0, 2, 3}});
        addEdge({p[0], p[1], p[2], p[3], p[0]});
    }

    void paintMesh(const AcDbPolygonMesh& polygons) {
        SolidMesh mesh{polygons.surface().vertices, {}, {}};
        const std::vector<AcGePoint3d>& p = mesh.vertices;
        for (const auto& [a, b, c, d] : polygons.quads()) {
            mesh.faces.push_back({a + 1, b + 1, c + 1, d + 1});
            addChain({p[a], p[b], p[c], p[d], p[a]}, Ink::SoftEdge);
        }
        if (!mesh.faces.empty())
            addSurface(surface(), surfaceOf(mesh));
    }

    Surface& surface(bool isLit = true) { return picture.surfaces[{ink.colour, isLit, isLit && isGlass}]; }

    void paintShape(const TopoDS_Shape& shape, bool isLit = true) {
        if (shape.IsNull())
            return;
        const SolidMesh mesh = meshOf(shape, isLit ? kChordError : kLetterError, isLit);
        if (!mesh.faces.empty()) {
            Surface part = surfaceOf(mesh);
            if (!isLit)
                part.normals.clear();
            addSurface(surface(isLit), part);
        }
        for (const SolidMesh::Edge& edge : mesh.edges) {
            std::vector<AcGePoint3d> chain;
            for (int vertex : edge.vertices)
                chain.push_back(mesh.vertices[vertex - 1]);
            addChain(chain, edge.isSoft ? Ink::SoftEdge : Ink::Edge);
        }
    }

    Picture& picture;
    const Ink ink;
    const bool isGlass;
};

// Whether a point lies inside of a body: a ray from there then leaves it once more than it enters.
bool isInside(const AcGePoint3d& point, const Surfaces& surfaces) {
    constexpr AcGeVector3d kRay{0.123, 0.456, 1}; // along no edge of a usual board
    constexpr double kOnSurface = 1e-3;
    int crossings = 0;
    for (const auto& [paint, surface] : surfaces) {
        for (size_t i = 0; paint.isLit && i < surface.triangles.size(); i += 3) {
            const AcGePoint3d& corner = surface.points[surface.triangles[i]];
            const AcGeVector3d a = surface.points[surface.triangles[i + 1]] - corner;
            const AcGeVector3d b = surface.points[surface.triangles[i + 2]] - corner;
            const AcGeVector3d across = kRay.crossProduct(b), from = point - corner;
            const double scale = a.dotProduct(across);
            if (scale == 0)
                continue;
            const double u = from.dotProduct(across) / scale;
            const AcGeVector3d side = from.crossProduct(a);
            const double v = kRay.dotProduct(side) / scale;
            if (u < 0 || v < 0 || u + v > 1)
                continue;
            const double distance = b.dotProduct(side) / scale;
            if (std::abs(distance) < kOnSurface)
                return false;
            crossings += distance > 0;
        }
    }
    return crossings % 2 == 1;
}

// Boards carry marks in their middle, which are no part of how they look.
void setInnerLinesApart(Picture& picture) {
    Lines sorted;
    for (const auto& [ink, ends] : picture.lines) {
        if (ink.stroke == Ink::Edge || ink.stroke == Ink::SoftEdge || ink.stroke == Ink::InGlass) {
            sorted[ink].insert(sorted[ink].end(), ends.begin(), ends.end());
            continue;
        }
        for (size_t i = 0; i < ends.size(); i += 2) {
            const bool isInner = isInside(ends[i] + (ends[i + 1] - ends[i]) / 2, picture.surfaces);
            std::vector<AcGePoint3d>& lines = sorted[{ink.colour, isInner ? Ink::Inner : ink.stroke}];
            lines.insert(lines.end(), {ends[i], ends[i + 1]});
        }
    }
    picture.lines = std::move(sorted);
}

AcDbExtents boxOf(const Picture& picture) {
    AcDbExtents box;
    for (const auto& [ink, ends] : picture.lines) {
        for (const AcGePoint3d& end : ends)
            box.addPoint(end);
    }
    for (const auto& [paint, surface] : picture.surfaces) {
        for (const AcGePoint3d& point : surface.points)
            box.addPoint(point);
    }
    return box;
}

} // namespace

unsigned readableColour(int colour) {
    constexpr double kLeastLight = 0.38;
    const unsigned rgb = drawingColour(colour);
    const double parts[] = {(rgb >> 16 & 0xff) / 255.0, (rgb >> 8 & 0xff) / 255.0, (rgb & 0xff) / 255.0};
    const double light = 0.3 * parts[0] + 0.59 * parts[1] + 0.11 * parts[2];
    const double white = light < kLeastLight ? (kLeastLight - light) / (1 - light) : 0;
    unsigned mixed = 0;
    for (double part : parts)
        mixed = mixed << 8 | unsigned(std::lround(255 * (part + white * (1 - part))));
    return mixed;
}

Picture pictureOf(const std::vector<InkedEntity>& entities) {
    Picture picture;
    for (const auto& [entity, ink, isGlass] : entities) {
        try {
            Painter(picture, ink, isGlass).paint(*entity);
        } catch (const Standard_Failure&) {
            // A shape without a surface isn't seen; the others are.
        }
    }
    if (!picture.surfaces.empty())
        setInnerLinesApart(picture);
    picture.box = boxOf(picture);
    return picture;
}

void addSurface(Surface& whole, const Surface& part, const AcGeMatrix3d& matrix) {
    const int first = int(whole.points.size());
    for (const AcGePoint3d& point : part.points)
        whole.points.push_back(matrix * point);
    // Normals stay square to their surface also when it is stretched.
    const AcGeMatrix3d turn = part.normals.empty() ? AcGeMatrix3d() : matrix.inverse();
    for (const AcGeVector3d& n : part.normals)
        whole.normals.push_back(
            AcGeVector3d{n.dotProduct(turn.axis(0)), n.dotProduct(turn.axis(1)), n.dotProduct(turn.axis(2))}
                .normal());
    const bool isMirrored = matrix.det() < 0;
    for (size_t i = 0; i < part.triangles.size(); i += 3) {
        whole.triangles.push_back(first + part.triangles[i]);
        whole.triangles.push_back(first + part.triangles[i + (isMirrored ? 2 : 1)]);
        whole.triangles.push_back(first + part.triangles[i + (isMirrored ? 1 : 2)]);
    }
}
