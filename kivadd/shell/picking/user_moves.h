#pragma once

#include "kivadd/export.h"
#include "platform/drawing/ids.h"

struct AcGePoint3d;

// Entities that a command shows, placed by the user.

// He moves them, beginning at a point of the current coordinate system. False when he cancels.
KIVADD_API bool letUserMove(const AcDbObjectIdArray& entities, const AcGePoint3d& from);

// What was taken out of a part: he puts it, by its middle, where he wants to have it. A cancel erases it.
KIVADD_API void placeExtracted(const AcDbObjectIdArray& entities);

// He moves a line to where he sees it well, and shows on it its new base point. False when he cancels.
KIVADD_API bool pickBasePoint(AcDbObjectId line, AcGePoint3d& base);
