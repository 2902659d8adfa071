#pragma once

#include "platform/drawing/ids.h"

class QString;

// The first group that holds the entity and is a unit of this class ("Drawer"); null when there is none.
AcDbObjectId unitHolding(AcDbObjectId entity, const QString& className);
AcDbObjectIdArray unitsHolding(AcDbObjectId entity); // of any class
