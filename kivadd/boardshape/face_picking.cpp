/*
 * Leaves the choice of faces and edges to what the caller has set beforehand. The selecting
 * functions return nothing and keep the number or flag passed by reference, so it needs a valid
 * value before the call. The functions with a result return false and don't fill their points or
 * face number.
 */
#include "kivadd/boardshape/face_picking.h"

#include "kivadd/model/board.h"

void kiv_SelectNormalBdEdgeFixDir(Board*, int, bool&) {}
void kiv_SelectNormalBdEdgeFixDir(AcDbObjectId, int, bool&) {}
void kiv_SelectRandomBdEdgeFixDir(FurnitureBoard*, const AcGePoint3d&, const AcGePoint3d&, bool&) {}
void kiv_SelectRandomBdEdgeFixDir(AcDbObjectId, const AcGePoint3d&, const AcGePoint3d&, bool&) {}
void kiv_SelectBoardFace(const QString&, FurnitureBoard*, const std::array<int, 2>&, int&) {}
void kiv_SelectBdPosFace(const QString&, FurnitureBoard*, bool&) {}
void kiv_SelectBdPosFace(const QString&, AcDbObjectId, bool&) {}

bool kiv_GetRandomBdEdge(AcDbObjectId, AcGePoint3d&, AcGePoint3d&) { return false; }
bool kiv_GetRandomEdgeFace(AcDbObjectId, bool, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&) {
    return false;
}
bool kiv_GetBdFaceCords(AcDbObjectId, int, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&) {
    return false;
}
bool kiv_GetBdFaceNoByNormal(AcDbObjectId, const AcGeVector3d&, int&) { return false; }
void kiv_AddToBoardGroup(AcDbObjectId, AcDbObjectId) {}
