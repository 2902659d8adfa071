/*
 * Yields empty entity lists and line ids, and leaves the board unchanged.
 */
#include "kivadd/model/board.h"

EntityList Board::MakeBoardMark() { return {}; }

EntityList Board::MakeWoodTextureMark() { return {}; }

void Board::MakeGlassFrame() {}

AcDbObjectIdArray Board::CreateBdGlassLines() { return {}; }
