#include "kivadd/shell/small_dialogs.h"

bool kiv_ShowEditDlg(const QString&, const QString&, QString&) { return false; }
bool kiv_SelectPartName(QString&) { return false; }
CPartNoDlg::CPartNoDlg() {}
void CPartNoDlg::onInit() {}
CPartNameDlg::CPartNameDlg() {}
CModifyDimDlg::CModifyDimDlg(Mode mode) : mode(mode) {}
