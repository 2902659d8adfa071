/*
 * Reports no joint for two boards and changes neither them nor the outputs.
 */
#include "kivadd/boardshape/board_pairs.h"

#include "kivadd/commands.h"
#include "kivadd/model/board.h"

bool kiv_Process2BdInter(Board&, Board&, int&, int&, AcGePoint3d&) { return false; }
bool CornerJoinFrames(Board&, Board&, int&, int&, AcGePoint3d&) { return false; }

void commands::BdInter() {}
