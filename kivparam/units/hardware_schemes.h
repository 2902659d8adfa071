#pragma once

#include "kivparam/units/unit_records.h"
#include "platform/drawing/ids.h"

// Places the fittings of a scheme between its boards, as far as they were built. Its rules see the length
// of the edge as the parameter "FixL"; a parameter of that name is gone afterwards.
void placeHardwareScheme(const ParamUnitHwFix& scheme, const AcDbObjectIdArray& boards,
                         ParamList& parameters);
