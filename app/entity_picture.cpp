#include "app/entity_picture.h"

#include "app/text_shapes.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/solids/solid_mesh.h"
#include "platform/solids/solids.h"

#include <OSD_Parallel.hxx>
#include <Standard_Failure.hxx>
#include <TopoDS_Shape.hxx>

#include <unordered_set>

namespace {

constexpr int kStepsPerArc = 24, kStepsPerCircle = 96;
constexpr double kChordError = 0.12;   // of round edges
constexpr double kCreaseCosine = 0.85; // surfaces that meet at a lesser angle look like one
constexpr int kByBlock = 0, kByLayer = 256, kPlainColour = 7;
constexpr int kDeepest = 32; // a damaged file may hold a block that shows itself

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

// What the entities of a block take over from the reference that shows it.
struct Surroundings {
    AcGeMatrix3d matrix;
    QString layer = QStringLiteral("0");
    QString linetype = QStringLiteral("Continuous");
    int colour = kPlainColour;
    int depth = 0;
};

class Painter {
public:
    explicit Painter(EntityPicture& picture) : picture(picture) {}

    void paint(const AcDbEntity& entity, const Surroundings& outside) {
        const AcDbDatabase& drawing =
            entity.objectId().isNull() ? AcDbDatabase::working() : *entity.objectId().database();
        // Entities on layer "0" of a block lie on the layer of its reference.
        const bool isInherited = outside.depth > 0 && entity.layer() == QLatin1String("0");
        Surroundings own = outside;
        own.layer = isInherited ? outside.layer : entity.layer();
        picture.layers.insert(own.layer);
        if (entity.visibility() == AcDb::kInvisible || drawing.isLayerFrozen(own.layer))
            return;
        own.colour = entity.colorIndex();
        if (own.colour == kByBlock)
            own.colour = outside.colour;
        else if (own.colour == kByLayer)
            own.colour = layerColour(drawing, own.layer);
        if (entity.linetype().compare(QLatin1String("ByBlock"), Qt::CaseInsensitive) != 0)
            own.linetype = entity.linetype();

        const AcDbObjectPointer<AcDbLinetypeTableRecord> type(
            drawing.findRecord<AcDbLinetypeTableRecord>(own.linetype));
        ink = {readableColour(own.colour), type && !type->dashes.empty() ? Ink::Dashed : Ink::Plain};
        matrix = own.matrix;
        paintKind(entity, own);
    }

private:
    static int layerColour(const AcDbDatabase& drawing, const QString& name) {
        const AcDbObjectPointer<AcDbLayerTableRecord> layer(drawing.findLayer(name));
        return layer ? layer->color : kPlainColour;
    }

    void paintKind(const AcDbEntity& entity, const Surroundings& own) {
        if (auto* reference = as<AcDbBlockReference>(entity))
            paintBlock(*reference, own);
        else if (auto* circle = as<AcDbCircle>(entity); circle && circle->thickness != 0)
            paintTube(*circle);
        else if (auto* curve = as<AcDbCurve>(entity))
            addLine(curve->points(isRound(*curve) ? kStepsPerCircle : kStepsPerArc));
        else if (auto* solid = as<AcDb3dSolid>(entity))
            paintShape(solid->shape());
        else if (auto* region = as<AcDbRegion>(entity))
            paintShape(region->shape());
        else if (auto* text = as<AcDbText>(entity))
            paintText(*text);
        else if (auto* face = as<AcDbFace>(entity))
            paintFace(*face);
        else if (auto* point = as<AcDbPoint>(entity))
            addChain({point->position, point->position}, Ink::Dot);
        else
            for (const auto& part : entity.explode()) // dimensions
                paint(*part, own);
    }

    static bool isRound(const AcDbCurve& curve) {
        return as<AcDbCircle>(curve) || as<AcDbArc>(curve) || as<AcDbEllipse>(curve);
    }

    template <class T> static const T* as(const AcDbEntity& entity) {
        return entity.isKindOf(T::GetThisClass()) ? static_cast<const T*>(&entity) : nullptr;
    }

    void paintBlock(const AcDbBlockReference& reference, const Surroundings& own) {
        const AcDbObjectPointer<AcDbBlockTableRecord> block(reference.block);
        if (!block || own.depth >= kDeepest)
            return;
        picture.blocks.insert(reference.block);
        Surroundings inside = own;
        inside.matrix = own.matrix * reference.blockTransform();
        ++inside.depth;
        for (AcDbObjectId id : block->entities()) {
            const AcDbObjectPointer<AcDbEntity> entity(id);
            if (entity && !entity->isKindOf(AcDbAttributeDefinition::GetThisClass()))
                paint(*entity, inside);
        }
        for (const AcDbAttribute& attribute : reference.attributes) {
            if (!attribute.invisible)
                paint(attribute, own);
        }
    }

    void addLine(const std::vector<AcGePoint3d>& points) { addChain(points, ink.stroke); }
    void addEdge(const std::vector<AcGePoint3d>& points) { addChain(points, Ink::Edge); }

    void addChain(const std::vector<AcGePoint3d>& points, Ink::Stroke stroke) {
        std::vector<AcGePoint3d>& lines = picture.lines[{ink.colour, stroke}];
        for (size_t i = 1; i < points.size(); ++i)
            lines.insert(lines.end(), {matrix * points[i - 1], matrix * points[i]});
    }

