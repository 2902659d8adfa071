/*
 * Shows a unit's parameters in a list and lets the user change their values just before the unit
 * is built. The dialog works on its own copy, so the result must be read from its public unit.
 * Each row carries the place of its parameter in unit.parameters, and selected() goes through that
 * place to reach the value.
 */
#include "kivparam/dialogs/values_dialog.h"

#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"

#include <QLabel>

using KivParamUnit::CallType;

static constexpr int kValues = 1481, kDescription = 1480;

QStringList callersParameters(CallType caller) {
    if (caller == CallType::Drawer)
        return {"L", "H"};
    return caller == CallType::Cabinet ? QStringList{"L", "W", "H"} : QStringList();
}

CParamUnitCreateDlg::CParamUnitCreateDlg(const Param_Unit& unit, CallType caller)
    : FoldingDialog(608, "自定義參數化部件驅動參數"), unit(unit), givenByCaller(callersParameters(caller)) {
    // Only the wording of the buttons depends on this.
    const bool buildsAtOnce = caller == CallType::Command;
    const Control values = report(kValues, {{"參數", 120}, {"參數值", 120, Column::Right}})
                               .onAnyChange([this] { showDescription(); })
                               .onDoubleClick([this] { changeValue(); });
    columns(column(values, row(label("描述: "), label(kDescription, {}))),
            column(button(1247, "參數值修改", [this] { changeValue(); }), foldButton(1519)),
            foldingPicture({}));
    buttons(ok(buildsAtOnce ? "開始生成..." : "確認"), cancel(buildsAtOnce ? "返回" : "取消"),
            help("CParamUnitCreateDlg"));
    static_cast<QLabel*>(widget(kDescription))->setWordWrap(true);
}

void CParamUnitCreateDlg::onInit() {
    clearRows(kValues);
    for (int place = 0; place < int(unit.parameters.size()); ++place) {
        const tagParamData& parameter = unit.parameters[place];
        // Rows and places drift apart here: for a drawer with the parameters L, D, H only D is
        // listed, in row 0 with place 1.
        if (!givenByCaller.contains(parameter.name, Qt::CaseInsensitive))
            setRowData(kValues, addRow(kValues, {parameter.name, kiv_FtoS(parameter.value, 2)}), place);
    }
    setIndex(kValues, 0);
    showPicture({unit.picture, kDesignPicture});
    fold(true);
    focus(kValues);
}

tagParamData* CParamUnitCreateDlg::selected() {
    const int row = index(kValues);
    // Points into unit.parameters itself, so a change through it changes the result. It holds only
    // while no parameter is added or removed.
    return row < 0 ? nullptr : &unit.parameters[rowData(kValues, row)];
}

void CParamUnitCreateDlg::showDescription() {
    setText(kDescription, selected() ? selected()->description : QString());
}

void CParamUnitCreateDlg::changeValue() {
    tagParamData* parameter = selected();
    if (!parameter)
        return;
    if (askNumber("參數值修改", "參數值", parameter->value, 2))
        setRowText(kValues, index(kValues), kiv_FtoS(parameter->value, 2), 1);
}
