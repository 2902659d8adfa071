#include "kivadd/boardshape/board_names.h"

#include "kivadd/commands.h"

CBdSpecsTypeDlg::CBdSpecsTypeDlg() : Dialog(149, "板件規格表示方式") {}

void commands::BoardNameCode() {}
