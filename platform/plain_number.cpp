#include "platform/plain_number.h"

#include "platform/text_encoding.h"

#include <QRegularExpression>

QString plainNumber(const QString& typed) {
    static const QRegularExpression thousands(R"(^[-+]?[1-9]\d{0,2}(,\d{3})+(?![\d,]))"), unit(R"(\s*mm$)");
    QString text = halfWidth(typed).trimmed();
    const qsizetype end = thousands.match(text).capturedLength();
    return text.replace(0, end, text.first(end).remove(',')).remove(unit);
}
