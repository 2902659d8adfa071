#include "kivadd/shell/field_range.h"

#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/text_encoding.h"

#include <QRegularExpression>

bool isNumberOrEmpty(const QString& field, const QString& typed) {
    static const QRegularExpression beginning(R"(^([-+]?(\d+\.?\d*|\.\d+)(?![\d.,])|$))");
    if (halfWidth(typed).trimmed().contains(beginning))
        return true;
    messageBox(QString("<%1>不能是 %2,請輸入一個數字!").arg(field, typed));
    return false;
}

bool fitsRange(const QString& field, double value, const FieldRange& range) {
    if (range.holds(value))
        return true;
    const QString least = kiv_FtoS(range.least, 4);
    const QString wanted = range.most == FieldRange().most
                               ? QString("不小於 %1 的").arg(least)
                               : QString(" %1 到 %2 之間的").arg(least, kiv_FtoS(range.most, 4));
    messageBox(QString("<%1>不能是 %2,請輸入%3數字!").arg(field, kiv_FtoS(value, 4), wanted));
    return false;
}
