#pragma once

// MatList: what is to be cut for each board, from the rough sheet to the banded part.

#include "kivadd/model/hand_off.h"
#include "kivedit/export.h"
#include "platform/drawing/ids.h"

extern const HandOff kFeedingDetail;

// True when the file is written; kFeedingDetail.finish() makes the workbook of it.
KIVEDIT_API bool WriteMatListFile(const AcDbObjectIdArray& boards, int batch);
