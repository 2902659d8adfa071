/*
 * Checks typed text and numbers against what a field accepts, and warns the user when they don't
 * fit.
 */
#include "kivadd/shell/field_range.h"

#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/plain_number.h"

#include <QRegularExpression>

bool isNumberOrEmpty(const QString& typed) {
    // In "13,5" the comma stops the match after 13, and the \d in the lookahead keeps it from
    // falling back to 1.
    static const QRegularExpression beginning(R"(^([-+]?(\d+\.?\d*|\.\d+)(?![\d.,])|$))");
    return plainNumber(typed).contains(beginning);
}

bool fitsNumber(const QString& field, const QString& typed) {
    if (isNumberOrEmpty(typed))
        return true;
    messageBox(QString("<%1>不能是 %2,請輸入一個數字!").arg(field, typed));
    return false;
}

bool fitsRange(const QString& field, double value, double least) {
    constexpr double kMost = 1e9;
    // NaN fails both comparisons and is refused as too small.
    if (value >= least && value <= kMost)
        return true;
    const QString wanted = value > kMost ? "不大於 " + kiv_FtoS(kMost, 0) : "不小於 " + kiv_FtoS(least, 4);
    messageBox(QString("<%1>不能是 %2,請輸入%3 的數字!").arg(field, kiv_FtoS(value, 4), wanted));
    return false;
}
