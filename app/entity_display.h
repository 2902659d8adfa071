#pragma once

#include "app/view_objects.h"

#include <AIS_InteractiveContext.hxx>

// Keeps the view equal to the working drawing. A frame costs by the number of objects, so entities are drawn
// in batches. When an entity looks different, its batch is put together anew from the pictures that are
// there.
class EntityDisplay {
public:
    explicit EntityDisplay(const Handle(AIS_InteractiveContext) & context);

    void showDrawing();                            // all of the working drawing, in place of what was shown
    bool update(const AcDbObjectIdArray& changed); // false when only what is lit can look different
    void setStyle(ViewStyle style);
    bool hasSurfaces() const { return style == ViewStyle::Shaded; }
    // These light up what is under the pointer and what is selected; false when that is so already.
    bool pointAt(AcDbObjectId entity);
    bool select(const AcDbObjectIdArray& entities);

    void countFrom(const AcGePoint3d& origin);         // what is lit: near the view
    Bnd_Box boxIn(const Graphic3d_Camera& view) const; // round the batches that its window meets

    const Look& lookOf(AcDbObjectId entity) const; // empty when it isn't seen in model space
    // Also of entities that have just been made and aren't shown.
    std::vector<Look> looksOf(const AcDbObjectIdArray& entities) { return looks.of(entities); }

private:
    struct Shown {
        std::shared_ptr<const Look> look; // that its batch draws
        size_t batch;
    };
    struct Batch {
        AcGePoint3d origin; // that its entities stand near
        AcDbObjectIdArray entities;
        size_t points = 0;
        Handle(BatchObject) object; // null without entities
    };

    bool show(const AcDbObjectIdArray& ids);
    size_t batchWithRoom(const AcGePoint3d& origin);
    void remake(Batch& batch);
    // False when nothing changes.
    bool outlinePointedAt();
    bool outline(const AcDbObjectIdArray& entities, const Handle(OutlineObject) & object);

    Handle(AIS_InteractiveContext) context;
    ViewStyle style = ViewStyle::Shaded;
    Looks looks;
    std::unordered_map<AcDbObjectId, Shown> shown;
    std::vector<Batch> batches;
    AcDbObjectId underPointer;
    AcDbObjectIdArray selection;
    const Handle(OutlineObject) highlighted, selected, pointedAt;
};
