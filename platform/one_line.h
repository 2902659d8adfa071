#pragma once

#include <QStringList>

#include <algorithm>

// Its lines, joined by blanks. Data files hold a record a line, so a break within a text would tear it apart.
// What else nobody sees in a text that comes from elsewhere counts as a break, and signs without width go.
inline QString onOneLine(QString text) {
    const auto hasNoWidth = [](QChar sign) { return sign.category() == QChar::Other_Format; };
    const auto isBreak = [](QChar sign) {
        return sign.category() == QChar::Other_Control || sign == QChar::LineSeparator ||
               sign == QChar::ParagraphSeparator || sign == QChar::ReplacementCharacter;
    };
    text.removeIf(hasNoWidth);
    if (std::none_of(text.cbegin(), text.cend(), isBreak))
        return text;
    std::ranges::replace_if(text, isBreak, u'\n');
    return text.split('\n', Qt::SkipEmptyParts).join(' ');
}
