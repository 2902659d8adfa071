#include "kivadd/boardshape/general_board_dialog.h"

CGenBoardDlg::CGenBoardDlg() : Dialog(162, "通用板") {}
