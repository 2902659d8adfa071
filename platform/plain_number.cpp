/*
 * Uses patterns to bring typed numbers into one form and to turn down ambiguous ones.
 */
#include "platform/plain_number.h"

#include "platform/leading_number.h"
#include "platform/text_encoding.h"

#include <QRegularExpression>

QString plainNumber(const QString& typed) {
    static const QRegularExpression thousands(R"(^[-+]?[1-9]\d{0,2}(,\d{3})+(?![\d,]))"), unit(R"(\s*mm$)");
    QString text = halfWidth(typed).trimmed();
    // Without a match the length is 0, so the text keeps its commas.
    const qsizetype end = thousands.match(text).capturedLength();
    return text.replace(0, end, text.first(end).remove(',')).remove(unit);
}

double numberIn(const QString& text) {
    // Once the unit has begun no digit may follow, so "12,50" fails at the 5.
    static const QRegularExpression single(R"(^[-+]?(\d+|\d*\.\d+)\s*([^\d\s百千萬万kK]\D*)?$)");
    const QString number = plainNumber(text);
    return single.match(number).hasMatch() ? leadingNumber(number) : 0;
}
