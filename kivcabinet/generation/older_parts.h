#pragma once

#include "kivcabinet/model/kitchen.h"
#include "platform/drawing/ids.h"

// What earlier releases have drawn. Those parts don't say what they belong to, so the place decides: it is
// this run where cabinets have their two sides, and no other sides stand in any.
struct OlderParts {
    AcDbObjectIdArray parts;
    bool isWhole = false;       // else it may be another run that is like this one so far
    AcDbObjectIdArray others{}; // of another kitchen that stands there, or of a part of one
};
OlderParts findOlderParts(const KitchenCabinet& run);
