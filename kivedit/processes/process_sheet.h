#pragma once

#include "kivadd/model/hand_off.h"
#include "platform/drawing/ids.h"

// The process sheet: for each different board the steps that it goes through in the workshop.
extern const HandOff kProcessSheet;

// Asks for the scheme. True when the file is written, and kProcessSheet.finish() can follow.
bool WriteProcedureFile(const AcDbObjectIdArray& boards);
