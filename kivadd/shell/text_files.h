#pragma once

#include "kivadd/export.h"

#include <QStringList>

class QIODevice;

// The install root, with a slash at its end. Data files lie in its folder "kivdat", settings in "user".
KIVADD_API bool kiv_GetKivPath(QString& root);

// The lines of an installed file, or of one with a full path. False, and no lines, when there is none or it
// can't be read whole.
KIVADD_API bool kiv_ReadStringFile(const QString& name, QStringList& lines, bool upperCase = false,
                                   bool warn = false);

// Replaces a file where it was found; a new one goes into "kivdat" unless the name is a full path. A write
// that fails leaves the old file as it was.
enum class LineEnd { Lf, CrLf };
KIVADD_API bool kiv_WriteStringFile(const QString& name, const QStringList& lines, bool warn = false,
                                    LineEnd end = LineEnd::Lf);
KIVADD_API bool writeDataFile(const QString& name, const QByteArray& content,
                              bool warn); // the same for bytes

// While one lives, no other program writes a list: whoever looks at a file again before writing it takes his
// turn first. When it doesn't come, he goes on without.
class KIVADD_API WritingTurn {
public:
    WritingTurn();
    ~WritingTurn();
    WritingTurn(const WritingTurn&) = delete;
};

// Before a file that wasn't understood is replaced: keeps it as ".bak", if it holds anything, and says so.
// False when that fails.
KIVADD_API bool keepUnreadFile(const QString& name);

// The next field that stands between two delimiters. False when it is empty or the file has ended.
KIVADD_API bool kiv_ReadString(QIODevice& file, QString& field, QChar delimiter);
