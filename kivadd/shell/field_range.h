#pragma once

#include "kivadd/export.h"

#include <QString>

// "15mm" will do, and so do the wide digits of a Chinese keyboard. False for a text that begins with no
// number, or with one that would lose digits, as "13,5" would.
KIVADD_API bool isNumberOrEmpty(const QString& typed);
// The same, but false comes after a warning that names the field.
KIVADD_API bool fitsNumber(const QString& field, const QString& typed);

// False, after a warning that names the field, for a number that can't be meant. An edit of a dialog has
// range() for that. This is for cells of a table, and for dialogs where a value that was stored long ago may
// stay.
KIVADD_API bool fitsRange(const QString& field, double value, double least);
