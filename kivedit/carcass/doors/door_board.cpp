/*
 * Keeps a door panel's style with its data, lists the door styles and reads the panel from an
 * entity.
 */
#include "kivedit/carcass/doors/door_board.h"

void DoorBoard::SetBdStyle(Kiv::Board_Style newStyle, const tagBoardStyleData& data) {
    style = newStyle;
    styleData = data;
}

void DoorBoard::GetSelectStyle(QStringList& names) const { names += styleNames(kDoors); }

bool DoorBoard::FromObjectId(AcDbObjectId entity) {
    XDataReader rest;
    return FromObjectId(entity, rest);
}
