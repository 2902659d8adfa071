#pragma once

#include "kivadd/export.h"

#include <QStringList>

// A data file with a record a line, perhaps below a header line:
//
//     const RecordFile kStyles{.name = "FsStyle.dat", .isRecord = isStyle};
//
// Lines that are no records, as a damaged file or one from elsewhere has them, are passed over; before the
// file is replaced it is kept as ".bak".
struct KIVADD_API RecordFile {
    QString name; // of an installed file, or a full path
    QString header = {};
    bool (*isRecord)(const QString& line) = nullptr; // none: every line of text is one
    bool mayBeEmpty = false;                         // otherwise an empty one is a damaged one

    bool exists() const;
    // The records. What is missing or couldn't be read is said.
    QStringList read() const;
    // False after a message, and the file is as it was.
    bool write(const QStringList& records) const;
};

KIVADD_API bool isTextLine(const QString& line); // and not what stands for other bytes

KIVADD_API void cannotReadFile(const QString& name);
KIVADD_API void cannotReadWhole(const QString& name); // it is damaged, or something else than it should be
