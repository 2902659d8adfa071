#include "kivadd/shell/list_editing.h"

#include "kivadd/shell/messages.h"
#include "kivadd/shell/small_dialogs.h"
#include "platform/dialogs/messages.h"

#include <algorithm>

int rowToDelete(const Dialog& dialog, ControlId list, int recordsOfIt) {
    const int row = dialog.index(list);
    const QString loss = recordsOfIt > 0 ? QString("其中的 %1 項會一起刪除。").arg(recordsOfIt) : QString();
    return row >= 0 && askToDelete(loss) ? row : -1;
}

std::vector<int> rowsToDelete(const Dialog& dialog, ControlId list) {
    std::vector<int> rows = dialog.selectedRows(list);
    if (rows.empty() || !kiv_ToDeleteIt())
        return {};
    std::ranges::sort(rows, std::greater());
    return rows;
}

void deleteRow(Dialog& dialog, ControlId list, int row, ThenSelect then) {
    dialog.removeRow(list, row);
    dialog.setIndex(list, then == ThenSelect::Previous ? std::max(row - 1, 0)
                                                       : std::min(row, dialog.rowCount(list) - 1));
}

int moveSelectedRow(Dialog& dialog, ControlId list, int step) {
    const int row = dialog.index(list);
    if (row < 0 || row + step < 0 || row + step >= dialog.rowCount(list))
        return -1;
    dialog.swapRows(list, row, row + step);
    return row;
}

bool fitForField(const QStringList& texts) {
    if (!texts.join(QString()).contains('^'))
        return true;
    messageBox("不能含有 ^ 字符!");
    return false;
}

NameListDialog::NameListDialog(int number, const QString& title, QString caption, QString label)
    : Dialog(number, title), caption(std::move(caption)), labelText(std::move(label)) {}

Control NameListDialog::nameList() {
    return list(kNames, selected).name("名稱").sorted().onDoubleClick([this] { renameSelected(); });
}

void NameListDialog::onInit() {
    setRows(kNames, names);
    namesAtStart = rows(kNames);
    updateData(false);
}

void NameListDialog::onOk() {
    names = rows(kNames);
    Dialog::onOk();
}

bool NameListDialog::askForNewName(QString& name) {
    if (!kiv_ShowEditDlg(caption, labelText, name))
        return false;
    name = name.trimmed().left(longestName).trimmed();
    return !name.isEmpty() && findRow(kNames, name) < 0 && !isFixed(name) && fitForField({name});
}

void NameListDialog::addName() {
    if (QString name; askForNewName(name))
        setIndex(kNames, addRow(kNames, name));
}

void NameListDialog::renameSelected() {
    const int row = index(kNames);
    const QString old = text(kNames);
    if (QString name = old; row >= 0 && !isFixed(old) && askForNewName(name) && onRename(old, name))
        setRowText(kNames, row, name);
}

void NameListDialog::deleteSelected() {
    const QString name = text(kNames);
    if (isFixed(name))
        return;
    if (const int row = rowToDelete(*this, kNames, countOf(name)); row >= 0 && onDelete(name))
        deleteRow(*this, kNames, row, ThenSelect::Previous);
}
