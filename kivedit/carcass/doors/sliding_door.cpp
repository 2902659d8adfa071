#include "kivedit/carcass/doors/sliding_door.h"

#include "kivadd/model/motion.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivadd/shell/drawing/own_group.h"
#include "kivadd/shell/drawing/picking.h"
#include "kivadd/shell/message_windows.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"

static double draggedWay(const Board& door) {
    const TemporaryUcs ucs(worldToUcs(door.p0), worldToUcs(door.p1), worldToUcs(door.p2));
    const DragDisplay display;
    acutPrintf("\n滑動位移:");
    AcGePoint3d to;
    return kiv_Grdraw(to, false, true, false, 0, 0, false, door.W, door.H, door.L) ? to.x : 0;
}

void Shift_DoorBoard::open() { SlideBy(draggedWay(*this)); }

void Shift_DoorBoard::close() { SlideBy(-shift); }

void Shift_DoorBoard::SlideBy(double way) {
    if (std::abs(way) < kClosed)
        return;
    const OwnGroupOnly group(id);
    slidePart(id, (p1 - p0).normal() * way);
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
