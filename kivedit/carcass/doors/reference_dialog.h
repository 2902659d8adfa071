#pragma once

#include "platform/dialogs/dialog.h"

// Shows the sizes of the opening that a door or a drawer is made for:
//
//     CDrawerRefDataDlg(opening.referenceTexts()).exec();
struct CDrawerRefDataDlg : Dialog {
    explicit CDrawerRefDataDlg(const QStringList& texts);
};
