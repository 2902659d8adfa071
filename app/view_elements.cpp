#include "app/view_elements.h"

#include "platform/solids/shapes.h"

#include <Graphic3d_ArrayOfSegments.hxx>
#include <Graphic3d_ArrayOfTriangles.hxx>
#include <Graphic3d_AspectFillArea3d.hxx>
#include <Graphic3d_Camera.hxx>
#include <OpenGl_Group.hxx>
#include <OpenGl_View.hxx>

namespace {

class Panes : public OpenGl_Element {
public:
    explicit Panes(const Surface& panes) : triangles(drawable(trianglesOf(panes))) {}

private:
    Standard_Boolean IsFillDrawMode() const override { return true; } // so it comes after what is opaque

    void Render(const Handle(OpenGl_Workspace) & workspace) const override {
        OpenGl_GlCore11Fwd& gl = *workspace->GetGlContext()->core11fwd;
        gl.glBlendFunc(GL_SRC_ALPHA, GL_SRC_COLOR);
        triangles->Render(workspace);
        gl.glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    }

    void Release(OpenGl_Context* context) override { Destroy(context, triangles); }

    OpenGl_PrimitiveArray* triangles;
};

class FineLines : public OpenGl_Element {
public:
    FineLines(const std::vector<AcGePoint3d>& ends, double size)
        : lines(drawable(segmentsOf(ends))), size(size) {}

private:
    void Render(const Handle(OpenGl_Workspace) & workspace) const override {
        constexpr double kClear = 8; // pixels
        if (size > kClear * pixelSize(*workspace))
            lines->Render(workspace);
    }

    void Release(OpenGl_Context* context) override { Destroy(context, lines); }

    OpenGl_PrimitiveArray* lines;
    const double size;
};

Handle(Graphic3d_AspectFillArea3d) glassOf(unsigned colour) {
    constexpr double kTint = 0.25;  // of the colour, in what is behind
    constexpr float kShine = 0.07f; // a pane has two sides, so all of this counts twice
    constexpr unsigned kColourless = 0xffffff, kUsual = 0x8fd0d8;
    const unsigned rgb = colour == kColourless ? kUsual : colour;
    Handle(Graphic3d_AspectFillArea3d) aspect = new Graphic3d_AspectFillArea3d;
    aspect->SetInteriorStyle(Aspect_IS_SOLID);
    aspect->SetInteriorColor(Quantity_ColorRGBA(colourOf(rgb, kTint, 1 - kTint), kShine));
    aspect->SetAlphaMode(Graphic3d_AlphaMode_Blend);
    aspect->SetShadingModel(Graphic3d_TOSM_UNLIT);
    return aspect;
}

AcDbExtents boxOf(const std::vector<AcGePoint3d>& points) {
    AcDbExtents box;
    for (const AcGePoint3d& point : points)
        box.addPoint(point);
    return box;
}

} // namespace

Quantity_Color colourOf(unsigned rgb, double strength, double base) {
    const auto part = [&](int shift) { return base + strength * ((rgb >> shift) & 0xff) / 255; };
    return {part(16), part(8), part(0), Quantity_TOC_sRGB};
}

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

void drawGlass(Prs3d_Presentation& presentation, unsigned colour, const Surface& panes) {
    addElement(presentation, glassOf(colour), new Panes(panes), boxOf(panes.points));
}

void drawFineLines(Prs3d_Presentation& presentation, const Handle(Graphic3d_Aspects) & aspect,
                   const std::vector<AcGePoint3d>& ends, double size) {
    addElement(presentation, aspect, new FineLines(ends, size), boxOf(ends));
}

double pixelSize(OpenGl_Workspace& workspace) {
    return workspace.View()->Camera()->ViewDimensions().Y() / workspace.GetGlContext()->Viewport()[3];
}

OpenGl_PrimitiveArray* drawable(const Handle(Graphic3d_ArrayOfPrimitives) & array) {
    return new OpenGl_PrimitiveArray(nullptr, array->Type(), array->Indices(), array->Attributes(),
                                     array->Bounds());
}

void addElement(Prs3d_Presentation& presentation, const Handle(Graphic3d_Aspects) & aspect,
                OpenGl_Element* element, const AcDbExtents& box) {
    const Handle(OpenGl_Group) group = Handle(OpenGl_Group)::DownCast(presentation.NewGroup());
    const AcGePoint3d &low = box.minPoint, &high = box.maxPoint;
    group->SetGroupPrimitivesAspect(aspect);
    group->AddElement(element);
    group->SetMinMaxValues(low.x, low.y, low.z, high.x, high.y, high.z);
}
