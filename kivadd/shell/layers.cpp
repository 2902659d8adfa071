#include "kivadd/shell/layers.h"

#include "platform/drawing/entity.h"

void kiv_CreateOneNewLayer(const QString&, bool) {}
void kiv_FreezeLayer(const QString&, bool) {}
void kiv_GetAllLayers(QStringList&) {}
void kiv_GetCurrentLayName(QString&) {}
void kiv_SetObjLayer(AcDbObjectId, const QString&, bool) {}
void kiv_SetObjLayer(AcDbEntity*, const QString&, bool) {}
bool kiv_GetObjLayer(AcDbObjectId, QString&) { return false; }
bool kiv_RecordPrevLay(AcDbObjectId, const QString&) { return false; }
bool kiv_ReadPrevLay(AcDbObjectId, QString&) { return false; }
