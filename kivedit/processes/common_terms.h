#pragma once

#include "kivedit/export.h"

#include <QStringList>

#include <array>

// The words of the workshop's documents, which the template of the process sheet offers: part names, step
// names, materials and requirements, each in the user's order.
using CustomTerms = std::array<QStringList, 4>;

bool findTermsFile(QString& path); // "custom.txt"; says so when there is none

KIVEDIT_API void ReadCustomTerms(CustomTerms& terms); // appends
// Never makes the file. With what was read at the start, what another window has written since then stays.
KIVEDIT_API bool WriteCustomTerms(CustomTerms terms, const CustomTerms* atStart = nullptr);
