/*
 * Reads and changes single entities by id. Each operation opens the object through an
 * AcDbObjectPointer for just as long as it needs it, for writing only where it changes something,
 * and tests the pointer before use. Results go out through reference parameters, which keep their
 * old values when the object can't be opened. HighlightedEntities and kiv_TransformArray apply the
 * single operations to whole lists.
 */
#include "kivadd/shell/drawing/entity_helpers.h"

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

bool kiv_addToModelSpace(AcDbObjectId& id, std::unique_ptr<AcDbEntity> entity, bool modelSpace) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    const AcDbObjectPointer<AcDbBlockTableRecord> space(modelSpace ? drawing.modelSpace()
                                                                   : drawing.paperSpace());
    // Leaves before id is touched, so the caller's old value survives a missing space or a null
    // entity.
    if (!space || !entity)
        return false;
    id = space->append(std::move(entity));
    return !id.isNull();
}

void kiv_DeleteObj(AcDbObjectId& id) {
    // The caller's id is cleared only when the erasing succeeded, so an id that is still set
    // afterwards means that the object wasn't erased.
    if (!id.isNull() && id.database()->erase(id))
        id = {};
}

void kiv_SetObjColor(AcDbObjectId id, int colour) {
    if (const AcDbObjectPointer<AcDbEntity> entity(id, AcDb::kForWrite); entity)
        entity->setColorIndex(colour);
    // Attributes have colours of their own, so those of a block reference are set one by one. The
    // pointer above is gone at the end of its if, so the object isn't open for writing twice.
    if (const AcDbObjectPointer<AcDbBlockReference> reference(id, AcDb::kForWrite); reference) {
        for (AcDbAttribute& attribute : reference->attributes)
            attribute.setColorIndex(colour);
    }
}

bool kiv_GetObjColor(AcDbObjectId id, int& colour) {
    const AcDbObjectPointer<AcDbEntity> entity(id);
    if (entity)
        colour = entity->colorIndex();
    return bool(entity);
}

bool kiv_GetObjHandle(AcDbObjectId id, QString& handle) {
    const AcDbObjectPointer<AcDbObject> object(id);
    if (object)
        handle = object->handle();
    return bool(object);
}

void kiv_GetEntityClassName(AcDbObjectId id, QString& className) {
    if (const AcDbObjectPointer<AcDbEntity> entity(id); entity)
        className = entity->className();
}

void kiv_highlightObj(AcDbObjectId id, bool on) {
    const AcDbObjectPointer<AcDbEntity> entity(id);
    if (entity && on)
        entity->highlight();
    else if (entity)
        entity->unhighlight();
}

HighlightedEntities::HighlightedEntities(AcDbObjectIdArray entities) : entities(std::move(entities)) {
    // The parameter hides the member of the same name and has been moved from, so this-> is needed
    // to reach the ids.
    for (AcDbObjectId id : this->entities)
        kiv_highlightObj(id, true);
}

HighlightedEntities::~HighlightedEntities() {
    for (AcDbObjectId id : entities)
        kiv_highlightObj(id, false);
}

void kiv_TransformById(AcDbObjectId id, const AcGeMatrix3d& matrix) {
    if (const AcDbObjectPointer<AcDbEntity> entity(id, AcDb::kForWrite); entity)
        entity->transformBy(matrix);
}

void kiv_TransformArray(const AcDbObjectIdArray& ids, const AcGeMatrix3d& matrix) {
    for (AcDbObjectId id : ids)
        kiv_TransformById(id, matrix);
}

AcGeMatrix3d kiv_GetBlockTransformMatrix(AcDbObjectId id) {
    const AcDbObjectPointer<AcDbBlockReference> reference(id);
    // An id that is no block reference gives the identity matrix, which leaves points where they
    // are.
    return reference ? reference->blockTransform() : AcGeMatrix3d();
}

std::optional<Curve> curveOf(AcDbObjectId id) {
    const AcDbObjectPointer<AcDbCurve> entity(id);
    return entity ? std::optional(entity->curve()) : std::nullopt;
}

bool kiv_GetObjectExtentDim(AcDbObjectId id, double& sizeX, double& sizeY, double& sizeZ,
                            AcGePoint3d& minimum, AcGePoint3d& maximum) {
    const AcDbObjectPointer<AcDbEntity> entity(id);
    AcDbExtents extents;
    if (entity && entity->getGeomExtents(extents)) {
        minimum = extents.minPoint;
        maximum = extents.maxPoint;
        sizeX = maximum.x - minimum.x;
        sizeY = maximum.y - minimum.y;
        sizeZ = maximum.z - minimum.z;
    }
    return bool(entity);
}

void kiv_SetObjLabelByAppName(AcDbObjectId id, const QString& application) {
    // Extended data is accepted only under a registered application name, so the registration has
    // to come first.
    AcDbDatabase::working().registerApplication(application);
    if (const AcDbObjectPointer<AcDbObject> object(id, AcDb::kForWrite); object)
        object->setXData({{XCode::Application, application}, {XCode::Short, 1}});
}

bool kiv_IsLabelObjByAppName(AcDbObjectId id, const QString& application) {
    const AcDbObjectPointer<AcDbObject> object(id);
    return object && object->hasXData(application);
}

void kiv_GetColorStr(int colour, QString& text) {
    // The position in the list is the colour index: 0 is by block, 1 red, 7 white. 256 is by
    // layer, and other values appear as digits, so 8 becomes "8".
    static const QStringList names = {"隨塊", "紅色", "黃色", "綠色", "青色", "藍色", "紫紅色", "白色"};
    if (colour == 256)
        text = "隨層";
    else
        text = colour >= 0 && colour < names.size() ? names[colour] : QString::number(colour);
}
