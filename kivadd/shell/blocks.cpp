/*
 * Refuses what it is asked about blocks, viewports and library drawings: functions with a result
 * return false and the others do nothing. No parameter is read or written, so ids, names and
 * points keep what the caller put in them. A caller therefore has to test the result before it
 * uses such a value.
 */
#include "kivadd/shell/blocks.h"

#include "platform/drawing/blocks.h"

bool kiv_InsertBlock(const AcGePoint3d&, const AcGePoint3d&, const AcGePoint3d&, const QString&,
                     AcDbObjectId&) {
    return false;
}
bool InsertDwgFileInUcs(const AcGePoint3d&, const AcGePoint3d&, const AcGePoint3d&, double, double, double,
                        const QString&, AcDbObjectId&) {
    return false;
}
bool kiv_InsertDwgFile(const QString&, const AcGePoint3d&, AcDbObjectId&, double, const QString&) {
    return false;
}
bool InsertBlockExploded(const QString&, const AcGePoint3d&, AcDbObjectId&) { return false; }
bool kiv_GetDwgBlockName(AcDbObjectId, QString&) { return false; }
// Position, rotation and scale stay as passed in; false is the one sign that they were not filled.
bool kiv_GetBlkRefInsPtAndRotAng(AcDbObjectId, AcGePoint3d&, double&, AcGeScale3d&) { return false; }
void kiv_PurgeBlocks() {}
bool kiv_Set2dViewportCurrent() { return false; }
void kiv_CreateLayerFrzIn2dVPort(const QString&) {}
bool kiv_SelectFromScreenOrLib(const QString&, const QString&, const QString&, bool, AcDbObjectId&) {
    return false;
}
bool kiv_SelectRandomEdge(SealEdge_Data&) { return false; }
bool kiv_SelectDwgFromLib(const QString&, const QString&, QString&, QStringList&) { return false; }
bool kiv_GetDwgLibDwgName(const QStringList&, QString&, bool) { return false; }
bool kiv_GetDwgLibObjId(const QStringList&, QString&) { return false; }
// False for any id, a null one included.
bool kiv_IsLibDwg(AcDbObjectId) { return false; }
void kiv_WriteLibDwgXdata(AcDbObjectId, const QStringList&) {}
bool KIV_QORFindCDFile(const QString&, QString&) { return false; }
void kiv_InterUseSaveWorkView() {}
