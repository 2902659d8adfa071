/*
 * Edits one parameter and, on OK, takes its name only if an expression can use it; namesOf gives
 * the names of a list in its order.
 */
#include "kivparam/dialogs/parameter_dialog.h"

#include "kivparam/units/expressions.h"
#include "platform/dialogs/messages.h"

static constexpr int kParameterName = 1478;

CParamUnitParamDlg::CParamUnitParamDlg() : Dialog(610, "自定義參數化部件參數") {
    row(label("參數名:"), edit(kParameterName, parameter.name));
    row(label("參數值:"), edit(1479, parameter.value));
    row(label("描述:"), edit(1480, parameter.description));
    buttons(ok("確認"), cancel(), help("CParamUnitParamDlg"));
}

void CParamUnitParamDlg::onOk() {
    if (!updateData())
        return;
    parameter.name = parameter.name.trimmed();
    // A name such as L+W would read as a sum in an expression. It and an empty name, also one of
    // blanks alone, leave the dialog open.
    if (HasOperator(parameter.name))
        messageBox("參數中不能含有操作符 + - * / ( )");
    else if (!parameter.name.isEmpty())
        return endDialog(OK);
    focus(kParameterName);
}

QStringList namesOf(const ParamList& parameters) {
    QStringList names;
    for (const tagParamData& parameter : parameters)
        names << parameter.name;
    return names;
}
