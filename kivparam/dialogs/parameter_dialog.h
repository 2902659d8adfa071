#pragma once

#include "kivparam/units/parameters.h"
#include "platform/dialogs/dialog.h"

// Name, value and description of one driving parameter. After OK the name is trimmed, and can stand in an
// expression.
struct CParamUnitParamDlg : Dialog {
    tagParamData parameter;

    CParamUnitParamDlg();
    void onOk() override;
};

QStringList namesOf(const ParamList& parameters);
