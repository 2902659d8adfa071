#include "app/entity_picture.h"

#include "app/text_shapes.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/solids/solids.h"

#include <BRepMesh_IncrementalMesh.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <OSD_Parallel.hxx>
#include <Poly_PolygonOnTriangulation.hxx>
#include <Poly_Triangulation.hxx>
#include <Standard_Failure.hxx>
#include <StdPrs_ToolTriangulatedShape.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Face.hxx>

#include <unordered_set>

namespace {

constexpr int kStepsPerArc = 24;
// Drilled holes make up most of a board's mesh: a small one needs few corners to look round.
constexpr double kMeshDistance = 0.3, kMeshAngle = 0.6;
constexpr int kByBlock = 0, kByLayer = 256, kPlainColour = 7;
constexpr int kDeepest = 32;  // a damaged file may hold a block that shows itself

AcGePoint3d toPoint(const gp_Pnt& p) { return {p.X(), p.Y(), p.Z()}; }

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
        const AcDbDatabase& drawing = entity.objectId().isNull() ? AcDbDatabase::working() : *entity.objectId().database();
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

        const AcDbObjectPointer<AcDbLinetypeTableRecord> type(drawing.findRecord<AcDbLinetypeTableRecord>(own.linetype));
        ink = {drawingColour(own.colour), type && !type->dashes.empty() ? Ink::Dashed : Ink::Plain};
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
            addLine(curve->points(kStepsPerArc));
        else if (auto* solid = as<AcDb3dSolid>(entity))
            paintShape(solid->shape());
        else if (auto* region = as<AcDbRegion>(entity))
            paintShape(region->shape());
        else if (auto* text = as<AcDbText>(entity))
            paintText(*text);
        else if (auto* face = as<AcDbFace>(entity))
            paintFace(*face);
        else if (auto* point = as<AcDbPoint>(entity))
            paintPoint(point->position);
        else
            for (const auto& part : entity.explode())  // dimensions
                paint(*part, own);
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

    void addLine(EntityPicture::Chain points) { addLine(std::move(points), ink.stroke); }
    void addEdge(EntityPicture::Chain points) { addLine(std::move(points), Ink::Edge); }

    void addLine(EntityPicture::Chain points, Ink::Stroke stroke) {
        for (AcGePoint3d& point : points)
            point = matrix * point;
        if (points.size() > 1)
            picture.lines[{ink.colour, stroke}].push_back(std::move(points));
    }

    void paintText(const AcDbText& text) {
        const AcGeMatrix3d outside = matrix;
        AcGeMatrix3d place;
        const TopoDS_Shape strokes = textShape(text, place);
        matrix = outside * place;
        paintShape(strokes, false);
        matrix = outside;
    }

    // A small cross that shows a point.
    void paintPoint(const AcGePoint3d& at) {
        constexpr double kArm = 2;
        for (const AcGeVector3d& axis : {AcGeVector3d::kXAxis, AcGeVector3d::kYAxis})
            addLine({at - axis * kArm, at + axis * kArm});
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
            const AcGeVector3d normal{n.dotProduct(turn.axis(0)), n.dotProduct(turn.axis(1)), n.dotProduct(turn.axis(2))};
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

    void paintShape(const TopoDS_Shape& shape, bool isBody = true) {
        if (shape.IsNull())
            return;
        BRepMesh_IncrementalMesh(shape, kMeshDistance, false, kMeshAngle);  // does nothing when it has a mesh
        TopTools_MapOfShape edgesSeen;
        for (TopExp_Explorer faces(shape, TopAbs_FACE); faces.More(); faces.Next()) {
            const TopoDS_Face face = TopoDS::Face(faces.Current());
            TopLoc_Location place;
            const Handle(Poly_Triangulation) mesh = BRep_Tool::Triangulation(face, place);
            if (mesh.IsNull())
                continue;
            addSurface(surfaceOf(face, mesh, place), face.Orientation() == TopAbs_REVERSED, isBody);
            for (TopExp_Explorer edges(face, TopAbs_EDGE); isBody && edges.More(); edges.Next()) {
                const TopoDS_Edge edge = TopoDS::Edge(edges.Current());
                const bool isSeam = BRep_Tool::IsClosed(edge, face);
                if (!isSeam && edgesSeen.Add(edge))
                    addEdge(lineOf(edge, mesh, place));
            }
        }
    }

    static Surface surfaceOf(const TopoDS_Face& face, const Handle(Poly_Triangulation) & mesh, const TopLoc_Location& place) {
        StdPrs_ToolTriangulatedShape::ComputeNormals(face, mesh);
        const gp_Trsf move = place.Transformation();
        Surface surface;
        for (int i = 1; i <= mesh->NbNodes(); ++i) {
            const gp_Dir normal = mesh->Normal(i).Transformed(move);
            surface.points.push_back(toPoint(mesh->Node(i).Transformed(move)));
            surface.normals.push_back({normal.X(), normal.Y(), normal.Z()});
        }
        for (int i = 1; i <= mesh->NbTriangles(); ++i) {
            int corners[3];
            mesh->Triangle(i).Get(corners[0], corners[1], corners[2]);
            for (int corner : corners)
                surface.triangles.push_back(corner - 1);
        }
        return surface;
    }

    static EntityPicture::Chain lineOf(const TopoDS_Edge& edge, const Handle(Poly_Triangulation) & mesh,
                                           const TopLoc_Location& place) {
        EntityPicture::Chain points;
        const Handle(Poly_PolygonOnTriangulation) polygon = BRep_Tool::PolygonOnTriangulation(edge, mesh, place);
        for (int i = 1; !polygon.IsNull() && i <= polygon->NbNodes(); ++i)
            points.push_back(toPoint(mesh->Node(polygon->Node(i)).Transformed(place.Transformation())));
        return points;
    }

    EntityPicture& picture;
    Ink ink;              // of the entity that is being painted
    AcGeMatrix3d matrix;  // and where it stands
};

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

}  // namespace

EntityPicture pictureOf(const AcDbEntity& entity) {
    EntityPicture picture;
    try {
        Painter(picture).paint(entity, {});
    } catch (const Standard_Failure&) {
        // A shape that can't be meshed isn't seen; the rest of the entity is.
    }
    return picture;
}

void meshSolids(const AcDbObjectIdArray& entities) {
    std::unordered_set<AcDbObjectId> seenBlocks;
    std::vector<const AcDb3dSolid*> solids;
    collectSolids(entities, seenBlocks, solids);
    if (solids.size() < 2)
        return;
    OSD_Parallel::For(0, int(solids.size()), [&](int i) { solids[i]->shape(); });
    // Solids that were cut out of the same board share faces, so the mesher must see them together.
    TopoDS_Compound all;
    BRep_Builder builder;
    builder.MakeCompound(all);
    for (const AcDb3dSolid* solid : solids) {
        if (const TopoDS_Shape shape = solid->shape(); !shape.IsNull())
            builder.Add(all, shape);
    }
    try {
        BRepMesh_IncrementalMesh(all, kMeshDistance, false, kMeshAngle, true);
    } catch (const Standard_Failure&) {
        // Each is tried again by itself.
    }
}
