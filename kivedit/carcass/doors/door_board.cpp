#include "kivedit/carcass/doors/door_board.h"

void DoorBoard::SetBdStyle(Kiv::Board_Style newStyle, const tagBoardStyleData& data) {
    style = newStyle;
    styleData = data;
}

void DoorBoard::GetSelectStyle(QStringList& names) const {
    names += QStringList{"方形",     "圓形",         "方形四角倒圓", "橢圓形",        "帶上摳手",
                         "帶下摳手", "帶摳手帶玻璃", "自定義外形",   "自定義截面形狀"};
}

bool DoorBoard::FromObjectId(AcDbObjectId entity) {
    XDataReader rest;
    return FromObjectId(entity, rest);
}

bool DoorBoard::SetShift(double amount) {
    if (!FromObjectId(id))
        return false;
    shift = amount;
    return Rebuild();
}
