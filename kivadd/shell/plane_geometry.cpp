#include "kivadd/shell/plane_geometry.h"

LoopSide kiv_PointInRegion(const std::vector<AcGePoint2d>&, const AcGePoint2d&) {
    return LoopSide::Undecided;
}
int kiv_LoopDirection(const std::vector<AcGePoint2d>&) { return 0; }
int kiv_LoopDirection(AcDbObjectId) { return 0; }
int ChainOrientation(const std::vector<AcGePoint3d>&) { return 0; }
void kiv_Triangulate(const std::vector<AcGePoint3d>&, std::vector<AcGePoint3d>&, std::vector<int>&) {}
std::vector<AcGePoint3d> kiv_GetOutRect(const std::vector<AcGePoint3d>&, double&, double&) { return {}; }
bool IntersectSegments2d(const AcGePoint3d&, const AcGePoint3d&, const AcGePoint3d&, const AcGePoint3d&,
                         AcGePoint3d&) {
    return false;
}
