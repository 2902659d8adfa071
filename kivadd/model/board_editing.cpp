/*
 * Edit commands with empty bodies: a call asks the user nothing and changes nothing.
 */
#include "kivadd/model/board.h"

void Board::ModifyL() {}

void Board::ModifyW() {}

void Board::ModifyH() {}

void Board::ModifyArcNum() {}

void Board::ModifyBoardStyle() {}

void Board::ScaleAlongThickDir() {}

void Board::ScaleAlongBoardFace(int) {}

void Board::DragAlongBoardFace(int) {}

void Board::ModifyCave() {}

void Board::ModifyTextureMark() {}
