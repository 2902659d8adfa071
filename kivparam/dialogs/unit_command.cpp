#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivparam/dialogs/library_dialog.h"
#include "platform/editor/prompts.h"

static bool askForPlace(Param_Unit& unit) {
    AcGePoint3d base;
    double angle = 0;
    if (acedGetPoint("\n部件基點:", base) != RTNORM)
        return false;
    const PromptResult turned = acedGetAngle("\n旋轉角:", angle, &base);
    if (turned != RTNORM && turned != RTNONE)
        return false;
    const AcGeVector3d x(std::cos(angle), std::sin(angle), 0);
    unit.PlaceAt(base, x, AcGeVector3d::kZAxis.crossProduct(x));
    return true;
}

void cmd_ParamUnit() {
    const CCadCommandStart command;
    const IconOff iconOff;
    CParamUnitLibDlg dialog;
    while (dialog.exec() == CParamUnitLibDlg::kBuild) {
        if (askForPlace(dialog.chosen))
            dialog.chosen.Rebuild();
    }
}
