#pragma once

// The kinds of hardware. Their tables, the readers and the conversion of old library files all follow this
// one description.

#include "partvault/catalogue/records.h"

#include <QString>

#include <variant>
#include <vector>

struct HwColumn {
    static constexpr int kNotInOldFile = -1;

    // Its type is the column's. It may be applied only to a record of the column's kind.
    using Member = std::variant<double HwCommonData::*, int HwCommonData::*, bool HwCommonData::*,
                                QString HwCommonData::*>;

    QString name;
    Member member;
    int oldOffset = kNotInOldFile; // in a record of the old library file
    int longest = 0, oldWidth = 0; // of a text, in characters
    bool coded = false;            // the table holds a code, the record and the old file its name
    int oldValue = 0;              // what holds for the old items where their file says nothing
    double least = 0;              // that can be typed; an older catalogue may hold anything

    HwColumn from(double lowest) const {
        HwColumn limited = *this;
        limited.least = lowest;
        return limited;
    }

    template <class Value> bool holds() const {
        return std::holds_alternative<Value HwCommonData::*>(member);
    }
};

// A kind's library file of older releases: records of one size, which begin with the label.
struct OldLibraryFile {
    QString name; // empty for a kind that had no such file
    int recordSize = 0, priceOffset = 0, sourceOffset = 0;
    QString defaultName; // of the items that are flagged to have it
    QString onlyName;    // where kinds share a file: the name of this one's items
};

struct HwKind {
    QString name; // and that of its main table
    OldLibraryFile oldFile;
    std::vector<HwColumn> columns; // after those that all kinds have
};

const std::vector<HwKind>& hardwareKinds();
const HwKind* findHardwareKind(const QString& name); // whatever the case

// 名稱 to 說明, which the attached items have too.
const std::vector<HwColumn>& commonColumns();
// A column of a kind's items or, for no kind, of the attached ones; null for one that no record has.
const HwColumn* findColumn(const QString& kind, const QString& name);
