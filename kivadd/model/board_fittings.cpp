/*
 * Answers hardware and hole queries with an empty array or false, changing nothing.
 */
#include "kivadd/model/furniture_board.h"

AcDbObjectIdArray FurnitureBoard::GetHardWare() { return {}; }

bool FurnitureBoard::GetHoles() { return false; }

bool FurnitureBoard::RereadHardWare() { return false; }

void FurnitureBoard::DeleteHardWares() {}

void FurnitureBoard::ShowHoles() {}
