#pragma once

// The price list: the materials that each different part takes and what they cost, then the fittings and the
// purchased parts.

#include "kivadd/model/hand_off.h"
#include "kivedit/export.h"
#include "platform/drawing/ids.h"

extern const HandOff kPriceList;

// Asks for paint and glue, and for parts that aren't drawn. False when the user cancels, and after a message.
KIVEDIT_API bool WritePriceListFile(const AcDbObjectIdArray& boards, const AcDbObjectIdArray& fittings,
                                    const AcDbObjectIdArray& customParts, int batch);
// Hands the file that was written last to its workbook.
KIVEDIT_API void FinishPriceList();

// Gives a material the factor and price that the library has now, if the last price list was to use those.
void LookUpMatlibPrice(const QString& name, const QString& code, const QString& type,
                       const QString& thickness, double& factor, double& price);
