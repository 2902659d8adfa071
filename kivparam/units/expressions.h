#pragma once

// Sizes and places in a unit are texts such as "(W-2*T)/3": numbers, names of parameters, + - * / and
// parentheses. They are worked out as texts, so every parameter, every parenthesis and the result are rounded
// to hundredths: "(10/3)*3" is 9.99. Stored units count on that.

#include "kivparam/units/parameters.h"
#include "platform/geometry/points.h"

#include <QStringList>

#include <optional>

// Nothing for an expression without a number or a name, and, with a message, for one with an unknown name.
KIVPARAM_API std::optional<double> valueOf(const ParamList& parameters, const QString& expression);

// Three expressions. The first that has no value ends the evaluation.
struct PointExpression {
    QString x, y, z;
};
KIVPARAM_API std::optional<AcGePoint3d> valueOf(const ParamList& parameters, const PointExpression& point);

KIVPARAM_API bool HasOperator(const QString& text); // or a parenthesis; no name may

// Whether no operator, value or parenthesis is missing. Dialogs take no other; stored units may hold some,
// which have their value all the same: "(W-36))" is W-36.
KIVPARAM_API bool isComplete(const QString& expression);

// The steps of valueOf. A quotient by zero counts as 0, and parentheses need not be balanced.
KIVPARAM_API bool CheckExpression(const ParamList& parameters, const QString& expression);
KIVPARAM_API bool SubstituteParams(const ParamList& parameters, const QString& expression, QString& numbers);
KIVPARAM_API void EvaluateExpression(const QString& numbers, double& value);