    void paintText(const AcDbText& text) {
        const AcGeMatrix3d outside = matrix;
        AcGeMatrix3d place;
        const TopoDS_Shape strokes = textShape(text, place);
        matrix = outside * place;
        paintShape(strokes, false);
        matrix = outside;
    }

    // A round bar, as fittings are drawn.
    void paintTube(const AcDbCircle& circle) {
        const std::vector<AcGePoint3d> ring = circle.points(kStepsPerArc);
        const AcGeVector3d along = circle.normal.normal() * circle.thickness;
        std::vector<AcGePoint3d> farRing = ring;
        Surface wall;
        for (size_t i = 0; i < ring.size(); ++i) {
            farRing[i] += along;
            const AcGeVector3d outwards = (ring[i] - circle.center).normal();
            wall.points.insert(wall.points.end(), {ring[i], farRing[i]});
            wall.normals.insert(wall.normals.end(), {outwards, outwards});
            if (const int at = int(2 * i); i + 1 < ring.size())
                wall.triangles.insert(wall.triangles.end(), {at, at + 2, at + 1, at + 1, at + 2, at + 3});
        }
        // Seen from inside when it stands below its circle.
        addSurface(wall, circle.thickness < 0);
        addEdge(ring);
        addEdge(farRing);
    }

    void paintFace(const AcDbFace& face) {
        const AcGePoint3d* p = face.vertices;
        const AcGeVector3d normal = (p[1] - p[0]).crossProduct(p[2] - p[0]).normal();
        addSurface({{p[0], p[1], p[2], p[3]}, {normal, normal, normal, normal}, {0, 1, 2, 0, 2, 3}}, false);
        addEdge({p[0], p[1], p[2], p[3], p[0]});
    }

    void addSurface(const Surface& part, bool isReversed, bool isLit = true) {
        Surface& surface = picture.surfaces[{ink.colour, isLit}];
        const int first = int(surface.points.size());
        const double side = isReversed ? -1 : 1;
        const AcGeMatrix3d turn = matrix.inverse();
        for (size_t i = 0; i < part.points.size(); ++i) {
            // Normals stay square to their surface also when it is stretched.
            const AcGeVector3d& n = part.normals[i];
            const AcGeVector3d normal{n.dotProduct(turn.axis(0)), n.dotProduct(turn.axis(1)),
                                      n.dotProduct(turn.axis(2))};
            surface.points.push_back(matrix * part.points[i]);
            surface.normals.push_back(normal.normal() * side);
        }
        const bool isMirrored = (matrix.det() < 0) != isReversed;
        for (size_t i = 0; i < part.triangles.size(); i += 3) {
            surface.triangles.push_back(first + part.triangles[i]);
            surface.triangles.push_back(first + part.triangles[i + (isMirrored ? 2 : 1)]);
            surface.triangles.push_back(first + part.triangles[i + (isMirrored ? 1 : 2)]);
        }
    }

    void paintShape(const TopoDS_Shape& shape, bool isLit = true) {
        if (shape.IsNull())
            return;
        const SolidMesh mesh = meshOf(shape, kChordError, isLit);
        addSurface(surfaceOf(mesh), false, isLit);
        for (const SolidMesh::Edge& edge : mesh.edges) {
            std::vector<AcGePoint3d> chain;
            for (int vertex : edge.vertices)
                chain.push_back(mesh.vertices[vertex - 1]);
            addChain(chain, edge.isSoft ? Ink::SoftEdge : Ink::Edge);
        }
    }

    EntityPicture& picture;
    Ink ink;             // of the entity that is being painted
    AcGeMatrix3d matrix; // and where it stands
};

// Whether a point lies inside of a body: a ray from there then leaves it once more than it enters.
bool isInside(const AcGePoint3d& point, const std::map<Paint, Surface>& surfaces) {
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
void setInnerLinesApart(EntityPicture& picture) {
    std::map<Ink, std::vector<AcGePoint3d>> sorted;
    for (const auto& [ink, ends] : picture.lines) {
        if (ink.stroke == Ink::Edge || ink.stroke == Ink::SoftEdge) {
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

// The solids of the entities, those inside of blocks once.
void collectSolids(const AcDbObjectIdArray& entities, std::unordered_set<AcDbObjectId>& seenBlocks,
                   std::vector<const AcDb3dSolid*>& solids) {
    for (AcDbObjectId id : entities) {
        if (const AcDbObjectPointer<AcDb3dSolid> solid(id); solid) {
            solids.push_back(solid.get());
        } else if (const AcDbObjectPointer<AcDbBlockReference> reference(id); reference) {
            const AcDbObjectPointer<AcDbBlockTableRecord> block(reference->block);
            if (block && seenBlocks.insert(reference->block).second)
                collectSolids(block->entities(), seenBlocks, solids);
        }
    }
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

EntityPicture pictureOf(const AcDbEntity& entity) {
    EntityPicture picture;
    try {
        Painter(picture).paint(entity, {});
        if (!picture.surfaces.empty())
            setInnerLinesApart(picture);
    } catch (const Standard_Failure&) {
        // A shape without a surface isn't seen; the rest of the entity is.
    }
    return picture;
}

void workOutSolids(const AcDbObjectIdArray& entities) {
    std::unordered_set<AcDbObjectId> seenBlocks;
    std::vector<const AcDb3dSolid*> solids;
    collectSolids(entities, seenBlocks, solids);
    if (solids.size() > 1)
        OSD_Parallel::For(0, int(solids.size()), [&](int i) { solids[i]->isNull(); });
}
