#pragma once

#include "kivadd/export.h"
#include "platform/dialogs/dialog.h"

// The label of a row: the text before its first tab.
KIVADD_API QString kiv_AttribItemTextExtract(const QString& row);
// Whether one of the rows carries one of the labels.
KIVADD_API bool kiv_HaveAttribCopyItem(const QStringList& rows, const QStringList& labels);

// The list in which the user changes one property of a part, copies some to other parts, or takes one out
// into the drawing. It ends with the button pressed and the rows that were selected; the part does the work
// (FurniturePart::AttribEditLoop) and shows it again.
struct KIVADD_API CAttributeDlg : Dialog {
    enum : int { Copy = 100, Extract = 102, Modify = 107 };

    QStringList rows;
    QStringList flags; // one text for each row
    QStringList chosen;

    CAttributeDlg();
    void onInit() override;

private:
    void showButtons();
    void leave(int result);
};
