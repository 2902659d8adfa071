#include "app/view_objects.h"

#include "app/letters_display.h"
#include "app/view_elements.h"
#include "platform/solids/shapes.h"

#include <Graphic3d_ArrayOfPoints.hxx>
#include <Graphic3d_AspectFillArea3d.hxx>
#include <Graphic3d_AspectLine3d.hxx>
#include <Graphic3d_AspectMarker3d.hxx>
#include <Prs3d_Presentation.hxx>
#include <Select3D_SensitiveGroup.hxx>
#include <Select3D_SensitivePrimitiveArray.hxx>
#include <Select3D_SensitiveSegment.hxx>
#include <SelectMgr_Selection.hxx>

#include <algorithm>
#include <set>

namespace {

constexpr double kEdgeTone = 0.3; // edges are a dark shade of their surface
constexpr double kOutlineWidth = 3;
constexpr double kDotSize = 2;     // a cross of about ten pixels
constexpr double kLargeSize = 256; // of boards: their edges are seen from anywhere
// How far surfaces are pushed back, so that lines on them stay visible: half a pixel's slope. With more of it
// the edges of fittings inside of a door would shine through, too.
constexpr float kPush = 0.5f;

// Surfaces are softer than lines of the same colour, which stay readable on them.
Quantity_Color softened(unsigned rgb) {
    constexpr double kStrength = 0.7, kBase = 0.15;
    constexpr unsigned kNoColour = 0xffffff; // of what nobody has coloured: it looks like wood
    if (rgb == kNoColour)
        return {0.80, 0.67, 0.50, Quantity_TOC_sRGB};
    return colourOf(rgb, kStrength, kBase);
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
        aspect->SetPolygonOffsets(Aspect_POM_Fill, kPush, 1);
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

Handle(Graphic3d_ArrayOfPrimitives) dotsOf(const std::vector<AcGePoint3d>& ends) {
    Handle(Graphic3d_ArrayOfPoints) array = new Graphic3d_ArrayOfPoints(int(ends.size() / 2));
    for (size_t i = 0; i < ends.size(); i += 2)
        array->AddVertex(pnt(ends[i]));
    return array;
}

void draw(Prs3d_Presentation& presentation, const Handle(Graphic3d_Aspects) & aspect,
          const Handle(Graphic3d_ArrayOfPrimitives) & primitives) {
    const Handle(Graphic3d_Group) group = presentation.NewGroup();
    group->SetGroupPrimitivesAspect(aspect);
    group->AddPrimitiveArray(primitives);
}

void drawLines(Prs3d_Presentation& presentation, const Handle(Graphic3d_AspectLine3d) & aspect,
               Ink::Stroke stroke, const std::vector<AcGePoint3d>& ends) {
    if (stroke == Ink::Dot)
        draw(presentation, new Graphic3d_AspectMarker3d(Aspect_TOM_PLUS, aspect->Color(), kDotSize),
             dotsOf(ends));
    else
        draw(presentation, aspect, segmentsOf(ends));
}

// One of a few, so that the edges of many parts are drawn together.
double roundSize(const Look::Part& part) {
    constexpr double kSmallest = 16;
    const AcDbExtents& box = part.picture->box;
    const double size = (part.place * box.maxPoint).distanceTo(part.place * box.minPoint);
    return std::exp2(std::floor(std::log2(std::clamp(size, kSmallest, kLargeSize))));
}

std::set<Paint> coloursOfLetters(const std::vector<std::shared_ptr<const Look>>& looks,
                                 Look* others = nullptr) {
    std::set<Paint> colours;
    for (const std::shared_ptr<const Look>& look : looks) {
        for (const Look::Part& part : look->parts) {
            if (part.picture->isLetter())
                colours.insert(part.picture->surfaces.begin()->first);
            else if (others)
                others->parts.push_back(part);
        }
    }
    return colours;
}

std::shared_ptr<const Look> countedFrom(const AcGePoint3d& origin, const std::shared_ptr<const Look>& look) {
    if (origin == AcGePoint3d())
        return look;
    Look near;
    near.add(*look, AcGeMatrix3d::translation(AcGePoint3d() - origin));
    return std::make_shared<const Look>(std::move(near));
}

// An entity for the selector. It is only a box until the pointer first meets that, and most are never met.
class PickableLook : public Select3D_SensitiveEntity {
public:
    PickableLook(const Handle(EntityOwner) & owner, std::shared_ptr<const Look> shown, ViewStyle style)
        : Select3D_SensitiveEntity(owner), look(std::move(shown)), style(style) {
        const AcDbExtents extents = look->box();
        for (const AcGePoint3d& corner : {extents.minPoint, extents.maxPoint})
            box.Add(Select3D_Vec3(corner.x, corner.y, corner.z));
    }

private:
    Standard_Boolean Matches(SelectBasics_SelectingVolumeManager& volume,
                             SelectBasics_PickResult& result) override {
        const bool isWindow = volume.GetActiveSelectionType() != SelectMgr_SelectionType_Point;
        bool isInside = true;
        if (isWindow && volume.OverlapsBox(box.CornerMin(), box.CornerMax(), &isInside) && isInside)
            return true;
        if (pieces.IsNull())
            makePieces();
        return pieces->Size() > 0 && pieces->Matches(volume, result);
    }

    // What is shown can be picked: among lines also what lies inside of a board or behind it.
    void makePieces() {
        pieces = new Select3D_SensitiveGroup(OwnerId(), false);
        for (const auto& [paint, surface] : look->surfaces(style == ViewStyle::Shaded)) {
            const Handle(Graphic3d_ArrayOfPrimitives) triangles = trianglesOf(surface);
            const Handle(Select3D_SensitivePrimitiveArray) piece =
                new Select3D_SensitivePrimitiveArray(OwnerId());
            if (piece->InitTriangulation(triangles->Attributes(), triangles->Indices(), TopLoc_Location()))
                pieces->Add(piece);
        }
        for (const auto& [ink, ends] : look->lines()) {
            const bool isOfSurface =
                ink.stroke == Ink::Edge || ink.stroke == Ink::SoftEdge || ink.stroke == Ink::Inner;
            for (size_t i = 0; i < ends.size() && (style != ViewStyle::Shaded || !isOfSurface); i += 2)
                pieces->Add(new Select3D_SensitiveSegment(OwnerId(), pnt(ends[i]), pnt(ends[i + 1])));
        }
    }

    Standard_Integer NbSubElements() const override { return 1; }
    Select3D_BndBox3d BoundingBox() override { return box; }
    gp_Pnt CenterOfGeometry() const override { return {box.Center(0), box.Center(1), box.Center(2)}; }

    const std::shared_ptr<const Look> look;
    const ViewStyle style;
    Select3D_BndBox3d box;
    Handle(Select3D_SensitiveGroup) pieces;
};

} // namespace

AcGePoint3d originNear(const AcGePoint3d& place) {
    constexpr double kApart = 1e6; // so that lines lie a fiftieth of a millimetre beside their place at most
    const auto round = [](double value) { return std::round(value / kApart) * kApart + 0.0; };
    return {round(place.x), round(place.y), round(place.z)};
}

BatchObject::BatchObject(Members all, ViewStyle style, const AcGePoint3d& origin)
    : members(std::move(all)), style(style) {
    for (auto& [entity, look] : members)
        look = countedFrom(origin, look);
    SetLocalTransformation(trsf(AcGeMatrix3d::translation(origin - AcGePoint3d())));
}

void BatchObject::Compute(const Handle(PrsMgr_PresentationManager) &,
                          const Handle(Prs3d_Presentation) & presentation, Standard_Integer) {
    std::vector<std::shared_ptr<const Look>> looks;
    for (const auto& [entity, look] : members)
        looks.push_back(look);
    Look all; // but for the letters
    for (const Paint& paint : coloursOfLetters(looks, &all))
        drawLetters(*presentation, surfaceAspect(paint), looks, paint);
    const bool isShaded = style == ViewStyle::Shaded;
    for (const auto& [paint, surface] : all.surfaces(isShaded)) {
        if (paint.isGlass)
            drawGlass(*presentation, paint.colour, surface);
        else
            draw(*presentation, surfaceAspect(paint), trianglesOf(surface));
    }
    std::map<double, Look> bySize;
    for (Look::Part& part : all.parts)
        bySize[isShaded ? roundSize(part) : kLargeSize].parts.push_back(std::move(part));
    for (const auto& [size, look] : bySize) {
        for (const auto& [ink, ends] : look.lines()) {
            const bool isShadedEdge = isShaded && ink.stroke == Ink::Edge;
            const Handle(Graphic3d_AspectLine3d) aspect = lineAspect(ink, isShadedEdge ? kEdgeTone : 1);
            if (isShadedEdge && size < kLargeSize)
                drawFineLines(*presentation, aspect, ends, size);
            else if (!isShaded || (ink.stroke != Ink::Inner && ink.stroke != Ink::SoftEdge))
                drawLines(*presentation, aspect, ink.stroke, ends);
        }
    }
}

void BatchObject::ComputeSelection(const Handle(SelectMgr_Selection) & selection, Standard_Integer) {
    // A line that lies on a board is picked before the board.
    constexpr int kLinePriority = 7, kSurfacePriority = 5;
    for (const auto& [entity, look] : members) {
        const bool hasSurfaces = std::ranges::any_of(
            look->parts, [](const Look::Part& part) { return !part.picture->surfaces.empty(); });
        const int priority = hasSurfaces ? kSurfacePriority : kLinePriority;
        selection->Add(new PickableLook(new EntityOwner(this, priority, entity), look, style));
    }
}

OutlineObject::OutlineObject(unsigned colour) : colour(colour) {
    SetZLayer(Graphic3d_ZLayerId_Topmost); // a shelf behind a door is seen too
}

void OutlineObject::countFrom(const AcGePoint3d& place) {
    origin = place;
    SetLocalTransformation(trsf(AcGeMatrix3d::translation(origin - AcGePoint3d())));
    SetToUpdate();
}

void OutlineObject::Compute(const Handle(PrsMgr_PresentationManager) &,
                            const Handle(Prs3d_Presentation) & presentation, Standard_Integer) {
    const Handle(Graphic3d_AspectLine3d) aspect =
        new Graphic3d_AspectLine3d(colourOf(colour), Aspect_TOL_SOLID, kOutlineWidth);
    const std::shared_ptr<const Look> near = countedFrom(origin, look);
    for (const Paint& paint : coloursOfLetters({near}))
        drawLetters(*presentation, surfaceAspect({colour, false}), {near}, paint);
    for (const auto& [ink, ends] : near->lines()) {
        if (ink.stroke != Ink::Inner)
            drawLines(*presentation, aspect, ink.stroke, ends);
    }
}
