#pragma once

#include "platform/drawing/ids.h"

class QString;

// The groups that hold the entity and are units of this class ("Drawer").
AcDbObjectIdArray unitsHolding(AcDbObjectId entity, const QString& className);
AcDbObjectId unitHolding(AcDbObjectId entity, const QString& className); // the first; null when there is none
