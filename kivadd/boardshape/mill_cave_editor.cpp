#include "kivadd/model/board.h"

void Board::ModifyMillCave(int) {}
