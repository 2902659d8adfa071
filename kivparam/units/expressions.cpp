#include "kivparam/units/expressions.h"

#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/plain_number.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kExpressionDecimals = 2;
const QString kOperators = QStringLiteral("+-*/()");

bool isSign(QChar c) { return c == u'+' || c == u'-'; }
bool isTimesOrOver(QChar c) { return c == u'*' || c == u'/'; }
bool isOperation(QChar c) { return isSign(c) || isTimesOrOver(c); }

bool isNumberToken(QStringView token) {
    return token.count(u'.') <= 1 &&
           std::ranges::all_of(token, [](QChar c) { return c == u'.' || (c >= u'0' && c <= u'9'); });
}

// A piece of a text with the operator that stands before it.
struct Operand {
    QChar operation;
    QStringView text;
};

// Cuts before each character that `cutsAt` accepts. The last one is never an operator, so "5*" is 5.
std::vector<Operand> splitOperands(QStringView text, QChar firstOperation, auto cutsAt) {
    std::vector<Operand> operands;
    QChar operation = firstOperation;
    qsizetype start = 0;
    for (qsizetype i = 0; i + 1 < text.size(); ++i) {
        if (cutsAt(i)) {
            operands.push_back({operation, text.sliced(start, i - start)});
            operation = text[i];
            start = i + 1;
        }
    }
    operands.push_back({operation, text.sliced(start)});
    return operands;
}

// A sign at the beginning or behind another operator belongs to the next number.
std::vector<Operand> SplitExpression(QStringView text) {
    return splitOperands(text, u'+', [&](qsizetype i) {
        if (!isSign(text[i]))
            return false;
        const QStringView before = text.first(i).trimmed();
        return !before.isEmpty() && !isOperation(before.back());
    });
}

std::vector<Operand> SplitTerm(QStringView text) {
    return splitOperands(text, u'*', [&](qsizetype i) { return isTimesOrOver(text[i]); });
}

// "-(2-5)" has become "--3.00" by now.
double signedNumber(QStringView text) {
    double sign = 1;
    for (; !text.isEmpty() && (isSign(text.front()) || text.front().isSpace()); text = text.sliced(1)) {
        if (text.front() == u'-')
            sign = -sign;
    }
    return sign * leadingNumber(text.toString());
}

double EvaluateTerm(QStringView text) {
    double product = 1;
    for (const auto& [operation, factorText] : SplitTerm(text)) {
        const double factor = signedNumber(factorText);
        if (operation == u'*')
            product *= factor;
        else
            product = factor == 0 ? 0 : product / factor;
    }
    return product;
}

QString EvaluateFlatExpression(QStringView text) {
    double sum = 0;
    for (const auto& [operation, term] : SplitExpression(text))
        sum += operation == u'+' ? EvaluateTerm(term) : -EvaluateTerm(term);
    return QString::number(std::isfinite(sum) ? sum : 0, 'f', kExpressionDecimals);
}

// What stands between two operators, with the value in the place of a name. A size such as "18mm" may be one.
QString substitutedToken(const ParamList& parameters, QString token) {
    const QString name = token.trimmed();
    const tagParamData* named = isNumberToken(name) ? nullptr : findParam(parameters, name);
    if (!named)
        return plainNumber(name);
    return token.replace(token.indexOf(name), name.size(), kiv_FtoS(named->value, kExpressionDecimals));
}

} // namespace

bool HasOperator(const QString& text) {
    return std::ranges::any_of(text, [](QChar c) { return kOperators.contains(c); });
}

bool isComplete(const QString& expression) {
    int open = 0;
    QChar before = u'(';
    for (QChar c : expression) {
        if (c.isSpace())
            continue;
        const bool afterValue = !kOperators.contains(before) || before == u')';
        if ((c == u'(' && afterValue) || (c == u')' && isOperation(before)) ||
            (isTimesOrOver(c) && !afterValue) || (before == u')' && !kOperators.contains(c)))
            return false;
        open += c == u'(' ? 1 : c == u')' ? -1 : 0;
        if (open < 0)
            return false;
        before = c;
    }
    return open == 0 && !isOperation(before);
}

bool CheckExpression(const ParamList& parameters, const QString& expression) {
    QStringList tokens;
    kiv_StringSepreate(expression, kOperators, tokens);
    for (const QString& token : tokens) {
        if (!isNumberToken(plainNumber(token)) && !findParam(parameters, token)) {
            messageBox("表達式" + expression + "中含有無效參數" + token, Buttons::Ok, Icon::None);
            return false;
        }
    }
    return !tokens.isEmpty();
}

bool SubstituteParams(const ParamList& parameters, const QString& expression, QString& numbers) {
    if (!CheckExpression(parameters, expression))
        return false;
    QString done, token;
    for (QChar c : expression) {
        if (kOperators.contains(c))
            done += substitutedToken(parameters, std::exchange(token, {})) + c;
        else
            token += c;
    }
    numbers = done + substitutedToken(parameters, token);
    return true;
}

void EvaluateExpression(const QString& numbers, double& value) {
    QString text = numbers;
    for (qsizetype open; (open = text.lastIndexOf(u'(')) >= 0;) {
        const qsizetype close = text.indexOf(u')', open);
        if (close < 0) // a parenthesis that never closes holds nothing
            text.replace(open, 1, EvaluateFlatExpression({}));
        else
            text.replace(open, close - open + 1,
                         EvaluateFlatExpression(text.sliced(open + 1, close - open - 1)));
    }
    value = leadingNumber(EvaluateFlatExpression(text));
}

std::optional<double> valueOf(const ParamList& parameters, const QString& expression) {
    QString numbers;
    if (!SubstituteParams(parameters, expression, numbers))
        return std::nullopt;
    double value = 0;
    EvaluateExpression(numbers, value);
    return value;
}

std::optional<AcGePoint3d> valueOf(const ParamList& parameters, const PointExpression& point) {
    std::optional<double> x, y, z;
    if ((x = valueOf(parameters, point.x)) && (y = valueOf(parameters, point.y)) &&
        (z = valueOf(parameters, point.z)))
        return AcGePoint3d{*x, *y, *z};
    return std::nullopt;
}
