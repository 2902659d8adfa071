#include "kivadd/model/board.h"

bool Board::ChangeContourLine(AcDbObjectId, bool) { return false; }

bool Board::ChangeSection(AcDbObjectId, bool) { return false; }
