#include "kivadd/commands.h"
#include "kivadd/model/board.h"

void Board::DeleteMillCaves(int) {}

void commands::MillCave() {}
void commands::DelMillCave() {}
void commands::CreateDecoLine() {}
void commands::ToEraseDecoLines() {}
