#pragma once

#include "app/entity_picture.h"

#include <AIS_InteractiveContext.hxx>

#include <unordered_map>
#include <unordered_set>

// An entity of model space as the view shows it.
class EntityObject : public AIS_InteractiveObject {
public:
    EntityObject(AcDbObjectId entity, EntityPicture picture);

    enum Mode { kShaded, kWireframe, kOutlined }; // the last one for highlighting

    const AcDbObjectId entity;
    EntityPicture picture; // without its surfaces
    bool isEmpty() const { return surfaces.empty() && picture.lines.empty(); }

private:
    Standard_Boolean AcceptDisplayMode(Standard_Integer mode) const override {
        return mode >= kShaded && mode <= kOutlined;
    }
    void Compute(const Handle(PrsMgr_PresentationManager) & manager,
                 const Handle(Prs3d_Presentation) & presentation, Standard_Integer mode) override;
    void ComputeSelection(const Handle(SelectMgr_Selection) & selection, Standard_Integer mode) override;

    std::map<Paint, Handle(Graphic3d_ArrayOfPrimitives)> surfaces; // shared by the view and the picking
};

// Keeps the view equal to the working drawing. Only what changed is made anew.
class EntityDisplay {
public:
    explicit EntityDisplay(const Handle(AIS_InteractiveContext) & context);

    void showDrawing(); // all of the working drawing, in place of what was shown
    void update(const AcDbObjectIdArray& changed);
    const EntityPicture& pictureOf(AcDbObjectId entity) const; // empty when it isn't in model space
    void setMode(EntityObject::Mode mode);

private:
    void show(AcDbObjectId id);
    void hide(AcDbObjectId id);
    void noteBlocks(const EntityObject& object);

    Handle(AIS_InteractiveContext) context;
    EntityObject::Mode mode = EntityObject::kShaded;
    Handle(Prs3d_Drawer) highlightStyle, pointerStyle;
    std::unordered_map<AcDbObjectId, Handle(EntityObject)> shown;
    std::unordered_map<AcDbObjectId, std::unordered_set<AcDbObjectId>> showing; // by block
    std::unordered_map<AcDbObjectId, AcDbObjectId> blockOf;                     // by entity inside of it
};
