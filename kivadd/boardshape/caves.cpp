/*
 * Answers as for a board without caves: no entity counts as a base line, lists of lines come back
 * empty and HaveCave is false. The commands therefore end early, makeCaves before its dialog is
 * shown and DelCave after the board is picked.
 */
#include "kivadd/boardshape/caves.h"

#include "kivadd/model/board.h"

bool IsCaveBaseLine(AcDbObjectId, bool) { return false; }
void GetCaveLinesFaceDir(Board&, AcDbObjectIdArray& lines, std::vector<tagEdgeFaceDir>&, AcDbObjectIdArray&,
                         bool) {
    lines.clear();
}
void KeepLinesParallelToFace(AcDbObjectIdArray& lines, const AcGePoint3d&, const AcGePoint3d&,
                             AcDbObjectIdArray&) {
    lines.clear();
}

bool Board::HaveCave() const { return false; }
void Board::ExtractCaveLineData() {}
void Board::GetCaveData(std::vector<tagBDCaveData>& list) const { list = caves; }
void Board::AppendCaveLineAndData(const std::vector<tagBDCaveData>&) {}
void Board::DeleteCaveLines() { caves.clear(); }
void Board::transformCaveLine(const AcGeMatrix3d&) {}
AcDbObjectIdArray Board::MakeCave() { return {}; }
// Gives the name alone, with no items after it, whatever `caves` holds.
ResbufList Board::CavePrepareXData() const { return {{XCode::Application, "BOARD_CAVE"}}; }
bool Board::GetCaveEdgeFaceCords(const AcGePoint3d&, const AcGePoint3d&, AcGePoint3d&, AcGePoint3d&,
                                 AcGePoint3d&, AcGePoint3d&, bool&) {
    return false;
}
