#include "app/entity_display.h"

#include "platform/drawing/database.h"
#include "platform/solids/shapes.h"

#include <Graphic3d_ArrayOfPoints.hxx>
#include <Graphic3d_ArrayOfSegments.hxx>
#include <Graphic3d_ArrayOfTriangles.hxx>
#include <Graphic3d_AspectFillArea3d.hxx>
#include <Graphic3d_AspectLine3d.hxx>
#include <Graphic3d_AspectMarker3d.hxx>
#include <Prs3d_Drawer.hxx>
#include <Prs3d_Presentation.hxx>
#include <Select3D_SensitivePrimitiveArray.hxx>
#include <Select3D_SensitiveSegment.hxx>
#include <SelectMgr_EntityOwner.hxx>
#include <SelectMgr_Selection.hxx>

namespace {

constexpr double kEdgeTone = 0.3; // edges are a dark shade of their surface
constexpr double kHighlightWidth = 3;
constexpr double kDotSize = 2; // a cross of about ten pixels
const Quantity_Color kHighlightColour(0.2, 0.55, 1.0, Quantity_TOC_sRGB);
const Quantity_Color kPointerColour(0.65, 0.85, 1.0, Quantity_TOC_sRGB); // of the entity under the pointer

Quantity_Color colourOf(unsigned rgb, double tone = 1) {
    const auto part = [&](int shift) { return tone * ((rgb >> shift) & 0xff) / 255; };
    return {part(16), part(8), part(0), Quantity_TOC_sRGB};
}

// Surfaces are softer than lines of the same colour, which stay readable on them.
Quantity_Color softened(unsigned rgb) {
    constexpr double kStrength = 0.7, kBase = 0.15;
    constexpr unsigned kNoColour = 0xffffff; // of what nobody has coloured: it looks like wood
    if (rgb == kNoColour)
        return {0.80, 0.67, 0.50, Quantity_TOC_sRGB};
    const auto part = [&](int shift) { return kBase + kStrength * ((rgb >> shift) & 0xff) / 255; };
    return {part(16), part(8), part(0), Quantity_TOC_sRGB};
}

// One aspect for each colour in the whole drawing: the graphic card changes its state less often.
Handle(Graphic3d_AspectFillArea3d) surfaceAspect(const Paint& paint) {
    static std::map<Paint, Handle(Graphic3d_AspectFillArea3d)> aspects;
    Handle(Graphic3d_AspectFillArea3d)& aspect = aspects[paint];
    if (aspect.IsNull()) {
        const Quantity_Color colour = paint.isLit ? softened(paint.colour) : colourOf(paint.colour);
        Graphic3d_MaterialAspect material(Graphic3d_NOM_UserDefined);
        material.SetAmbientColor(colour);
        material.SetDiffuseColor(colour);
        material.SetEmissiveColor(Quantity_NOC_BLACK);
        material.SetSpecularColor(Quantity_NOC_BLACK);
        aspect = new Graphic3d_AspectFillArea3d(Aspect_IS_SOLID, colour, Quantity_NOC_BLACK, Aspect_TOL_SOLID,
                                                1, material, material);
        aspect->SetShadingModel(paint.isLit ? Graphic3d_TOSM_VERTEX : Graphic3d_TOSM_UNLIT);
        aspect->SetPolygonOffsets(Aspect_POM_Fill, 1, 1); // lines on a surface stay visible
    }
    return aspect;
}

Handle(Graphic3d_AspectLine3d) lineAspect(const Ink& ink, double tone) {
    static std::map<std::pair<Ink, double>, Handle(Graphic3d_AspectLine3d)> aspects;
    Handle(Graphic3d_AspectLine3d)& aspect = aspects[{ink, tone}];
    if (aspect.IsNull())
        aspect = new Graphic3d_AspectLine3d(
            colourOf(ink.colour, tone), ink.stroke == Ink::Dashed ? Aspect_TOL_DASH : Aspect_TOL_SOLID, 1);
    return aspect;
}

Handle(Graphic3d_ArrayOfPrimitives) trianglesOf(const Surface& surface) {
    Handle(Graphic3d_ArrayOfTriangles) array =
        new Graphic3d_ArrayOfTriangles(int(surface.points.size()), int(surface.triangles.size()), true);
    for (size_t i = 0; i < surface.points.size(); ++i) {
        const AcGeVector3d& n = surface.normals[i];
        array->AddVertex(pnt(surface.points[i]), gp_Dir(n.x, n.y, n.z));
    }
    for (int corner : surface.triangles)
        array->AddEdge(corner + 1);
    return array;
}

Handle(Graphic3d_ArrayOfPrimitives) segmentsOf(const std::vector<AcGePoint3d>& ends) {
    Handle(Graphic3d_ArrayOfSegments) array = new Graphic3d_ArrayOfSegments(int(ends.size()));
    for (const AcGePoint3d& end : ends)
        array->AddVertex(pnt(end));
    return array;
}

Handle(Graphic3d_ArrayOfPrimitives) dotsOf(const std::vector<AcGePoint3d>& ends) {
    Handle(Graphic3d_ArrayOfPoints) array = new Graphic3d_ArrayOfPoints(int(ends.size() / 2));
    for (size_t i = 0; i < ends.size(); i += 2)
        array->AddVertex(pnt(ends[i]));
    return array;
}

} // namespace

