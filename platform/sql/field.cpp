#include "platform/sql/record_set.h"

#include "platform/editor/paths.h"
#include "platform/editor/point_text.h"
#include "platform/file_bytes.h"
#include "platform/leading_number.h"
#include "platform/plain_number.h"

#include <QDateTime>
#include <QLocale>

#include <algorithm>
#include <climits>

namespace {

// A file keeps a text in a column of numbers, too.
QVariant numberOf(const QVariant& content) {
    return content.typeId() == QMetaType::QString ? numberIn(content.toString()) : content;
}

int truncated(double number) { return int(std::clamp<double>(number, INT_MIN, INT_MAX)); }

// With the seconds and the century, which the short form of many languages drops.
QString dateFormat() {
    QString date = QLocale().dateFormat(QLocale::ShortFormat);
    if (!date.contains("yyyy"))
        date.replace("yy", "yyyy");
    return date + " HH:mm:ss";
}

} // namespace

int CDBField::GetAsInt() const {
    return kind == Type::Text ? leadingInteger(content.toString()) : truncated(GetAsDouble());
}

double CDBField::GetAsDouble() const {
    switch (kind) {
    case Type::Bool:
        return content.toDouble() != 0;
    case Type::Long:
    case Type::Double:
        return numberOf(content).toDouble();
    case Type::Text:
        return leadingNumber(plainNumber(content.toString()));
    default:
        return 0;
    }
}

QString CDBField::GetAsString() const {
    if (isNull())
        return {};
    switch (kind) {
    case Type::Bool:
        return GetAsInt() ? "是" : "否";
    case Type::Long:
        return QString::number(numberOf(content).toLongLong());
    case Type::Double:
        return numberText(numberOf(content).toDouble());
    case Type::Date:
        return content.toDateTime().toString(dateFormat());
    default:
        return content.toString();
    }
}

QByteArray CDBField::GetLongBinary() const { return content.toByteArray(); }

bool CDBField::SetFromString(const QString& text) {
    switch (kind) {
    case Type::Unbound:
    case Type::Bool:
        SetFromInt(leadingInteger(text));
        break;
    case Type::Long:
        content = truncated(leadingNumber(text));
        break;
    case Type::Double:
        content = leadingNumber(text);
        break;
    case Type::Date: {
        QDateTime date = QDateTime::fromString(text, dateFormat());
        if (!date.isValid())
            date = QDateTime::fromString(text, Qt::ISODate);
        content = date.isValid() ? QVariant(date) : QVariant();
        break;
    }
    case Type::Text:
        content = text;
        break;
    case Type::Binary: {
        const auto bytes = text.isEmpty() ? std::nullopt : bytesOfFile(nativePath(text));
        if (!bytes)
            return false;
        content = *bytes;
    }
    }
    return true;
}

void CDBField::SetFromInt(int number) {
    if (kind == Type::Unbound)
        kind = Type::Bool;
    if (kind == Type::Bool)
        content = int(number != 0);
    else if (kind == Type::Long || kind == Type::Double)
        content = number;
    else if (kind == Type::Text)
        content = QString::number(number);
}
