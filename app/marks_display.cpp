#include "app/marks_display.h"

#include "app/view_elements.h"
#include "platform/solids/shapes.h"

#include <Graphic3d_ArrayOfSegments.hxx>
#include <Graphic3d_AspectLine3d.hxx>
#include <Prs3d_Presentation.hxx>

void MarksObject::Compute(const Handle(PrsMgr_PresentationManager) &,
                          const Handle(Prs3d_Presentation) & presentation, Standard_Integer) {
    presentation->SetInfiniteState(true); // the view itself knows which of them showing all has to show
    if (marks.empty())
        return;
    constexpr double kWidth = 1.5, kRimmedWidth = 4;
    const Quantity_Color kRim(0.07, 0.08, 0.1, Quantity_TOC_sRGB);
    for (bool isRim : {true, false}) {
        if (isRim && !hasRim)
            continue;
        Handle(Graphic3d_ArrayOfSegments) lines =
            new Graphic3d_ArrayOfSegments(int(2 * marks.size()), 0, true);
        for (const Mark& mark : marks) {
            for (const AcGePoint3d& end : {mark.from, mark.to})
                lines->AddVertex(pnt(AcGePoint3d() + (end - origin)), isRim ? kRim : colourOf(mark.colour));
        }
        const Handle(Graphic3d_Group) group = presentation->NewGroup();
        group->SetGroupPrimitivesAspect(
            new Graphic3d_AspectLine3d(Quantity_NOC_WHITE, Aspect_TOL_SOLID, isRim ? kRimmedWidth : kWidth));
        group->AddPrimitiveArray(lines);
    }
}
