#include "kivadd/boardshape/board_pairs.h"

#include "kivadd/model/board.h"

bool kiv_TwoBoards_interfere(const Board&, const Board&, bool) { return false; }
bool kiv_GetBoardFixFace(const Board&, const Board&, int&) { return false; }
bool kiv_GetBoardFixFace(AcDbObjectId, AcDbObjectId, int&) { return false; }
void kiv_AdjustAndGetTwoBdsPos(AcDbObjectId, AcDbObjectId, Board&, Board&, int&, bool&, AcDbObjectIdArray&,
                               Board*&, bool&) {}
