#include "kivadd/boardshape/mill_caves.h"

#include "kivadd/model/board.h"

bool IsCurveFlatInWorld(AcDbObjectId) { return false; }
bool IsCurveParallelToPlane(AcDbObjectId, const AcGePoint3d&, const AcGePoint3d&) { return false; }
void ProjectCurveOntoFace(AcDbObjectId, const AcGePoint3d&, const AcGePoint3d&, const AcGePoint3d&) {}
bool GetSectionFrame(AcDbObjectId, AcGePoint3d&, bool, AcGePoint3d&, AcGePoint3d&, AcGePoint3d&) {
    return false;
}
bool MakeMillPath(AcDbObjectId, int, const AcGeMatrix3d&, AcDbObjectId&, AcGePoint3d&, AcGePoint3d&) {
    return false;
}

bool Board::HaveMillCave() { return false; }
bool Board::HaveDecoLine() { return false; }
void Board::ExtractMillCaveData() {}
void Board::GetMillCaveArray(std::vector<tagMillCaveData>& list) const { list = millCaves; }
void Board::AppendMillCaveArray(const std::vector<tagMillCaveData>&) {}
void Board::DeleteMillCaveLines() { millCaves.clear(); }
void Board::MakeMillCave() {}
ResbufList Board::MillCavePrepareXData() const {
    return {{XCode::Application, "BOARD_MILLCAVE"}, {XCode::Short, 10000}};
}
