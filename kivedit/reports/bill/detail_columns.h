#pragma once

#include "kivedit/reports/bill/detail_rows.h"

#include <QStringList>

// The columns of the bill of materials from left to right, which the user chooses: "DetailDef.txt".
struct tagDetailNameWidth {
    QString name;
    int width = 0; // in the drawn table

    bool operator==(const tagDetailNameWidth&) const = default;
};
using DetailColumns = std::vector<tagDetailNameWidth>;

KIVEDIT_API DetailColumns ReadDetailColumns(); // none, after a warning, without the file
bool WriteDetailColumns(const DetailColumns& columns, const DetailColumns& atStart); // false after a message

QStringList knownDetailColumns(); // a column of any other name stays empty
bool isNumberColumn(const QString& name);

// The texts of the bill: the columns' names, then a line for each item, numbered from 1.
std::vector<QStringList> detailCells(const DetailColumns& columns, const DetailItems& items);
