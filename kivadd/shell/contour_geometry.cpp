/*
 * Gives an empty result for whatever it is passed: null pointers, empty lists or false. The
 * reference parameters for counts, sizes, points and the path keep the values that the caller put
 * in, so the return value is what tells.
 */
#include "kivadd/shell/contour_geometry.h"

#include "platform/drawing/curve_entities.h"

std::unique_ptr<AcDbPolyline> kiv_CopyAcDbPolyline(AcDbObjectId, int&, bool) { return {}; }
std::vector<AcGePoint3d> kiv_GetPlinePoints(AcDbObjectId, int) { return {}; }
std::unique_ptr<AcDbPolyline> kiv_ScaleCurve(AcDbObjectId, bool, double, double, int, double&, double&) {
    return {};
}
bool kiv_GetOwnDrawPathId(AcDbObjectId, bool, double, double, bool, double, int, AcDbObjectId&, double&,
                          double&, AcGePoint3d&) {
    return false;
}
bool kiv_GetSelfDefContourVertex(AcDbObjectId, bool, double, double, int, bool, double&, double&,
                                 std::vector<AcGePoint3d>&, std::vector<bool>&) {
    return false;
}
std::unique_ptr<AcDbPolyline> GetSelfDefEdgeLine(const EdgeProfile&) { return {}; }
