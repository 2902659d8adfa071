/*
 * Leaves the caller's id as it was and draws nothing.
 */
#include "kivadd/model/board.h"

void Board::GetContourOffsetEx(AcDbObjectId&) {}
