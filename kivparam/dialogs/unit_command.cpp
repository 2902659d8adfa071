/*
 * Runs the library dialog and builds the chosen unit at a place picked in the drawing; the same
 * dialog then returns, also after a cancelled prompt, until it ends with anything but kBuild.
 */
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivparam/dialogs/library_dialog.h"
#include "platform/editor/preview.h"

static bool askForPlace(Param_Unit& unit) {
    AcGePoint3d base;
    double angle = 0;
    const auto place = [&] {
        // The second axis is a quarter turn on from the first: at 90 degrees x is (0, 1, 0) and y
        // is (-1, 0, 0).
        const AcGeVector3d x(std::cos(angle), std::sin(angle), 0);
        unit.PlaceAt(base, x, AcGeVector3d::kZAxis.crossProduct(x));
    };
    const Preview shown([&] {
        place();
        unit.Rebuild();
    });
    if (shown.askPoint("\n部件基點:", base) != RTNORM)
        return false;
    const PromptResult turned = shown.askAngle("\n旋轉角:", angle, base);
    // Enter alone gives RTNONE and accepts the angle as it stands.
    if (turned != RTNORM && turned != RTNONE)
        return false;
    place();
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
