/*
 * Shows a part's properties as a list and ends with the code of the button pressed, leaving the
 * selected rows in a list of label and value joined by a tab. When the dialog is filled again,
 * that list tells which rows to select. The buttons follow the flags of the selected rows.
 */
#include "kivadd/model/attribute_editor.h"

#include "kivadd/material/material_dialogs.h"

#include <algorithm>

static constexpr int kRows = 1054, kModify = 1056, kCopy = 1057, kExtract = 1058;

// A row without a tab is all label.
QString kiv_AttribItemTextExtract(const QString& row) { return row.section('\t', 0, 0).trimmed(); }

bool kiv_HaveAttribCopyItem(const QStringList& rows, const QStringList& labels) {
    return std::ranges::any_of(rows, [&](const QString& row) {
        return labels.contains(kiv_AttribItemTextExtract(row), Qt::CaseInsensitive);
    });
}

CAttributeDlg::CAttributeDlg() : Dialog(179, "家具零部件屬性編輯") {
    column(
        report(kRows,
               {{"序號", 48, Column::Centre}, {"屬性", 112, Column::Centre}, {"屬性值", 250, Column::Centre}})
            .multi()
            .lines(14)
            .onAnyChange([this] { showButtons(); })
            .onDoubleClick([this] {
                // A double click stands for the modify button, so it must respect that button's
                // state.
                if (isEnabled(kModify))
                    leave(Modify);
            }));
    buttons(button(kModify, "修改 (&M)", [this] { leave(Modify); }),
            button(kCopy, "復制(&C)>>", [this] { leave(Copy); }),
            button(kExtract, "提取 (&E)", [this] { leave(Extract); }), ok("退出"), help("CAttributeDlg"));
}

// Shown again after a change, it goes on where the user was; a change may have added or taken away rows.
void CAttributeDlg::onInit() {
    clearRows(kRows);
    std::vector<int> selected;
    for (int i = 0; i < rows.size(); ++i) {
        const QString number = QString::number(i + 1);
        const int row = addRow(kRows, {number, rows[i].section('\t', 0, 0), rows[i].section('\t', 1, 1)});
        setRowIcon(kRows, row, kiv_BdMat_Icon("纖維板"));
        // Compared by label alone, since the value may have changed since the row was chosen.
        if (kiv_HaveAttribCopyItem(chosen, {kiv_AttribItemTextExtract(rows[i])}))
            selected.push_back(row);
    }
    selectRows(kRows, selected);
    showButtons();
}

void CAttributeDlg::showButtons() {
    const std::vector<int> selected = selectedRows(kRows);
    // The action is a position in the row's flags: "EDE" allows 0 and 2 but not 1. A row without
    // flags allows nothing, and neither does an empty selection.
    const auto allowed = [&](int action) {
        return !selected.empty() &&
               std::ranges::all_of(selected, [&](int row) { return flags.value(row).mid(action, 1) == "E"; });
    };
    // Modify and extract work on one row; copy takes several, provided that each of them allows
    // it.
    const bool single = selected.size() == 1;
    enable(kModify, single && allowed(0));
    enable(kCopy, allowed(1));
    enable(kExtract, single && allowed(2));
}

void CAttributeDlg::leave(int result) {
    chosen.clear();
    // Column 0 holds the running number, so label and value come from 1 and 2.
    for (int row : selectedRows(kRows))
        chosen << rowText(kRows, row, 1) + '\t' + rowText(kRows, row, 2);
    endDialog(result);
}
