#pragma once

#include "kivoffice/screens/units/single_unit.h"

// The columns at the ends of a drawn screen that stand as high as their style wants beside the screens there.
// Any other height is the user's own.
AcDbObjectIdArray columnsByRule(AcDbObjectId screen);

// Makes such columns fit again when a screen has changed.
void fitToScreens(const AcDbObjectIdArray& columns);
