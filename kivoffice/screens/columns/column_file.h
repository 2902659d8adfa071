#pragma once

#include "kivadd/shell/record_file.h"
#include "kivoffice/screens/columns/column_types.h"
#include "kivoffice/screens/styles/screen_styles.h"

#include <optional>

// "FsColoum.dat" says, for a screen style and a type of column, which drawing shows the column and how high
// it stands. Each line has these five fields, with tabs between them.

inline const RecordFile kColumnFile{.name = "FsColoum.dat", .keyOf = [](const QString& line) {
                                        return tabbedFields(line).mid(0, 2).join(' ');
                                    }};

struct ColumnLine {
    QString style;
    QString type;
    QString drawing;   // an installed one or the user's own, perhaps with its full path
    QString heightRef; // "h1": the highest screen at the column, "h2": the second highest, …
    QString deltaH;    // how much higher than that screen

    static std::optional<ColumnLine> parse(const QString& line); // none for another number of fields
    QString text() const;
};

// From the first line for that style (its case counts) and type.
KIVOFFICE_API bool kiv_GetColoumDwgNameAndDeltaH(const QString& style, FsClmType type, QString& dwgName,
                                                 QString& heightRef, double& deltaH);

// The reference to the screen with this place in the order of heights, from 0.
QString heightReference(int place);
