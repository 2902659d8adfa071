#include "kivadd/boardshape/cave_editing.h"
#include "kivadd/commands.h"
#include "kivadd/model/board.h"

AcDbObjectIdArray CollectCaveBaseLines(const AcDbObjectIdArray&) { return {}; }
bool GetLinesExtents2d(const AcDbObjectIdArray&, AcGePoint3d&, double&, double&) { return false; }
bool RelocateCaveLine(AcDbObjectId, const AcGePoint3d&, const AcGePoint3d&, const AcGePoint3d&,
                      const AcGePoint3d&, AcDbObjectId) {
    return false;
}

void Board::DeleteCaves() {}

void commands::MakeCave() {}
void commands::DelCave() {}
