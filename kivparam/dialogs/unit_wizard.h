#pragma once

#include "kivparam/units/param_unit.h"

// The four pages on which a unit is designed: name, parameters, boards, motion. It keeps its type, and can't
// take one of the other names. False leaves it as it was.
bool runUnitWizard(Param_Unit& unit, const QStringList& otherNames);

// Assembly records and hardware schemes are designed by outside components. The wizard's buttons for them do
// nothing while none is registered; null takes one back.

struct tagParamBd {
    int serial = 0;
    QString name;
    QString code;
    int orientation = 0;
    std::vector<AcGePoint3d> outline; // a square of 100, closed
};

using AssemblyDesigner = int (*)(const QStringList& parameterNames, std::vector<tagAsseByDim>& cases);
using HardwareDesigner = int (*)(const QStringList& parameterNames, const std::vector<tagParamBd>& boards,
                                 std::vector<ParamUnitHwFix>& schemes);

// For other modules; nothing here calls these.
KIVPARAM_API void kiv_cbrGetParamUnitAsse(AssemblyDesigner designer);
KIVPARAM_API void kiv_cbrGetParamUnitHw(HardwareDesigner designer);
