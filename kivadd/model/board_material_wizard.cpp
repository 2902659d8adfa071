/*
 * Returns false without opening a dialog, so the board's materials stay unchanged.
 */
#include "kivadd/model/furniture_board.h"

bool FurnitureBoard::GetMaterialInfoFromDlg() { return false; }