EntityObject::EntityObject(AcDbObjectId entity, EntityPicture look)
    : entity(entity), picture(std::move(look)) {
    SetHilightMode(kOutlined);
    for (const auto& [paint, surface] : picture.surfaces)
        surfaces[paint] = trianglesOf(surface);
    picture.surfaces.clear();
}

void EntityObject::Compute(const Handle(PrsMgr_PresentationManager) &,
                           const Handle(Prs3d_Presentation) & presentation, Standard_Integer mode) {
    for (const auto& [paint, triangles] : surfaces) {
        if (mode != kShaded)
            break;
        const Handle(Graphic3d_Group) group = presentation->NewGroup();
        group->SetGroupPrimitivesAspect(surfaceAspect(paint));
        group->AddPrimitiveArray(triangles);
    }
    if (mode == kOutlined)
        presentation->SetZLayer(Graphic3d_ZLayerId_Topmost); // a shelf behind a door is seen too
    static const Handle(Graphic3d_AspectLine3d) outline =
        new Graphic3d_AspectLine3d(kHighlightColour, Aspect_TOL_SOLID, kHighlightWidth);
    for (const auto& [ink, ends] : picture.lines) {
        if ((ink.stroke == Ink::Inner && mode != kWireframe) ||
            (ink.stroke == Ink::SoftEdge && mode == kShaded))
            continue;
        const Handle(Graphic3d_Group) group = presentation->NewGroup();
        if (ink.stroke == Ink::Dot) {
            const Quantity_Color colour = mode == kOutlined ? kHighlightColour : colourOf(ink.colour);
            group->SetGroupPrimitivesAspect(new Graphic3d_AspectMarker3d(Aspect_TOM_PLUS, colour, kDotSize));
            group->AddPrimitiveArray(dotsOf(ends));
            continue;
        }
        const double tone = ink.stroke == Ink::Edge && mode == kShaded ? kEdgeTone : 1;
        group->SetGroupPrimitivesAspect(mode == kOutlined ? outline : lineAspect(ink, tone));
        group->AddPrimitiveArray(segmentsOf(ends));
    }
}

// What is shown can be picked: among lines also what lies inside of a board or behind it.
void EntityObject::ComputeSelection(const Handle(SelectMgr_Selection) & selection, Standard_Integer mode) {
    // A line that lies on a board is picked before the board.
    constexpr int kLinePriority = 7, kSurfacePriority = 5;
    const Handle(SelectMgr_EntityOwner) owner =
        new SelectMgr_EntityOwner(this, surfaces.empty() ? kLinePriority : kSurfacePriority);
    for (const auto& [paint, triangles] : surfaces) {
        const Handle(Select3D_SensitivePrimitiveArray) part = new Select3D_SensitivePrimitiveArray(owner);
        if (mode == kShaded &&
            part->InitTriangulation(triangles->Attributes(), triangles->Indices(), TopLoc_Location()))
            selection->Add(part);
    }
    for (const auto& [ink, ends] : picture.lines) {
        const bool isOfSurface =
            ink.stroke == Ink::Edge || ink.stroke == Ink::SoftEdge || ink.stroke == Ink::Inner;
        for (size_t i = 0; i < ends.size() && (mode != kShaded || !isOfSurface); i += 2)
            selection->Add(new Select3D_SensitiveSegment(owner, pnt(ends[i]), pnt(ends[i + 1])));
    }
}

