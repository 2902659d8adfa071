/*
 * Returns default-constructed matrices and points without looking at the arguments; kiv_Ucs3Point
 * has an empty body and so leaves the current coordinate system alone, and the two forms of
 * kiv_MidPoint differ just in their dimension.
 */
#include "kivadd/shell/coordinate_systems.h"

AcGeMatrix3d kiv_GetUcsMatrix(const AcGePoint3d&, const AcGePoint3d&, const AcGePoint3d&) { return {}; }
AcGeMatrix3d kiv_GetTransformMatrix(const AcGePoint3d&, const AcGePoint3d&, const AcGePoint3d&,
                                    const AcGePoint3d&, const AcGePoint3d&, const AcGePoint3d&,
                                    const AcGePoint3d&, const AcGePoint3d&) {
    return {};
}
void kiv_Ucs3Point(const AcGePoint3d&, const AcGePoint3d&, const AcGePoint3d&) {}
AcGePoint3d kiv_Point2dTo3d(const AcGePoint2d&) { return {}; }
AcGePoint2d kiv_Point3dTo2d(const AcGePoint3d&) { return {}; }
AcGePoint3d kiv_MidPoint(const AcGePoint3d&, const AcGePoint3d&) { return {}; }
AcGePoint2d kiv_MidPoint(const AcGePoint2d&, const AcGePoint2d&) { return {}; }
