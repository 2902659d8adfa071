#pragma once

#include "app/drawing_view.h"

#include <AIS_InteractiveObject.hxx>

// The lines above the drawing: they follow the pointer, so they are drawn apart from everything else.
class MarksObject : public AIS_InteractiveObject {
public:
    std::vector<Mark> marks;

private:
    void Compute(const Handle(PrsMgr_PresentationManager) &, const Handle(Prs3d_Presentation) & presentation,
                 Standard_Integer) override;
    void ComputeSelection(const Handle(SelectMgr_Selection) &, Standard_Integer) override {}
};
