#pragma once

// The keypad on which an expression is put together. It takes any text: building the unit finds the faults.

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

// For other modules; nothing here calls these.

// ShowExpressionBuilder, with names alone.
KIVPARAM_API bool kiv_GetExpression(const QStringList& parameterNames, QString& expression);
