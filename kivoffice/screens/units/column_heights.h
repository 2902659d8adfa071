#pragma once

#include "kivoffice/screens/units/single_unit.h"

// The columns that stand at the ends of a screen.
AcDbObjectIdArray columnsOf(const FsUnitDesignBase& screen);

// Makes columns as high as the screens that they join ask for now. The user hears of those that join
// something else.
void fitToScreens(const AcDbObjectIdArray& columns);
