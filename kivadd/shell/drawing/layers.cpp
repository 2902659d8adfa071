/*
 * Creates, freezes and looks up layers of the working drawing, and puts entities on them.
 * Assigning a layer tries the given name first and goes through layer creation only when that
 * fails, so an existing name with blanks still works. An entity can also carry the name of an
 * earlier layer in its extended data, which is read back in the order in which it was written.
 */
#include "kivadd/shell/drawing/layers.h"

#include "platform/drawing/database.h"

namespace {

const QString kHidePartData = QStringLiteral("HidePartData");

} // namespace

QString newLayerName(const QString& name) {
    return name.trimmed().replace(QLatin1Char(' '), QLatin1Char('-'));
}

void kiv_CreateOneNewLayer(const QString& name, bool frozen) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    const QString clean = newLayerName(name);
    // A name of blanks only makes no layer. For a layer that exists, "frozen" has no effect.
    if (!clean.isEmpty() && drawing.findLayer(clean).isNull())
        drawing.addLayer(clean, frozen);
}

void kiv_FreezeLayer(const QString& name, bool freeze) {
    const AcDbObjectId layer = AcDbDatabase::working().findLayer(name);
    // Read first, and opened for writing only when the flag differs.
    const AcDbObjectPointer<AcDbLayerTableRecord> seen(layer);
    if (seen && seen->frozen != freeze)
        AcDbObjectPointer<AcDbLayerTableRecord>(layer, AcDb::kForWrite)->frozen = freeze;
}

void kiv_GetAllLayers(QStringList& names) { names = AcDbDatabase::working().layerNames(); }
void kiv_GetCurrentLayName(QString& name) { name = AcDbDatabase::working().currentLayer(); }

void kiv_SetObjLayer(AcDbEntity* entity, const QString& layer, bool frozen) {
    // A layer that the user named with blanks is taken as it is; a new one gets the clean name.
    if (!entity || entity->setLayer(layer))
        return;
    kiv_CreateOneNewLayer(layer, frozen);
    // Must clean the name just as the creation did: " Wall unit " is made, and then assigned, as
    // "Wall-unit".
    entity->setLayer(newLayerName(layer));
}

void kiv_SetObjLayer(AcDbObjectId entity, const QString& layer, bool frozen) {
    kiv_SetObjLayer(AcDbObjectPointer<AcDbEntity>(entity, AcDb::kForWrite).get(), layer, frozen);
}

bool kiv_GetObjLayer(AcDbObjectId entity, QString& layer) {
    const AcDbObjectPointer<AcDbEntity> open(entity);
    if (open)
        layer = open->layer();
    return bool(open);
}

bool kiv_RecordPrevLay(AcDbObjectId entity, const QString& layer) {
    const AcDbObjectPointer<AcDbEntity> open(entity, AcDb::kForWrite);
    return open &&
           open->setXData({{XCode::Application, kHidePartData}, {XCode::Short, 1}, {XCode::Text, layer}});
}

bool kiv_ReadPrevLay(AcDbObjectId entity, QString& layer) {
    const AcDbObjectPointer<AcDbEntity> open(entity);
    if (!open || !open->hasXData(kHidePartData))
        return false;
    XDataReader reader(open->xData(kHidePartData));
    // Passes over the application name and the 1, which stand before the text.
    reader.skip(2);
    const QString previous = reader.text();
    if (reader.ok())
        layer = previous;
    return reader.ok();
}
