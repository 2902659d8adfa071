#pragma once

#include "kivadd/export.h"
#include "platform/host/workbook.h"

#include <optional>

// How a report reaches its workbook. The report declares its way once:
//
//     const HandOff kFeedingDetail{{"matlist.xls", "C:\\MatList.dat", feedingWorkbook}, "投料明細報表"};
//
// Its module calls registerStandIn() with it at the start. A run is then write() and finish().
struct KIVADD_API HandOff : TemplateStandIn {
    QString kind; // of document: in the question for the path, and in the register

    // All lines, ended by CR LF. False after a message; the old file is then as it was.
    bool write(const QStringList& lines) const;
    // Asks where the workbook is to be kept, and puts the answer, or "null", on top of the file. It may save
    // the drawing. Nothing after a message.
    std::optional<QString> askForPath() const;
    // The template or its stand-in. A workbook that can't be written there leaves the register again.
    void openWorkbook(const QString& path) const;
    void finish() const; // both
};

// The files know no quoting, so within a field a separator becomes its wide form ("，", "＾") and a line
// break a blank.
KIVADD_API QString fieldLine(QStringList fields, char separator);
inline QString commaLine(const QStringList& fields) { return fieldLine(fields, ','); }
inline QString caretLine(const QStringList& fields) { return fieldLine(fields, '^'); }
