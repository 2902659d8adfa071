#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"

#include <QStringList>

class AcDbEntity;

// A new layer's name has no blanks at its ends and "-" in place of those inside. An existing layer stays as
// it is.
KIVADD_API void kiv_CreateOneNewLayer(const QString& name, bool frozen);
QString newLayerName(const QString& name);
KIVADD_API void kiv_FreezeLayer(const QString& name, bool freeze);
KIVADD_API void kiv_GetAllLayers(QStringList& names);

// Puts an entity on a layer, which is made when there is none.
KIVADD_API void kiv_SetObjLayer(AcDbObjectId entity, const QString& layer, bool frozen);
KIVADD_API void kiv_SetObjLayer(AcDbEntity* entity, const QString& layer, bool frozen);
KIVADD_API bool kiv_GetObjLayer(AcDbObjectId entity, QString& layer);

// The layer that a hidden part comes from.
KIVADD_API bool kiv_RecordPrevLay(AcDbObjectId entity, const QString& layer);
KIVADD_API bool kiv_ReadPrevLay(AcDbObjectId entity, QString& layer);

// For other modules; nothing here calls these.
KIVADD_API void kiv_GetCurrentLayName(QString& name);
