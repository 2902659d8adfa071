/*
 * Answers questions about caves as for a board that has none: the tests are false, returned lists
 * are empty, and output arguments keep what the caller put in them.
 */
#include "kivadd/model/board.h"

bool Board::HaveCave() const { return false; }

void Board::ExtractCaveLineData() {}

void Board::GetCaveData(std::vector<tagBDCaveData>&) const {}

void Board::AppendCaveLineAndData(const std::vector<tagBDCaveData>&) {}

void Board::DeleteCaveLines() {}

void Board::transformCaveLine(const AcGeMatrix3d&) {}

AcDbObjectIdArray Board::MakeCave() { return {}; }

ResbufList Board::CavePrepareXData() const { return {}; }

bool Board::GetCaveEdgeFaceCords(const AcGePoint3d&, const AcGePoint3d&, AcGePoint3d&, AcGePoint3d&,
                                 AcGePoint3d&, AcGePoint3d&, bool&) {
    return false;
}

void Board::DeleteCaves() {}
