#include "app/letters_display.h"

#include "app/text_shapes.h"
#include "platform/solids/shapes.h"

#include <Graphic3d_ArrayOfSegments.hxx>
#include <Graphic3d_ArrayOfTriangles.hxx>
#include <Graphic3d_Camera.hxx>
#include <OpenGl_Element.hxx>
#include <OpenGl_Group.hxx>
#include <OpenGl_PrimitiveArray.hxx>
#include <OpenGl_View.hxx>
#include <OpenGl_Workspace.hxx>

namespace {

class Letters : public OpenGl_Element {
public:
    Letters(std::vector<std::shared_ptr<const Look>> looks, const Paint& paint)
        : looks(std::move(looks)), paint(paint) {
        forEach([this](const Picture& picture, const AcGeMatrix3d& place) {
            box.addPoint(place * picture.box.minPoint);
            box.addPoint(place * picture.box.maxPoint);
            height = std::max(height, kLetterHeight * place.axis(1).length());
        });
    }

    AcDbExtents box;

private:
    template <class Take> void forEach(const Take& take) const {
        for (const std::shared_ptr<const Look>& look : looks) {
            for (const auto& [picture, place] : look->parts) {
                if (picture->isLetter() && picture->surfaces.begin()->first == paint)
                    take(*picture, place);
            }
        }
    }

    void Render(const Handle(OpenGl_Workspace) & workspace) const override {
        constexpr double kReadable = 4; // pixels
        OpenGl_Context* context = workspace->GetGlContext().get();
        const double pixel = workspace->View()->Camera()->ViewDimensions().Y() / context->Viewport()[3];
        if (const bool isReadable = height >= kReadable * pixel; !drawn || isReadable != hasStrokes) {
            Destroy(context, drawn);
            const Handle(Graphic3d_ArrayOfPrimitives) made = isReadable ? strokes() : dashes();
            drawn = new OpenGl_PrimitiveArray(nullptr, made->Type(), made->Indices(), made->Attributes(),
                                              made->Bounds());
            hasStrokes = isReadable;
        }
        context->SetLineWidth(1); // an aspect of surfaces doesn't
        drawn->Render(workspace);
    }

    void Release(OpenGl_Context* context) override { Destroy(context, drawn); }

    Handle(Graphic3d_ArrayOfPrimitives) strokes() const {
        Surface all;
        forEach([&](const Picture& picture, const AcGeMatrix3d& place) {
            addSurface(all, picture.surfaces.begin()->second, place);
        });
        return trianglesOf(all);
    }

    Handle(Graphic3d_ArrayOfPrimitives) dashes() const {
        std::vector<AcGePoint3d> ends;
        forEach([&](const Picture& picture, const AcGeMatrix3d& place) {
            const AcGePoint3d &low = picture.box.minPoint, &high = picture.box.maxPoint;
            const double middle = (low.y + high.y) / 2;
            ends.insert(ends.end(),
                        {place * AcGePoint3d{low.x, middle}, place * AcGePoint3d{high.x, middle}});
        });
        return segmentsOf(ends);
    }

    const std::vector<std::shared_ptr<const Look>> looks;
    const Paint paint;
    double height = 0; // of the largest letters
    mutable OpenGl_PrimitiveArray* drawn = nullptr;
    mutable bool hasStrokes = false;
};

} // namespace

Handle(Graphic3d_ArrayOfPrimitives) trianglesOf(const Surface& surface) {
    Handle(Graphic3d_ArrayOfTriangles) array = new Graphic3d_ArrayOfTriangles(
        int(surface.points.size()), int(surface.triangles.size()), !surface.normals.empty());
    for (const AcGePoint3d& point : surface.points)
        array->AddVertex(pnt(point));
    for (size_t i = 0; i < surface.normals.size(); ++i) {
        const AcGeVector3d& n = surface.normals[i];
        array->SetVertexNormal(int(i) + 1, n.x, n.y, n.z);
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

void drawLetters(Prs3d_Presentation& presentation, const Handle(Graphic3d_Aspects) & aspect,
                 std::vector<std::shared_ptr<const Look>> looks, const Paint& paint) {
    const Handle(OpenGl_Group) group = Handle(OpenGl_Group)::DownCast(presentation.NewGroup());
    auto letters = new Letters(std::move(looks), paint);
    const AcGePoint3d &low = letters->box.minPoint, &high = letters->box.maxPoint;
    group->SetGroupPrimitivesAspect(aspect);
    group->AddElement(letters); // which owns it from now on
    group->SetMinMaxValues(low.x, low.y, low.z, high.x, high.y, high.z);
}
