/*
 * Shows the parametric units of one type at a time, lets the user edit the library in memory and
 * hands one unit back in `chosen`. Edits change `library` alone; the file follows on OK, on the
 * save button, or when a caller other than the command picks a unit. A row finds its unit through
 * `listed`, so code that changes the rows or library.units must keep it in step. The type must be
 * selected before its units are shown, since showUnits reads it from the control.
 */
#include "kivparam/dialogs/library_dialog.h"

#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "kivparam/dialogs/type_dialog.h"
#include "kivparam/dialogs/unit_wizard.h"
#include "kivparam/dialogs/values_dialog.h"
#include "platform/dialogs/messages.h"

using KivParamUnit::CallType;

namespace {

constexpr int kTypes = 1131, kUnits = 1139;
constexpr int kManageTypes = 1514, kNewUnit = 1006, kRemoveUnit = 1325, kChangeUnit = 1248, kCopyUnit = 1057;

// They outlive the dialog, so that the next one opens on the same unit. OK and a chosen unit set
// them, CANCEL doesn't; the present unit of another caller replaces them in onInit.
QString rememberedType, rememberedName;

// Passes a unit that has a parameter for every name in callersParameters; further ones do no harm.
// If the names are L, W and H, a unit with L, H and T is refused and one with L, W, H and T
// passes.
bool suits(const Param_Unit& unit, CallType caller) {
    const auto has = [&](const QString& name) { return findParam(unit.parameters, name) != nullptr; };
    if (std::ranges::all_of(callersParameters(caller), has))
        return true;
    messageBox(caller == CallType::Drawer ? "抽屜設計調用的參數化抽屜部件必須至少具有兩個參數: \n\n"
                                            " L - 抽屜面板的寬度; H - 抽屜面板的高度"
                                          : "櫥柜設計調用的參數化櫥柜部件必須至少具有三個參數: \n\n"
                                            " L - 櫥柜部件的寬度; W - 櫥柜部件的深度; H - 櫥柜部件的高度");
    return false;
}

} // namespace

CParamUnitLibDlg::CParamUnitLibDlg(CallType caller)
    : FoldingDialog(605, "自定義參數化部件庫"), caller(caller) {
    const bool onlyPicks = caller != CallType::Command;
    const Control units =
        list(kUnits).onAnyChange([this] { showPreview(); }).onDoubleClick([this] { changeUnit(); });
    columns(column(label("部件類型:"), choice(kTypes).onChange([this] { showUnits({}); }), label("部件名稱:"),
                   units),
            column(button(1472, onlyPicks ? "繼續..." : "圖形生成...", [this] { chooseUnit(); }),
                   button(kManageTypes, "類型管理...", [this] { manageTypes(); }),
                   button(kNewUnit, "新建部件", [this] { addUnit(); }),
                   button(kChangeUnit, "修改", [this] { changeUnit(); }),
                   button(kCopyUnit, "復制", [this] { copyUnit(); }),
                   button(kRemoveUnit, "刪除", [this] { removeUnit(); }),
                   button(1473, "保存...", [this] { library.WriteData(); }), foldButton(1001)),
            foldingPicture("部件示意圖:"));
    buttons(ok("存盤退出"), cancel(), help("CParamUnitLibDlg"));
    for (const int id : {kManageTypes, kNewUnit, kRemoveUnit, kChangeUnit, kCopyUnit, int(OK)})
        setVisible(id, !onlyPicks);
}

void CParamUnitLibDlg::onInit() {
    // The command shows the same dialog again after a build; a second reading would throw away
    // edits that aren't saved yet.
    if (!std::exchange(isRead, true))
        library.ReadData();
    if (caller != CallType::Command && !library.units.empty()) {
        rememberedType = chosen.type;
        rememberedName = chosen.name;
    }
    showTypes(typesOf(library), rememberedType, rememberedName);
    fold(true);
}

void CParamUnitLibDlg::onOk() {
    if (!library.WriteData())
        return;
    rememberSelection();
    endDialog(OK);
}

void CParamUnitLibDlg::showTypes(const QStringList& types, const QString& type, const QString& name) {
    setRows(kTypes, types);
    setIndex(kTypes, std::max(findRow(kTypes, type), 0));
    showUnits(name);
}

