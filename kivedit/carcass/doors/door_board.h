#pragma once

#include "kivedit/carcass/doors/front_board.h"

// The panel of a door, in any outline and with any handle. The hinged and the sliding door derive from it.
class DoorBoard : public FrontBoard {
public:
    KIV_CLASS(DoorBoard, Board)
    DoorBoard() : FrontBoard("門板", "門板") {}

    void SetBdStyle(Kiv::Board_Style style, const tagBoardStyleData& data) override;
    void GetSelectStyle(QStringList& names) const override;

    bool FromObjectId(AcDbObjectId entity) override;
    bool FromObjectId(AcDbObjectId entity, XDataReader& rest) { return ReadFront(entity, rest); }
    ResbufList PrepareXData() const override { return PrepareFrontXData("DoorBoard"); }
};
