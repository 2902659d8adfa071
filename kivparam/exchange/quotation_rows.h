#pragma once

// The quotation that comes with imported cabinets. One entity keeps its rows as the renderer wrote them,
// where every program counts them. Others all over the cabinets keep spare copies that only we know: erasing
// some doesn't lose it, and copying them doesn't double it.

#include "kivadd/model/hand_off.h"
#include "platform/drawing/ids.h"

#include <QStringList>

#include <vector>

void WriteZelQuotationRows(const AcDbObjectIdArray& imported, const QStringList& rows);
void ReadZelQuotationRows(AcDbObjectId entity, QStringList& rows);

struct tagCabinetReport {
    QString group;
    QStringList texts; // five
    qint64 quantity = 0;
    QString unit;
    double price = 0;
};

// Rows that differ only in their quantity and in capitals become one, in the place of the first.
void MergeQuotationRows(std::vector<tagCabinetReport>& rows);

extern const HandOff kImportedQuotation;
