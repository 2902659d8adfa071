#pragma once

// Where a door turns, whether it is a panel or a frame. Its frame has the length across, the width up and the
// thickness out of the carcass.

#include "kivadd/boardshape/board_frame.h"
#include "kivadd/shell/part_kinds.h"

// Along the front face: upwards for a door that is hinged at a side, from left to right for a flap.
struct HingeAxis {
    AcGePoint3d from, to;
};
HingeAxis hingeAxis(const BoardFrame& door, Kiv::DoorOpenStyle side);

// The point by which the user turns the door.
AcGePoint3d middleOfFront(const BoardFrame& door);

bool isFlap(Kiv::DoorOpenStyle side);
Kiv::DoorOpenStyle otherHand(Kiv::DoorOpenStyle side); // right for left; a flap stays as it is
