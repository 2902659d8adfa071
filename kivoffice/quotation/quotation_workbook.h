#pragma once

#include "kivoffice/export.h"
#include "platform/host/workbook.h"

// The quotation as the customer reads it, from the lines of the furniture list below its path.
// With room for descriptions, each product without one gets an empty row to write it in by hand.
KIVOFFICE_API Workbook quotationWorkbook(const QStringList& lines, bool roomForDescriptions = false);
