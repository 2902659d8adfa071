#include "kivadd/model/board.h"

void Board::GetContourOffsetEx(AcDbObjectId& line) {
    GetStyleLineId(line);
    contourOffset = {0, 0, L, W};
}
