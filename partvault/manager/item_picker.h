#pragma once

#include "partvault/catalogue/records.h"
#include "partvault/export.h"

#include <optional>

class CDBRecordset;

// Lets the user pick any item of the catalogue, and a quantity. False leaves the item and the kind alone.
PARTVAULT_API bool HwSelectAsseHw(AsseHwData1& item, QString& kind);

// The left side of rows of HwRelation: it offers only what may go with this table and specification.
struct Relation {
    QString table, specification;
};

// Parts follow each other: the first is related to the item's table, each further one to the part before.
// None when HwRelation says nothing about it.
std::optional<Relation> relationForNextPart(const QString& itemTable, const QStringList& partSpecifications);

struct PickedItem {
    QString table;
    int id;
    int quantity;

    CDBRecordset read() const;
};

std::optional<PickedItem> pickItem(const std::optional<Relation>& filter = {});

// For other modules; nothing here calls these.
PARTVAULT_API bool HwSelectAsseHw(AsseHwData1& item);
