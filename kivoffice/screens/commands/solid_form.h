#pragma once

#include "platform/drawing/ids.h"

bool isScreen(AcDbObjectId entity);

// Makes the screens among the entities solids, or marks in plan. What has that form already, and what is no
// screen, is left alone.
void setSolidForm(const AcDbObjectIdArray& entities, bool solid);
