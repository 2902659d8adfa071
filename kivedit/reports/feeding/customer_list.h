#pragma once

// CL_MatList: sheets, strips and bands with their prices, as one customer's workbook takes them.

#include "kivadd/model/hand_off.h"
#include "platform/drawing/ids.h"

extern const HandOff kCustomerList;

// Asks for the size of a sheet and the exchange rate. True when the file is written.
bool WriteClMatListFile(const AcDbObjectIdArray& boards);
