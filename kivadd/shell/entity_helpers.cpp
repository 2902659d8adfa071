/*
 * Answers each call with a fixed result: false, a default matrix or nothing at all. Ids, strings
 * and numbers passed by reference keep the values that the caller gave them.
 */
#include "kivadd/shell/entity_helpers.h"

#include "platform/drawing/entity.h"

// Takes ownership: the entity is destroyed when the call ends, so a raw pointer to it must not be
// used afterwards.
bool kiv_addToModelSpace(AcDbObjectId&, std::unique_ptr<AcDbEntity>, bool) { return false; }
void kiv_DeleteObj(AcDbObjectId&) {}
void kiv_SetObjColor(AcDbObjectId, int) {}
bool kiv_GetObjColor(AcDbObjectId, int&) { return false; }
bool kiv_GetObjHandle(AcDbObjectId, QString&) { return false; }
void kiv_GetEntityClassName(AcDbObjectId, QString&) {}
void kiv_highlightObj(AcDbObjectId, bool) {}
void kiv_TransformById(AcDbObjectId, const AcGeMatrix3d&) {}
void kiv_TransformArray(const AcDbObjectIdArray&, const AcGeMatrix3d&) {}
AcGeMatrix3d kiv_GetBlockTransformMatrix(AcDbObjectId) { return {}; }
// On false the three sizes and both corners are unwritten, so the caller has to initialise them.
bool kiv_GetObjectExtentDim(AcDbObjectId, double&, double&, double&, AcGePoint3d&, AcGePoint3d&) {
    return false;
}
void kiv_SetObjLabelByAppName(AcDbObjectId, const QString&) {}
bool kiv_IsLabelObjByAppName(AcDbObjectId, const QString&) { return false; }
void kiv_GetColorStr(int, QString&) {}
void kiv_translateStyle(Kiv::Board_Style&, QString&, bool) {}
