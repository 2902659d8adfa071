#pragma once

#include "kivedit/carcass/doors/door_board.h"

// A door that slides along its length. Its shift is the way that it has gone.
class Shift_DoorBoard : public DoorBoard {
public:
    KIV_CLASS(Shift_DoorBoard, DoorBoard)
    Shift_DoorBoard() { name = "滑動板"; }

    void open() override; // the user drags it
    void close() override;
    bool takesFittings() const override { return false; }

    bool FromObjectId(AcDbObjectId entity) override;
    ResbufList PrepareXData() const override;

private:
    void SlideBy(double way);
};
