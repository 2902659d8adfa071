/*
 * Answers false when asked to rebuild, and prepares no entities.
 */
#include "kivadd/model/board.h"

bool Board::Rebuild() { return false; }

bool Board::RebuildData() { return false; }

void Board::PrepareObject() {}

bool Board::MakeEntity() { return false; }
