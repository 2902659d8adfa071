#pragma once

#include "kivoffice/export.h"
#include "platform/host/workbook.h"

// The quotation as the customer reads it, from the lines of the furniture list below its path.
KIVOFFICE_API Workbook quotationWorkbook(const QStringList& lines);
