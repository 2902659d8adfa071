#pragma once

// How the other modules read the catalogue. What they get is what it holds at that moment.
//
//     DowelData dowel;
//     if (ReadHwLibData(label, dowel))
//         drill(dowel.d1, dowel.h1);

#include "partvault/catalogue/records.h"
#include "partvault/export.h"

#include <functional>
#include <memory>
#include <vector>

class CDBRecordset;

// For the two below, which give them records of the kind's own type to fill.
PARTVAULT_API std::shared_ptr<const HwCommonData>
findWholeRecord(const QString& kind, const tagHwLabel& label, std::shared_ptr<HwCommonData> (*newRecord)());
PARTVAULT_API void readWholeRecords(const QString& kind, const std::function<HwCommonData&()>& nextRecord);

// The first item of a kind with this label, or all its items. The record's type tells the kind. False leaves
// the record alone.
template <class Record> bool ReadHwLibData(const tagHwLabel& label, Record& record) {
    const auto found = findWholeRecord(
        Record::kind, label, []() -> std::shared_ptr<HwCommonData> { return std::make_shared<Record>(); });
    if (found)
        record = static_cast<const Record&>(*found);
    return found != nullptr;
}

template <class Record> void ReadHwLibData(std::vector<Record>& records) {
    records.clear();
    readWholeRecords(Record::kind, [&]() -> Record& { return records.emplace_back(); });
}

// The parts that an item is taken apart into, and those that go with it. With a kind, the first of its tables
// that holds the label counts; with an empty one, the last of the whole catalogue. False, and none, without
// such an item.
PARTVAULT_API bool ReadHwDivideAsseInfo(const QString& kind, const tagHwLabel& label,
                                        std::vector<AsseHwData1>& explode,
                                        std::vector<AsseHwData1>& addition);

// The current row of an item table, of `Explode` or of `Addition`. Only the last two have a quantity.
PARTVAULT_API AsseHwData1 attachedItemOf(const CDBRecordset& row);

// For other modules; nothing here calls these.

// The common part of the first item of a kind with this label, or of all its items. False leaves the record
// alone.
PARTVAULT_API bool ReadHwLibData(const QString& kind, const tagHwLabel& label, HwCommonData& record);
PARTVAULT_API void ReadHwLibData(const QString& kind, std::vector<HwCommonData>& records);

// The parts of an item of any kind: both lists, or one of them.
PARTVAULT_API bool ReadHwDivideAsseInfo(const tagHwLabel& label, std::vector<AsseHwData1>& explode,
                                        std::vector<AsseHwData1>& addition);
PARTVAULT_API bool ReadHwDivideAsseInfo(bool explode, const tagHwLabel& label,
                                        std::vector<AsseHwData1>& items);

// Gives an item another model drawing, and makes that one of its kind's drawings.
PARTVAULT_API void hwlib_UpdateDwgName(const QString& kind, const tagHwLabel& label, const QString& drawing);
