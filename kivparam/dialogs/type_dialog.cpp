/*
 * Edits the list of types together with the units that carry them. The rows hold the types, also
 * those without a unit, while a unit carries its type as text, so renaming, deleting and importing
 * must change both. onInit takes a snapshot of both, with which hasUnsaved compares, and onOk
 * writes the rows back to `types`.
 */
#include "kivparam/dialogs/type_dialog.h"

#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/archive.h"
#include "platform/editor/paths.h"

#include <map>
#include <set>

namespace {

constexpr int kTypeRows = 1131;

bool askForType(QString& type) {
    if (!kiv_ShowEditDlg("參數化部件類型", "類型:", type))
        return false;
    type = type.trimmed();
    return !type.isEmpty();
}

std::pair<QString, QString> keyOf(const Param_Unit& unit) {
    return {unit.type.toCaseFolded(), unit.name.toCaseFolded()};
}

} // namespace

QStringList typesOf(const ParamUnitLib& library) {
    // The folded spelling is the key and gives the order, while the first spelling met is kept:
    // Desk, bed and DESK give bed and Desk.
    std::map<QString, QString> spelling;
    for (const Param_Unit& unit : library.units)
        spelling.emplace(unit.type.toCaseFolded(), unit.type);
    QStringList types;
    for (const auto& [folded, type] : spelling)
        types << type;
    return types;
}

CParamUnitTypeDlg::CParamUnitTypeDlg() : Dialog(690, "自定義參數化部件類型管理") {
    columns(list(kTypeRows, selected).name("類型").sorted().onDoubleClick([this] { renameType(); }),
            column(button(1010, "新增類型", [this] { addType(); }),
                   button(1247, "修改", [this] { renameType(); }),
                   button(1065, "刪除", [this] { removeType(); }),
                   button(1525, "導入...", [this] { importUnits(); })));
    buttons(ok("確認"), cancel(), help("CParamUnitTypeDlg"));
}

void CParamUnitTypeDlg::onInit() {
    setRows(kTypeRows, types);
    // Read back from the list, which sorts them, so that hasUnsaved compares like with like.
    // updateData comes last, because `selected` needs its row.
    typesAtStart = rows(kTypeRows);
    libraryAtStart = archived(library);
    updateData(false);
}

void CParamUnitTypeDlg::onOk() {
    types = rows(kTypeRows);
    Dialog::onOk();
}

bool CParamUnitTypeDlg::hasUnsaved() const {
    return rows(kTypeRows) != typesAtStart || archived(library) != libraryAtStart;
}

int CParamUnitTypeDlg::offer(const QString& type) {
    const int row = findRow(kTypeRows, type);
    return row >= 0 ? row : addRow(kTypeRows, type);
}

void CParamUnitTypeDlg::addType() {
    QString type;
    if (!askForType(type))
        return;
    setIndex(kTypeRows, offer(type));
}

// A name that is there already joins the two types.
void CParamUnitTypeDlg::renameType() {
    const int row = index(kTypeRows);
    const QString old = text(kTypeRows);
    QString type = old;
    if (row < 0 || !askForType(type) || sameText(type, old))
        return;
    if (findRow(kTypeRows, type) >= 0)
        removeRow(kTypeRows, row);
    else
        setRowText(kTypeRows, row, type);
    // Selected by its text, because the row number may have changed through the removal or the
    // sorting.
    setText(kTypeRows, type);
    for (Param_Unit& unit : library.units) {
        if (sameText(unit.type, old))
            unit.type = type;
    }
}

void CParamUnitTypeDlg::removeType() {
    // Captures the type now, for the selection is another once the row is gone.
    const auto isOfType = [type = text(kTypeRows)](const Param_Unit& unit) {
        return sameText(unit.type, type);
    };
    const int row = rowToDelete(*this, kTypeRows, int(std::ranges::count_if(library.units, isOfType)));
    if (row < 0)
        return;
    std::erase_if(library.units, isOfType);
    deleteRow(*this, kTypeRows, row, ThenSelect::Previous);
}

void CParamUnitTypeDlg::importUnits() {
    QString file = "ParamUnitLib.dat", path;
    ParamUnitLib other;
    if (!chooseFileToOpen(file, "參數化部件庫 (*.dat)") ||
        !other.ReadFile(acedFindFile(file, path) ? path : file))
        return;
    std::set<std::pair<QString, QString>> taken;
    for (const Param_Unit& unit : library.units)
        taken.insert(keyOf(unit));
    for (Param_Unit& unit : other.units) {
        // insert gives false when type and name are taken, whatever the capitals: with Desk/A in
        // the library, an imported Desk/a becomes a**1.
        if (!taken.insert(keyOf(unit)).second)
            unit.name += "**1";
        library.units.push_back(unit);
    }
    for (const QString& type : typesOf(other))
        offer(type);
}
