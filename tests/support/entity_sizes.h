#pragma once

#include "platform/drawing/entity.h"

// As the drawing shows them; a test fails that asks for something that isn't there.
AcDbExtents extentsOf(AcDbObjectId entity);
double volumeOf(AcDbObjectId entity); // of all its solids
