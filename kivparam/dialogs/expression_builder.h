#pragma once

// The keypad on which an expression is put together. It takes any text: the page that gets it finds the
// faults.

#include "kivparam/units/parameters.h"
#include "platform/dialogs/dialog.h"

// False, and the expression as it was, on cancel. Parameters that the user adds meanwhile reach the list
// after OK.
bool ShowExpressionBuilder(ParamList& parameters, QString& expression, bool mayAdd);

struct ExpressionIds {
    int edit, button;
};
// A row of a wizard page: caption, field, and the "..." that opens the builder on it.
Control expressionRow(Dialog& page, const QString& caption, ExpressionIds ids, QString& expression,
                      ParamList& parameters);

struct TypedExpression {
    int field;
    const QString& stored;
};
// False, after a message with the name of the board or unit, when one lacks a value, an operator or a
// parenthesis. One that is as the library has it may stay.
bool areComplete(Dialog& page, const QString& owner, const std::vector<TypedExpression>& expressions);

// For other modules; nothing here calls these.

// ShowExpressionBuilder, with names alone.
KIVPARAM_API bool kiv_GetExpression(const QStringList& parameterNames, QString& expression);
