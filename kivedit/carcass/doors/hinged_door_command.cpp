/*
 * Asks for the four boards around an opening, lets the dialog settle the door, and builds one leaf
 * or two. A Leaf carries place, hinge side and hinge board to whichever builder fits the chosen
 * style.
 */
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivedit/carcass/doors/frame_door.h"
#include "kivedit/carcass/doors/hinge_edges.h"
#include "kivedit/carcass/doors/hinged_door.h"
#include "kivedit/carcass/doors/hinged_door_dialog.h"
#include "kivedit/carcass/steps/opening_sides.h"
#include "kivedit/carcass/steps/reference_boards.h"

namespace {

struct Leaf {
    BoardFrame frame;
    Kiv::DoorOpenStyle side;
    QString carrier; // the handle of the board that takes its hinges
    bool otherHand = false;
};

Leaf MakeSecondLeaf(const Leaf& first, double gap, const Board& right) {
    // Both leaves have the same size. With L 398 and a gap of 2 the second one stands 400 further
    // along, and it hangs on the right board.
    const BoardFrame& frame = first.frame;
    return {frame.movedBy(frame.length() * (frame.L + gap)), otherHand(first.side), right.GetPartHandle(),
            true};
}

bool buildPanelLeaf(const Leaf& leaf, const CRotateDoorDlg& wishes) {
    Rotate_DoorBoard door;
    door.setFrame(leaf.frame);
    door.SetBdStyle(wishes.boardStyle(), wishes.m_StyleData);
    // Frame and style must be set by now, since the groove is mirrored within the board's length.
    if (leaf.otherHand)
        door.MirrorHandleStyles();
    door.HingeAt(leaf.side);
    door.SetFixStyle(wishes.fixStyle());
    door.text = leaf.carrier;
    return door.Rebuild();
}

bool buildFrameLeaf(const Leaf& leaf, const CRotateDoorDlg& wishes) {
    FrameDoor door;
    door.CopyDoorData(wishes.m_FrameDoor, leaf.frame);
    // The wished design is that of the first leaf, so the copy is turned round, not the dialog's
    // own.
    if (leaf.otherHand)
        door.design.exchangeLeftAndRight();
    const HingeAxis axis = hingeAxis(leaf.frame, leaf.side);
    door.mobileStyle = Kiv::MobileStyle::Turns;
    door.axis1 = axis.from;
    door.axis2 = axis.to;
    door.openStyle = leaf.side;
    door.fixStyle = wishes.fixStyle();
    door.text = leaf.carrier;
    return door.Rebuild();
}

} // namespace

void cmd_inlay_door() {
    const UndoStep step;
    ReferenceBoards picked;
    if (!picked.ask({"\n選擇門上板(頂板、望板、橫擱板)：", "\n選擇門下板(底板、橫擱板)：", "\n選擇門左板：",
                     "\n選擇門右板："}))
        return;
    const Board &upper = picked[0], &lower = picked[1];
    const auto [left, right] = findLeftAndRight(picked);
    const std::optional<Opening> opening = orSay(fitOpening(upper, lower, left, right));
    if (!opening)
        return;
    CRotateDoorDlg dialog(*opening);
    if (dialog.exec() != Dialog::OK)
        return;

    const auto buildLeaf = dialog.isFrameDoor() ? buildFrameLeaf : buildPanelLeaf;
    // In the order of DoorOpenStyle, which counts from 1: Up is 3 and finds the upper board at
    // place 2.
    const Board* const carriers[] = {&left, &right, &upper, &lower};
    const Kiv::DoorOpenStyle side = dialog.openStyle();
    const BoardFrame frame =
        opening->front(dialog.covers, dialog.m_left_in, dialog.m_L, dialog.m_W, dialog.m_H);
    const Leaf first{frame, side, carriers[int(side) - 1]->GetPartHandle()};
    // For a double door openStyle gives Left, so the first leaf hangs on the left board. The
    // second is built only if the first succeeded.
    if (buildLeaf(first, dialog) && dialog.m_open_dir == CRotateDoorDlg::Double)
        buildLeaf(MakeSecondLeaf(first, dialog.m_face_clear, right), dialog);
}
