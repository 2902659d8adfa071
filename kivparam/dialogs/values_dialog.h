#pragma once

#include "kivparam/dialogs/schematic.h"
#include "kivparam/units/param_unit.h"

// The parameters whose values the caller gives. A unit that lacks one is of no use to it.
QStringList callersParameters(KivParamUnit::CallType caller);

// The values of the other parameters, set just before the unit is built.
class CParamUnitCreateDlg : public FoldingDialog {
public:
    CParamUnitCreateDlg(const Param_Unit& unit, KivParamUnit::CallType caller);
    void onInit() override;

    Param_Unit unit;

private:
    tagParamData* selected();
    void showDescription();
    void changeValue();

    QStringList givenByCaller;
};
