#include "kivadd/model/board.h"
#include "kivadd/model/board_api.h"
#include "platform/drawing/curve_entities.h"

bool Board::GetFaceNoCords(int, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&) const {
    return false;
}

bool Board::GetFaceNo_Dim(int, double&, double&) const { return false; }

bool Board::GetHoleFaceNo(const AcGePoint3d&, const AcGePoint3d&, int&) const { return false; }

bool Board::GetFaceNo(int&, int) { return false; }

bool Board::GetRandomEdgeFace(bool, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&) { return false; }

bool Board::GetRandomBdEdge(AcGePoint3d&, AcGePoint3d&) { return false; }

void Board::SetEdgeFaceUcs() {}

bool Board::GetContourVertexAtOrgin(std::vector<AcGePoint3d>&, std::vector<bool>&) { return false; }

bool Board::GetRandomContourVertex(std::vector<AcGePoint3d>&, std::vector<bool>&) { return false; }

bool Board::GetRealRandomContourVertex(std::vector<AcGePoint3d>&) { return false; }

std::unique_ptr<AcDbPolyline> Board::GetEdgeObjPtr(int) { return {}; }

void Board::CaculateSealWidth(std::vector<double>&) {}

bool Board::GetSealHeight(int, double&) { return false; }

bool Board::EdgeValueSame(int, int) const { return false; }

double Board::CaculateBoundArea() const { return 0; }

bool Board::GetAreaCircum(double&, double&) { return false; }

void Board::GetDefaultEdgeMat(std::vector<tagEdgeMat>&) {}

bool Board::isParallelTo(const Board&) const { return false; }

bool Board::isPerpendicularTo(const Board&) const { return false; }

bool Board::Distance_To_AnotherBoard(const Board&, DistanceType, double&) const { return false; }

Board::RelativePosition Board::RelativePosWith(const Board&) const { return NotParallel; }

void kiv_GrDraw_Cords(AcDbObjectId, bool, bool, bool) {}

bool kiv_GetFaceNo(AcDbObjectId, int&, int) { return false; }
