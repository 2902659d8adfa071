#pragma once

#include "kivadd/model/hand_off.h"
#include "kivedit/reports/bill/detail_columns.h"
#include "platform/geometry/points.h"

// The bill of materials as a table in the drawing and as a workbook.

struct DetailOutput {
    int blankRows = 0; // at the top of the drawn table
    bool inch = false;
    bool excel = false;
};

// Lets the user add what isn't drawn, puts the rows in order, and asks where the table is to stand.
KIVEDIT_API void OutputDetailTable(DetailLists lists, const DetailOutput& output);

// The table grows upwards from its header, above a title block whose lower right corner is given.
void DrawDetailTable(const AcGePoint2d& corner, const DetailColumns& columns, const DetailItems& items,
                     int blankRows);
KIVEDIT_API void WriteDetailHandOff(const DetailColumns& columns, const DetailItems& items, bool inch);

extern const HandOff kDetailTable;
