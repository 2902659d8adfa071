#pragma once

#include "kivadd/shell/text_files.h"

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
    QString (*keyOf)(const QString& line) = nullptr; // what a record is known by; none: by all of it
    // The lines as this program would write them, if it changes anything on them: else one that nobody has
    // touched may look changed.
    QStringList (*tidied)(const QStringList& lines) = nullptr;
    LineEnd lineEnd = LineEnd::Lf;

    bool exists() const;
    // The records. What is missing or couldn't be read is said.
    QStringList read() const;
    // False after a message, and the file is as it was.
    bool write(const QStringList& records) const;
    // The same for a list that the user has had before him: what another window has written since then stays.
    bool write(const QStringList& records, const QStringList& atStart) const;
};

KIVADD_API bool isTextLine(const QString& line); // and not what stands for other bytes

KIVADD_API void cannotReadFile(const QString& name);
KIVADD_API void cannotReadWhole(const QString& name); // it is damaged, or something else than it should be
