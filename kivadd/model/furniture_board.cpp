/*
 * Holds a board's three sizes and four corner points and hands them back; the axes are worked out
 * from the points whenever they are asked for. The queries for contours, edges and materials
 * answer false and leave their output arguments alone, and so do both ways of reading a board from
 * an entity.
 */
#include "kivadd/model/furniture_board.h"

FurnitureBoard::FurnitureBoard() {
    name = "板";
    layer = "Board";
}

FurnitureBoard::~FurnitureBoard() = default;

// Sizes and corner points are kept apart: setting one doesn't adjust the other, so a caller that
// changes a board's size has to set both.
bool FurnitureBoard::SetDimension(double length, double width, double thickness) {
    L = length, W = width, H = thickness;
    return true;
}

bool FurnitureBoard::GetDimension(double& length, double& width, double& thickness) const {
    length = L, width = W, thickness = H;
    return true;
}

void FurnitureBoard::SetFourPoints(const AcGePoint3d& origin, const AcGePoint3d& lengthEnd,
                                   const AcGePoint3d& widthEnd, const AcGePoint3d& thicknessPoint) {
    p0 = origin, p1 = lengthEnd, p2 = widthEnd, p3 = thicknessPoint;
}

bool FurnitureBoard::GetFourPoints(AcGePoint3d& origin, AcGePoint3d& lengthEnd, AcGePoint3d& widthEnd,
                                   AcGePoint3d& thicknessPoint) const {
    origin = p0, lengthEnd = p1, widthEnd = p2, thicknessPoint = p3;
    return true;
}

// Each axis runs from the first corner to one of the others and has length 1: corners (0,0,0) and
// (600,0,0) give ex = (1,0,0). The axes are at right angles only if the points are.
void FurnitureBoard::GetVector3d(AcGeVector3d& ex, AcGeVector3d& ey, AcGeVector3d& ez) const {
    ex = (p1 - p0).normal();
    ey = (p2 - p0).normal();
    ez = (p3 - p0).normal();
}

void FurnitureBoard::GetNetDim(double&, double&) {}

QString FurnitureBoard::GetSpecs() { return {}; }

void FurnitureBoard::SetMobileAxis(Kiv::MobileStyle, const AcGePoint3d&, const AcGePoint3d&) {}

void FurnitureBoard::GetMobileAxis(Kiv::MobileStyle& style, AcGePoint3d& point1, AcGePoint3d& point2) const {
    style = mobileStyle, point1 = axis1, point2 = axis2;
}

bool FurnitureBoard::GetContourVertexAtOrgin(std::vector<AcGePoint3d>&, std::vector<bool>&) { return false; }

bool FurnitureBoard::GetRandomContourVertex(std::vector<AcGePoint3d>&, std::vector<bool>&) { return false; }

bool FurnitureBoard::GetRandomBdEdge(AcGePoint3d&, AcGePoint3d&) { return false; }

double FurnitureBoard::GetExtentVolume() { return 0; }

bool FurnitureBoard::GetBdCompositeMaterial(QString&, int, int) { return false; }

// Both lists are emptied, not added to, so a caller that gathers over several boards can't pass
// its running total.
void FurnitureBoard::GetAsseArray(std::vector<tagDetailItem>& fittings,
                                  std::vector<tagDetailItem>& purchased) {
    fittings.clear();
    purchased.clear();
}

bool FurnitureBoard::FromObjectId(AcDbObjectId) { return false; }

bool FurnitureBoard::FromObjectId(AcDbObjectId, XDataReader&, int&, int&) { return false; }

ResbufList FurnitureBoard::PrepareXData() const { return {}; }

bool FurnitureBoard::GetModifyableStyle(QStringList&, QStringList&) { return false; }

void FurnitureBoard::AttribModify(const QString&) {}

void FurnitureBoard::AttribCopy(AcDbObjectIdArray&, const QStringList&) {}

void FurnitureBoard::GrDraw_PosFace(bool) {}

void FurnitureBoard::GrDraw_EdgeNo(bool) {}
