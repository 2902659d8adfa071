#pragma once

// What the commands for mill caves and the editing of a single one share.

#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

// The user picks a section in the drawing or, with "D", takes one from the library. False when he cancels.
bool PickMillSection(AcDbObjectId& section, AcGePoint3d& base, int kind);
