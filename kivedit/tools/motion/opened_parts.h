#pragma once

#include "platform/drawing/ids.h"

// Shuts the doors among the entities, and the drawers, frame doors and units that they belong to.
void ResetOpenedParts(const AcDbObjectIdArray& entities);
