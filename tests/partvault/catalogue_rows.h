#pragma once

#include "partvault/catalogue/catalogue.h"

#include <string>

// What a statement finds in the catalogue: values joined by blanks, rows by semicolons.
inline std::string catalogueRows(const QString& sql) {
    QStringList lines;
    for (CDBRecordset rows(hwDatabase(), sql); !rows.IsEOF(); rows.MoveNext()) {
        QStringList values;
        for (int column = 0; column < rows.GetFieldCount(); ++column)
            values << rows.GetField(column).GetAsString();
        lines << values.join(' ');
    }
    return lines.join("; ").toStdString();
}
