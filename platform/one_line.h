#pragma once

#include <QStringList>

// Its lines, joined by blanks. Data files hold a record a line, so a break within a text would tear it apart.
inline QString onOneLine(QString text) {
    if (!text.contains('\n') && !text.contains('\r'))
        return text;
    return text.replace('\r', '\n').split('\n', Qt::SkipEmptyParts).join(' ');
}
