#pragma once

#include "kivadd/export.h"

#include <QString>

// "15mm" will do, and so do the wide digits of a Chinese keyboard. False, after a warning that names the
// field, for a text that begins with no number, or with one that would lose digits, as "13,5" would.
KIVADD_API bool isNumberOrEmpty(const QString& field, const QString& typed);

// What a number of a record can be. An edit of a dialog has range() for that. This is for cells of a table,
// and for dialogs where a value that was stored long ago may stay.
struct FieldRange {
    double least = -1e9, most = 1e9;

    bool holds(double value) const { return value >= least && value <= most; }
};

// False, after a warning that names the field, for a number that can't be meant.
KIVADD_API bool fitsRange(const QString& field, double value, const FieldRange& range);
