/*
 * Both Have queries answer false; arrays passed in stay as they were, the prepared list is empty,
 * and the rest leaves the board unchanged.
 */
#include "kivadd/model/board.h"

bool Board::HaveMillCave() { return false; }

bool Board::HaveDecoLine() { return false; }

void Board::ExtractMillCaveData() {}

void Board::GetMillCaveArray(std::vector<tagMillCaveData>&) const {}

void Board::AppendMillCaveArray(const std::vector<tagMillCaveData>&) {}

void Board::DeleteMillCaveLines() {}

void Board::MakeMillCave() {}

ResbufList Board::MillCavePrepareXData() const { return {}; }

void Board::DeleteMillCaves(int) {}

void Board::ModifyMillCave(int) {}
