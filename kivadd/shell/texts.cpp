#include "kivadd/shell/texts.h"

#include <cmath>

QString kiv_FtoS(double value, int decimals) {
    if (!std::isfinite(value))
        return "0";
    // The six decimals that are printed decide on the rounding, so 2.345 becomes 2.35.
    QString text = QString::number(value, 'f', 6);
    qsizetype end = text.indexOf(u'.') + 1 + decimals;
    if (end < text.size() && text[end] >= u'5') {
        text = QString::number(value + std::copysign(std::pow(10, -decimals), value), 'f', 6);
        end = text.indexOf(u'.') + 1 + decimals;
    }
    text.truncate(end);
    while (text.endsWith(u'0'))
        text.chop(1);
    if (text.endsWith(u'.'))
        text.chop(1);
    return text == "-0" ? "0" : text;
}

double asShown(double value, int decimals) { return leadingNumber(kiv_FtoS(value, decimals)); }

void kiv_StringDivide(const QString& text, QChar delimiter, QStringList& parts) {
    parts = text.trimmed().split(delimiter);
    for (QString& part : parts)
        part = part.trimmed();
    if (parts.last().isEmpty())
        parts.removeLast();
}

void kiv_StringSepreate(const QString& text, const QString& delimiters, QStringList& parts) {
    parts.clear();
    QString part;
    const auto finish = [&] {
        if (!part.isEmpty())
            parts += part.trimmed();
        part.clear();
    };
    for (QChar c : text) {
        if (delimiters.contains(c))
            finish();
        else
            part += c;
    }
    finish();
}

void kiv_StrTrimSpace(QString& text) { text = text.trimmed(); }
