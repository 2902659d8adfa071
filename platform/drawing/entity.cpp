/*
 * Holds what drawable entities share: the box that measures them, their layer, line type and other
 * properties, and the way they are moved and highlighted. Moving goes through transformGeometry(),
 * which each kind of entity supplies; extended data follows once that has succeeded. Layer and
 * line type are kept as names and checked against the drawing when they are set. The highlight is
 * kept in the drawing's data and not in the entity.
 */
#include "platform/drawing/entity.h"

#include "platform/drawing/curve_entities.h"
#include "platform/drawing/drawing_data.h"
#include "platform/geometry/curves.h"

void AcDbExtents::addPoint(const AcGePoint3d& p) {
    if (empty) {
        minPoint = maxPoint = p;
        empty = false;
        return;
    }
    // Each axis is taken by itself: points (1, 5, 0) and (3, 2, 0) give the corners (1, 2, 0) and
    // (3, 5, 0), neither of which was added.
    minPoint = {std::min(minPoint.x, p.x), std::min(minPoint.y, p.y), std::min(minPoint.z, p.z)};
    maxPoint = {std::max(maxPoint.x, p.x), std::max(maxPoint.y, p.y), std::max(maxPoint.z, p.z)};
}

void AcDbExtents::addExt(const AcDbExtents& other) {
    if (other.empty)
        return;
    addPoint(other.minPoint);
    addPoint(other.maxPoint);
}

static const AcDbDatabase& drawingOf(const AcDbEntity& entity) {
    // An entity that is in no drawing yet is checked against the working one.
    AcDbDatabase* own = entity.objectId().database();
    return own ? *own : AcDbDatabase::working();
}

AcDbEntity::AcDbEntity() : layerName(AcDbDatabase::working().currentLayer()) {}

bool AcDbEntity::setLayer(const QString& name) {
    AcDbObjectPointer<AcDbLayerTableRecord> record(drawingOf(*this).findLayer(name));
    if (!record)
        return false;
    // Keeps the name as the record spells it, however the caller wrote it.
    layerName = record->name;
    return true;
}

bool AcDbEntity::setLinetype(const QString& name) {
    // These two need no record in the drawing; "BYLAYER" is accepted and stored as "ByLayer".
    for (const char* always : {"ByLayer", "ByBlock"}) {
        if (name.compare(QLatin1String(always), Qt::CaseInsensitive) == 0) {
            linetypeName = QLatin1String(always);
            return true;
        }
    }
    AcDbObjectPointer<AcDbLinetypeTableRecord> record(
        drawingOf(*this).findRecord<AcDbLinetypeTableRecord>(name));
    if (!record)
        return false;
    linetypeName = record->name;
    return true;
}

void AcDbEntity::setPropertiesFrom(const AcDbEntity& other) {
    layerName = other.layerName;
    linetypeName = other.linetypeName;
    linetypeFactor = other.linetypeFactor;
    color = other.color;
    visible = other.visible;
}

bool AcDbEntity::transformBy(const AcGeMatrix3d& matrix) {
    if (!transformGeometry(matrix))
        return false;
    for (auto& [application, list] : extendedData)
        transformXData(list.toChange(), matrix);
    return true;
}

std::unique_ptr<AcDbEntity> AcDbEntity::transformedCopy(const AcGeMatrix3d& matrix) const {
    std::unique_ptr<AcDbEntity> moved(static_cast<AcDbEntity*>(copy().release()));
    if (moved->transformBy(matrix))
        return moved;
    if (!isKindOf(AcDbCurve::GetThisClass()))
        return nullptr;
    Curve image = static_cast<const AcDbCurve*>(this)->curve();
    if (!image.transformBy(matrix))
        return nullptr;
    // The copy that refused the matrix is replaced by a curve made from geometry alone, so
    // properties and extended data have to be carried over here, the latter transformed as in
    // transformBy().
    moved = AcDbCurve::create(image);
    moved->setPropertiesFrom(*this);
    moved->extendedData = extendedData;
    for (auto& [application, list] : moved->extendedData)
        transformXData(list.toChange(), matrix);
    return moved;
}

static void setHighlight(ObjectSlot* slot, bool on) {
    if (slot && slot->data)
        slot->data->setHighlight(slot, on);
}

void AcDbEntity::highlight() const { setHighlight(objectId().slot, true); }
void AcDbEntity::unhighlight() const { setHighlight(objectId().slot, false); }

bool AcDbEntity::isHighlighted() const {
    const ObjectSlot* slot = objectId().slot;
    return slot && slot->data && slot->data->highlighted.contains(slot->order);
}

EntityList AcDbEntity::explode() const { return {}; }
