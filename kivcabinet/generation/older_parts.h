#pragma once

#include "kivcabinet/model/kitchen.h"
#include "platform/drawing/ids.h"

// What earlier releases have drawn. Those parts don't say what they belong to, so the place decides. It is
// all or nothing: what isn't the run whole may be another kitchen that overlaps it.
struct OlderParts {
    AcDbObjectIdArray parts;
    bool hasOthers = false; // there is a kitchen, but not this run
};
OlderParts findOlderParts(GroundKitchenCabinet run);
OlderParts findOlderParts(WallKitchenCabinet run);
