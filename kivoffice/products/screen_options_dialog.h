#pragma once

#include "kivadd/shell/remembering_dialog.h"
#include "kivoffice/export.h"

// How office screens are priced. The two values count however the dialog is closed.
class KIVOFFICE_API CFsQuoOptionDlg : public RememberingDialog {
public:
    int m_ByUnit = 1; // 0 by the square metre, 1 by the piece
    int m_WxH = 1;    // their size reads 0: height by width, 1: width by height

    CFsQuoOptionDlg();

    void onInit() override;

private:
    Remembered remembered() override;
    void enableSizeForms();
};
