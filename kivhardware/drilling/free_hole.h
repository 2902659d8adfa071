#pragma once

#include "kivhardware/model/hardware.h"

// One hole, in the coordinates of the face that it is drilled into.
struct tagRandomHole {
    bool round = true;
    bool through = false;
    double x = 0, y = 0; // the centre of a round hole, the first corner of a rectangular one
    double radius = 0;
    double length = 0, width = 0; // along x and y
    double depth = 0;
};

// A hole that belongs to no item of the catalogue. It is kept as a fitting, so that its board reports it, but
// stands in no bill.
class KIVHARDWARE_API HoleHardWare : public HardWare {
public:
    KIV_CLASS(HoleHardWare, HardWare)
    HoleHardWare();

    // On a face (1 to 6) of the first board. False for a hole without size.
    bool PrePareHwData(const AcDbObjectIdArray& ids, int face, const tagRandomHole& description);

    bool Resettle(const AcGeVector3d& way, const Board& board, const Board* second) override;

    tagRandomHole hole;

protected:
    bool CutsEdge() const override { return cutsEdge; }
    std::vector<Holes> Drill() const override;
    // It is measured from a corner of its face.
    std::vector<AcGeVector3d> OuterWays() const override {
        return {Towards(fix[3]), -Towards(fix[1]), -Towards(fix[2])};
    }
    void OwnItems(ItemExchange& items) override;

private:
    bool cutsEdge = true; // an older drawing doesn't tell
};
