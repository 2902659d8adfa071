#pragma once

#include <QByteArray>
#include <QStringList>

// The text of a file: UTF-8, or the Traditional Chinese code page where it isn't valid UTF-8.
QString decodeText(const QByteArray& bytes);
// The same of a file, by lines, whichever way they end. False, and no lines, unless it is read whole.
bool readLines(const QString& path, QStringList& lines);

inline bool sameText(const QString& a, const QString& b) { return a.compare(b, Qt::CaseInsensitive) == 0; }

// The beginning of a text, without half a character at its end.
inline QString cutText(const QString& text, int longest) {
    if (text.size() <= longest)
        return text;
    return text.left(text[longest - 1].isHighSurrogate() ? longest - 1 : longest);
}

// Chinese keyboards give wide digits, signs and commas. In a number they stand for the plain ones.
QString halfWidth(QString typed);
