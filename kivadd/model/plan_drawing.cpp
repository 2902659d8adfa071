#include "kivadd/model/plan_drawing.h"
#include "kivadd/model/board.h"
#include "kivadd/model/curve_board.h"
#include "platform/drawing/curve_entities.h"

static bool planMode = false;
void kiv_pd_SetPlanDrawWithNoSealEdge(bool on) { planMode = on; }
bool IsPlanDrawWithNoSealEdge() { return planMode; }

void kiv_pd_getDim(const Board&, double&, double&, double&) {}

QString kiv_pd_getBoardSpecs(Board&) { return {}; }

void kiv_pd_GetCords(const Board&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&) {}

void kiv_pd_PrepareDataForPlanDraw(Board&, std::unique_ptr<tagDataForPlane>&, std::vector<tagHole>&,
                                   BandSections&, std::array<double, 4>&) {}

void kiv_pd_GetContourOffsetEx(Board&, AcDbObjectId&) {}

void kiv_pd_SetBdOffsetMode(Board&) {}

void kiv_pd_GetEdgeInfoForPlanDraw(Board&, bool&, std::vector<int>&,
                                   std::vector<std::unique_ptr<AcDbPolyline>>&, std::vector<CEdge_Connect>&,
                                   std::vector<int>&) {}

void FurnitureBoard::PrepareDataForPlanDraw(std::unique_ptr<tagDataForPlane>&, std::vector<tagHole>&,
                                            BandSections&, std::array<double, 4>&) {}

void FurnitureBoard::GetFourSealWidth(double& w1, double& w2, double& w3, double& w4) {
    w1 = w2 = w3 = w4 = 0;
}

void FurnitureBoard::GetFourSealMatAndWidth(double&, double&, double&, double&, tagEdgeMat&, tagEdgeMat&,
                                            tagEdgeMat&, tagEdgeMat&) {}

void Board::PrepareDataForPlanDraw(std::unique_ptr<tagDataForPlane>&, std::vector<tagHole>&, BandSections&,
                                   std::array<double, 4>&) {}

void Board::GetFourSealWidth(double& w1, double& w2, double& w3, double& w4) {
    FurnitureBoard::GetFourSealWidth(w1, w2, w3, w4);
}

void CurveBoard::PrepareDataForPlanDraw(std::unique_ptr<tagDataForPlane>&, std::vector<tagHole>&,
                                        BandSections&, std::array<double, 4>&) {}

void CurveBoard::GetFourSealWidth(double& w1, double& w2, double& w3, double& w4) {
    FurnitureBoard::GetFourSealWidth(w1, w2, w3, w4);
}
