#pragma once

#include "app/drawing_view.h"

#include <AIS_InteractiveObject.hxx>

// Lines above the drawing: most follow the pointer, so they are drawn apart from everything else.
class MarksObject : public AIS_InteractiveObject {
public:
    std::vector<Mark> marks;
    AcGePoint3d origin; // near the view
    bool hasRim = true; // a dark one, which keeps them readable on a surface of their own colour

private:
    void Compute(const Handle(PrsMgr_PresentationManager) &, const Handle(Prs3d_Presentation) & presentation,
                 Standard_Integer) override;
    void ComputeSelection(const Handle(SelectMgr_Selection) &, Standard_Integer) override {}
};
