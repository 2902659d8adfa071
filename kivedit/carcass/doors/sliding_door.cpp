#include "kivedit/carcass/doors/sliding_door.h"

#include "kivadd/model/motion.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/message_windows.h"
#include "kivadd/shell/picking/picking.h"
#include "platform/editor/output.h"

static double draggedWay(const Board& door) {
    const TemporaryUcs ucs(door.p0, door.p1, door.p2);
    const DragDisplay display;
    acutPrintf("\n滑動位移:");
    AcGePoint3d to;
    return kiv_Grdraw(to, {.way = BoxDrag::AlongX, .sizeX = door.L, .sizeY = door.W, .sizeZ = door.H}) ? to.x
                                                                                                       : 0;
}

void Shift_DoorBoard::open() { SlideBy(draggedWay(*this)); }

void Shift_DoorBoard::close() { SlideBy(-shift); }

void Shift_DoorBoard::SlideBy(double way) {
    if (movePart(id, {Kiv::MobileStyle::Slides, p0, p1}, way))
        SetShift(shift + way);
}

bool Shift_DoorBoard::FromObjectId(AcDbObjectId entity) {
    XDataReader rest;
    if (!DoorBoard::FromObjectId(entity, rest))
        return false;
    rest.skip(); // the class's name
    shift = rest.real(XCode::Distance);
    if (IsMirrored()) // its length runs the other way now
        shift = -shift;
    return rest.ok();
}

ResbufList Shift_DoorBoard::PrepareXData() const {
    ResbufList list = DoorBoard::PrepareXData();
    list.insert(list.end(), {{XCode::Text, "Shift_DoorBoard"}, {XCode::Distance, shift}});
    return list;
}