EntityDisplay::EntityDisplay(const Handle(AIS_InteractiveContext) & context)
    : context(context), highlightStyle(new Prs3d_Drawer), pointerStyle(new Prs3d_Drawer) {
    for (const auto& [style, colour] :
         {std::pair(highlightStyle, kHighlightColour), std::pair(pointerStyle, kPointerColour)}) {
        style->SetColor(colour);
        style->SetDisplayMode(EntityObject::kOutlined);
        style->SetZLayer(Graphic3d_ZLayerId_Top);
    }
}

const EntityPicture& EntityDisplay::pictureOf(AcDbObjectId entity) const {
    static const EntityPicture nothing;
    const auto found = shown.find(entity);
    return found == shown.end() ? nothing : found->second->picture;
}

void EntityDisplay::setMode(EntityObject::Mode next) {
    mode = next;
    for (const auto& [id, object] : shown) {
        if (object->isEmpty())
            continue;
        context->SetDisplayMode(object, mode, false);
        context->Deactivate(object);
        context->Activate(object, mode);
    }
}

void EntityDisplay::showDrawing() {
    for (const auto& [id, object] : shown)
        context->Remove(object, false);
    shown.clear();
    showing.clear();
    blockOf.clear();
    const AcDbObjectIdArray entities = AcDbDatabase::working().entities();
    workOutSolids(entities);
    for (AcDbObjectId id : entities)
        show(id);
}

void EntityDisplay::update(const AcDbObjectIdArray& changed) {
    const AcDbObjectId modelSpace = AcDbDatabase::working().modelSpace();
    std::unordered_set<AcDbObjectId> touched;
    const auto touchShowing = [&](AcDbObjectId block) {
        if (const auto found = showing.find(block); found != showing.end())
            touched.insert(found->second.begin(), found->second.end());
    };
    for (AcDbObjectId id : changed) {
        const AcDbObjectPointer<AcDbObject> object(id);
        if (shown.count(id) || (object && object->ownerId() == modelSpace))
            touched.insert(id);
        touchShowing(id);
        if (const auto block = blockOf.find(id); block != blockOf.end())
            touchShowing(block->second);
        else if (object)
            touchShowing(object->ownerId());
        if (const AcDbObjectPointer<AcDbLayerTableRecord> layer(id); layer) {
            for (const auto& [entity, display] : shown) {
                if (display->picture.layers.count(layer->name))
                    touched.insert(entity);
            }
        }
    }
    const AcDbObjectIdArray entities(touched.begin(), touched.end());
    workOutSolids(entities);
    for (AcDbObjectId id : entities) {
        hide(id);
        show(id);
    }
}

void EntityDisplay::hide(AcDbObjectId id) {
    const auto found = shown.find(id);
    if (found == shown.end())
        return;
    for (AcDbObjectId block : found->second->picture.blocks)
        showing[block].erase(id);
    context->Unhilight(found->second, false); // or its outline stays
    context->Remove(found->second, false);
    shown.erase(found);
}

void EntityDisplay::show(AcDbObjectId id) {
    const AcDbObjectPointer<AcDbEntity> entity(id);
    if (!entity)
        return;
    const Handle(EntityObject) object = new EntityObject(id, ::pictureOf(*entity));
    shown[id] = object;
    noteBlocks(*object);
    if (object->isEmpty())
        return; // but its layer may be thawed
    object->SetDynamicHilightAttributes(pointerStyle);
    context->Display(object, mode, mode, false);
    if (entity->isHighlighted())
        context->HilightWithColor(object, highlightStyle, false);
}

void EntityDisplay::noteBlocks(const EntityObject& object) {
    for (AcDbObjectId id : object.picture.blocks) {
        if (!showing[id].insert(object.entity).second)
            continue;
        const AcDbObjectPointer<AcDbBlockTableRecord> block(id);
        for (AcDbObjectId part : block->entities())
            blockOf[part] = id;
    }
}
