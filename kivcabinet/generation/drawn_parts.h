#pragma once

#include "kivcabinet/model/kitchen.h"
#include "platform/drawing/ids.h"

// What stands in the drawing where the run was last generated: its boards and their fittings, and its library
// units. Other things on and under the worktop don't count.
AcDbObjectIdArray drawnPartsOf(GroundKitchenCabinet run);
AcDbObjectIdArray drawnPartsOf(WallKitchenCabinet run);
