#include "kivparam/dialogs/expression_builder.h"

#include "kivparam/dialogs/parameter_dialog.h"
#include "kivparam/units/expressions.h"
#include "platform/dialogs/messages.h"

#include <QClipboard>
#include <QGuiApplication>

struct CExpressionsDlg : Dialog {
    ParamList parameters;
    QString expression;

    explicit CExpressionsDlg(bool mayAdd) : Dialog(1593, "表達式生成器") {
        row(label("表達式："), edit(kExpression, expression));
        columns(column(label("參數列表"), list(kNames).onChange([this] { append(text(kNames)); }),
                       button(kAdd, "增加參數>", [this] { addParameter(); })),
                column(label(""),
                       row(key(1002, "1"), key(1003, "2"), key(1004, "3"), key(1005, "4"), key(1010, "5")),
                       row(key(1006, "6"), key(1007, "7"), key(1008, "8"), key(1009, "9"), key(1011, "0")),
                       row(key(1012, "+"), key(1013, "-"), key(1014, "*"), key(1015, "/")),
                       row(key(1016, "("), key(1017, ")"), key(1019, " ").tip("空格")),
                       button(1018, " 清空", [this] { setText(kExpression, {}); })));
        buttons(ok(), cancel(), help("CExpressionsDlg", "幫助"));
        setVisible(kAdd, mayAdd);
    }

    void onInit() override {
        QStringList names = namesOf(parameters);
        names.sort(Qt::CaseInsensitive);
        setRows(kNames, names);
    }

private:
    static constexpr int kNames = 1000, kExpression = 1001, kAdd = 1066;

    Control key(int id, const QString& piece) {
        constexpr int kKeySize = 32;
        return button(id, piece.trimmed(), [this, piece] { append(piece); }).width(kKeySize).height(kKeySize);
    }

    void append(const QString& piece) {
        setText(kExpression, text(kExpression) + piece);
        focus(kExpression);
        QGuiApplication::clipboard()->setText(text(kExpression));
    }

    void addParameter() {
        CParamUnitParamDlg dialog;
        if (dialog.exec() != OK)
            return;
        int row = findRow(kNames, dialog.parameter.name);
        if (row < 0) {
            row = addRow(kNames, dialog.parameter.name);
            parameters.push_back(dialog.parameter);
        }
        setIndex(kNames, row);
    }
};

bool ShowExpressionBuilder(ParamList& parameters, QString& expression, bool mayAdd) {
    CExpressionsDlg dialog(mayAdd);
    dialog.parameters = parameters;
    dialog.expression = expression;
    if (dialog.exec() != Dialog::OK)
        return false;
    parameters = dialog.parameters;
    expression = dialog.expression;
    return true;
}

bool kiv_GetExpression(const QStringList& parameterNames, QString& expression) {
    ParamList parameters;
    for (const QString& name : parameterNames)
        parameters.push_back({name});
    return ShowExpressionBuilder(parameters, expression, false);
}

Control expressionRow(Dialog& page, const QString& caption, ExpressionIds ids, QString& expression,
                      ParamList& parameters) {
    constexpr int kDotsWidth = 32;
    const auto build = [&page, ids, &parameters] {
        QString text = page.text(ids.edit);
        if (ShowExpressionBuilder(parameters, text, true))
            page.setText(ids.edit, text);
        page.focus(ids.edit);
    };
    return page.row(page.label(caption), page.row(page.edit(ids.edit, expression),
                                                  page.button(ids.button, "...", build).width(kDotsWidth)));
}

bool areComplete(Dialog& page, const QString& owner, const std::vector<TypedExpression>& expressions) {
    for (const auto& [field, stored] : expressions) {
        const QString typed = page.text(field);
        if (typed == stored || isComplete(typed))
            continue;
        page.focus(field);
        messageBox(owner + "的表達式" + typed + "中缺少數值、運算符或括號!");
        return false;
    }
    return true;
}
