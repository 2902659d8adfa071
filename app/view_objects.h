#pragma once

#include "app/looks.h"

#include <AIS_InteractiveObject.hxx>
#include <SelectMgr_EntityOwner.hxx>

enum class ViewStyle { Shaded, Wireframe };

// Graphics cards know seven digits, so what is drawn counts from a place nearby. For furniture near the
// origin that is the origin.
AcGePoint3d originNear(const AcGePoint3d& place);

// Entities that are drawn as one object and picked singly.
class BatchObject : public AIS_InteractiveObject {
public:
    using Members = std::vector<std::pair<AcDbObjectId, std::shared_ptr<const Look>>>;
    BatchObject(Members members, ViewStyle style, const AcGePoint3d& origin);

private:
    void Compute(const Handle(PrsMgr_PresentationManager) &, const Handle(Prs3d_Presentation) & presentation,
                 Standard_Integer) override;
    void ComputeSelection(const Handle(SelectMgr_Selection) & selection, Standard_Integer) override;

    Members members; // as seen from their origin
    const ViewStyle style;
};

// What the selector answers for a member of a batch.
struct EntityOwner : SelectMgr_EntityOwner {
    EntityOwner(const Handle(BatchObject) & batch, int priority, AcDbObjectId entity)
        : SelectMgr_EntityOwner(batch, priority), entity(entity) {}
    const AcDbObjectId entity;
};

// The lines of lit entities, bold and above everything else.
class OutlineObject : public AIS_InteractiveObject {
public:
    explicit OutlineObject(unsigned colour);
    void countFrom(const AcGePoint3d& place);
    std::shared_ptr<const Look> look = std::make_shared<const Look>();

private:
    void Compute(const Handle(PrsMgr_PresentationManager) &, const Handle(Prs3d_Presentation) & presentation,
                 Standard_Integer) override;
    void ComputeSelection(const Handle(SelectMgr_Selection) &, Standard_Integer) override {}

    const unsigned colour;
    AcGePoint3d origin;
};
