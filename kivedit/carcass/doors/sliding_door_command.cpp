#include "kivadd/shell/drawing/command_bracket.h"
#include "kivedit/carcass/doors/sliding_door.h"
#include "kivedit/carcass/doors/sliding_door_dialog.h"
#include "kivedit/carcass/steps/opening.h"
#include "kivedit/carcass/steps/opening_sides.h"
#include "kivedit/carcass/steps/reference_boards.h"

void cmd_shift_door() {
    const CCadCommandStart command;
    ReferenceBoards picked;
    if (!picked.ask({"\n選擇頂板(門上板):", "\n請選擇底板(門下板):", "\n選擇左旁板(門左板):",
                     "\n選擇右旁板(門右板):"}))
        return;
    const auto [left, right] = findLeftAndRight(picked);
    const std::optional<Sides> sides = orSay(fitSides(left, right));
    if (!sides)
        return;
    const std::optional<Levels> levels = orSay(fitLevels(picked[0], picked[1], sides->up(), sides->across()));
    if (!levels)
        return;
    CShiftDoorDlg dialog;
    dialog.m_InnerWidth = sides->clearWidth();
    dialog.m_InnerHeight = levels->clearHeight();
    dialog.m_Depth = levels->lower.W;
    if (dialog.exec() != Dialog::OK)
        return;

    const AcGeVector3d across = sides->across(), up = sides->up(), back = sides->back();
    const AcGePoint3d corner =
        sides->left.farFace().orthoProject(levels->lower.p0) + up * (levels->lower.H + dialog.m_down);
    for (const tagShiftDoorData& data : dialog.m_Doors) {
        const AcGePoint3d origin =
            corner + across * data.m_OffsetX + back * (data.m_OffsetFront + data.m_Thick);
        Shift_DoorBoard door;
        door.setFrame(
            BoardFrame::at(origin, across, up, -back, data.m_Width, dialog.doorHeight(), data.m_Thick));
        door.Rebuild();
    }
}
