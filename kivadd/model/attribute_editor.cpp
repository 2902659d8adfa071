#include "kivadd/model/attribute_editor.h"

QString kiv_AttribItemTextExtract(const QString& row) { return row.section('\t', 0, 0).trimmed(); }

CAttributeDlg::CAttributeDlg() : Dialog(179, "家具零部件屬性編輯") {}

void CAttributeDlg::onInit() {}

void CAttributeDlg::showButtons() {}

void CAttributeDlg::leave(int) {}
