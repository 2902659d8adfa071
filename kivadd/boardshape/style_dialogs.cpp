#include "kivadd/boardshape/style_dialogs.h"

void kiv_GetBdStyleData(const QString&, double, double, double, tagBoardStyleData&) {}

CSelStyleDlg::CSelStyleDlg() : Dialog(163, "樣式") {}