// Row r shows library.units[listed[r]]. With Desk, a unit of another type and bed at places 0, 1
// and 2, `listed` becomes {0, 2} and, sorted without regard to capitals, {2, 0}, so row 0 is bed.
// If `name` isn't found, the first row is selected.
void CParamUnitLibDlg::showUnits(const QString& name) {
    const std::vector<Param_Unit>& units = library.units;
    const QString type = text(kTypes);
    clearRows(kUnits);
    listed.clear();
    for (size_t place = 0; place < units.size(); ++place) {
        if (sameText(units[place].type, type))
            listed.push_back(place);
    }
    std::ranges::stable_sort(listed, [&](size_t a, size_t b) {
        return units[a].name.compare(units[b].name, Qt::CaseInsensitive) < 0;
    });
    for (const size_t place : listed)
        addRow(kUnits, units[place].name);
    setIndex(kUnits, std::max(findRow(kUnits, name), 0));
}

void CParamUnitLibDlg::showPreview() {
    showPicture({selectedUnit() ? selectedUnit()->picture : QString(), "ParamUnit.bmp"});
}

// The pointer leads into library.units, so it holds only until that vector grows, shrinks or is
// replaced.
Param_Unit* CParamUnitLibDlg::selectedUnit() {
    const int row = index(kUnits);
    return row < 0 ? nullptr : &library.units[listed[row]];
}

void CParamUnitLibDlg::rememberSelection() {
    rememberedType = text(kTypes);
    rememberedName = text(kUnits);
}

void CParamUnitLibDlg::addUnit() {
    Param_Unit unit;
    unit.type = text(kTypes);
    if (index(kTypes) < 0 || !runUnitWizard(unit, rows(kUnits)))
        return;
    // The place is the size before the unit goes in: with 12 units the new one stands at 12. Both
    // lists must be complete before setIndex, because a new selection runs showPreview, which
    // looks the row up in `listed`.
    listed.push_back(library.units.size());
    library.units.push_back(unit);
    setIndex(kUnits, addRow(kUnits, unit.name));
}

void CParamUnitLibDlg::changeUnit() {
    Param_Unit* unit = selectedUnit();
    if (!unit)
        return;
    // The unit's own name must leave the list, or the wizard would refuse to keep it.
    QStringList otherNames = rows(kUnits);
    otherNames.removeAt(index(kUnits));
    if (!runUnitWizard(*unit, otherNames))
        return;
    setRowText(kUnits, index(kUnits), unit->name);
    showPreview();
}

void CParamUnitLibDlg::copyUnit() {
    if (!selectedUnit())
        return;
    Param_Unit copy = *selectedUnit();
    if (!kiv_ShowEditDlg("復制參數化部件", "新名稱", copy.name))
        return;
    copy.name = copy.name.trimmed();
    if (copy.name.isEmpty())
        return;
    // A name already in the list adds nothing; showUnits then selects the unit that has it.
    if (findRow(kUnits, copy.name) < 0)
        library.units.push_back(copy);
    showUnits(copy.name);
}

void CParamUnitLibDlg::removeUnit() {
    const int row = rowToDelete(*this, kUnits);
    if (row < 0)
        return;
    const size_t removed = listed[row];
    listed.erase(listed.begin() + row);
    library.units.erase(library.units.begin() + removed);
    // The units behind the removed one have moved up by one place. With `listed` {4, 1, 7},
    // deleting row 1 removes place 1 and leaves {4, 7}, which becomes {3, 6}.
    for (size_t& place : listed) {
        if (place > removed)
            --place;
    }
    deleteRow(*this, kUnits, row);
}

void CParamUnitLibDlg::manageTypes() {
    CParamUnitTypeDlg dialog;
    // The dialog edits a copy, so CANCEL leaves the library alone. A type without a unit comes
    // back only in `types`; onInit builds the list from the units, so such a type is gone when
    // this dialog is next shown.
    dialog.library = library;
    dialog.types = rows(kTypes);
    dialog.selected = text(kTypes);
    if (dialog.exec() != OK)
        return;
    library = std::move(dialog.library);
    dialog.types.sort(Qt::CaseInsensitive);
    showTypes(dialog.types, dialog.selected, {});
}

// Ends with kBuild once the unit suits the caller and its values are confirmed; a cancel there
// returns to the list with `chosen` as it was.
void CParamUnitLibDlg::chooseUnit() {
    Param_Unit* unit = selectedUnit();
    if (!unit || !suits(*unit, caller))
        return;
    CParamUnitCreateDlg values(*unit, caller);
    // A cabinet or drawer that is designed again begins with its own values, not with the last one's.
    if (caller != CallType::Command && unit->type == chosen.type && unit->name == chosen.name) {
        for (const tagParamData& present : chosen.parameters)
            setParam(values.unit.parameters, present.name, present.value);
    }
    if (values.exec() != OK)
        return;
    chosen = values.unit;
    if (caller != CallType::Command) { // the command's values serve this one build
        *unit = chosen;
        library.WriteData();
    }
    rememberSelection();
    endDialog(kBuild);
}
