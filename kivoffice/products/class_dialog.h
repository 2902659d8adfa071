#pragma once

#include "kivadd/shell/list_editing.h"

// The classes of products. Renaming and deleting reach the database at once, whatever ends the dialog; a new
// class lasts once a product is stored under it.
class CQuoTypeModDlg : public NameListDialog {
public:
    CQuoTypeModDlg();
    bool hasUnsaved() const override { return false; }

private:
    bool onRename(const QString& from, const QString& to) override;
    bool onDelete(const QString& name) override;
    int countOf(const QString& name) const override;
    bool isFixed(const QString& name) const override;
    void enableButtons();
};
