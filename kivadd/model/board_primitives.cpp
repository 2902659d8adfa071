/*
 * Finds no primitives and leaves the board's entities as they are.
 */
#include "kivadd/model/furniture_board.h"

AcDbObjectIdArray FurnitureBoard::ExtractPrimitive() { return {}; }

void FurnitureBoard::ExtractPrimBaseLine() {}

void FurnitureBoard::BoolOperWithPrimitive() {}
