#include "kivoffice/screens/commands/screen_views.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/messages.h"
#include "kivoffice/screens/commands/solid_form.h"
#include "kivoffice/screens/model/fold_screen_base.h"
#include "kivoffice/screens/model/plan_view.h"

namespace {

AcDbObjectIdArray selectScreens() {
    AcDbObjectIdArray screens;
    selectParts(screens, isScreen, false, "\n選擇屏風:");
    return screens;
}

void SetScreensSolidFlag(bool solid) {
    const CCadCommandStart command;
    setSolidForm(selectScreens(), solid);
}

} // namespace

void kiv_ShowFsFace1Face2() {
    const CCadCommandStart command;
    bool shown = false;
    for (FoldScreenBase& screen : opened<FoldScreenBase>(selectScreens())) {
        screen.DisPlayFace1Face2();
        shown = true;
    }
    if (shown)
        kiv_PressKeyToGoon(); // the end of the command wipes the numbers away
}

void cmd_ShowFsFace1Face2() { kiv_ShowFsFace1Face2(); }
void cmd_FsBuild2d3d() { SetScreensSolidFlag(true); }
void cmd_FsBuild2d() { SetScreensSolidFlag(false); }

void cmd_FsTransToPlan() {
    const UndoStep step;
    kiv_FsTransToPlan();
}
