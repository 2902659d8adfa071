/*
 * Answers questions about a door from one of its entities. A board that turns is closed and asked
 * directly; otherwise the unit around the entity is tried as a frame door. Both public functions
 * use asHingedDoor(), which checks the class before it casts.
 */
#include "kivedit/carcass/doors/door_hooks.h"

#include "kivadd/model/part_factory.h"
#include "kivedit/carcass/doors/frame_door.h"
#include "kivedit/carcass/doors/hinged_door.h"
#include "kivedit/shell/units.h"

static const Rotate_DoorBoard* asHingedDoor(const Board* board) {
    const bool hinged = board && board->kivIsKindOf(Rotate_DoorBoard::GetThisClass());
    return hinged ? static_cast<const Rotate_DoorBoard*>(board) : nullptr;
}

void CheckDoorPart(AcDbObjectId& entity, bool& isDoor, Kiv::DoorFixStyle& fixing) {
    const std::unique_ptr<Board> board = openAs<Board>(entity);
    if (!board)
        return;
    if (board->mobileStyle == Kiv::MobileStyle::Turns) {
        isDoor = true;
        board->close();
        // A board may turn without being a Rotate_DoorBoard. It still counts as a door, but
        // `fixing` keeps the caller's value.
        if (const Rotate_DoorBoard* door = asHingedDoor(board.get()))
            fixing = door->GetFixStyle();
    } else if (FrameDoor door; door.FromObjectId(unitHolding(entity, "FrameDoor"))) {
        isDoor = true;
        door.close();
        door.highlight();
        fixing = door.fixStyle;
        if (!door.HingedPiece().isNull())
            entity = door.HingedPiece();
    }
}

bool GetRotateDoorOpenStyle(Board* board, Kiv::DoorOpenStyle& side) {
    const Rotate_DoorBoard* door = asHingedDoor(board);
    if (door)
        side = door->GetOpenStyle();
    return door != nullptr;
}
