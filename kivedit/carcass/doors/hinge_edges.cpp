/*
 * Finds a door's turning edge and the middle of its front from its frame alone.
 */
#include "kivedit/carcass/doors/hinge_edges.h"

HingeAxis hingeAxis(const BoardFrame& door, Kiv::DoorOpenStyle side) {
    AcGePoint3d from = door.p0 + door.thickness() * door.H;
    // Left and Down start at the front corner over p0. With L 600 and W 2000, Right starts 600
    // along the length and Up 2000 up the width.
    if (side == Kiv::DoorOpenStyle::Right)
        from += door.length() * door.L;
    else if (side == Kiv::DoorOpenStyle::Up)
        from += door.width() * door.W;
    return {from, from + ((isFlap(side) ? door.p1 : door.p2) - door.p0)};
}

AcGePoint3d middleOfFront(const BoardFrame& door) {
    return door.p0 + door.length() * (door.L / 2) + door.width() * (door.W / 2) + door.thickness() * door.H;
}

bool isFlap(Kiv::DoorOpenStyle side) {
    return side == Kiv::DoorOpenStyle::Up || side == Kiv::DoorOpenStyle::Down;
}

Kiv::DoorOpenStyle otherHand(Kiv::DoorOpenStyle side) {
    using enum Kiv::DoorOpenStyle;
    return side == Left ? Right : side == Right ? Left : side;
}
