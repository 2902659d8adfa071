#pragma once

#include "kivhardware/model/catalogue_fitting.h"

// A concealed hinge. It drills its cup into the door and nothing into the board that carries the door.
class KIVHARDWARE_API Hinge : public CatalogueFitting<HingeData> {
public:
    KIV_CLASS(Hinge, HardWare)
    Hinge() { name = "鉸鏈"; }

    // On the door's edge that is nearest to the board, in the face towards it. The distance runs from the
    // origin along a length edge, from the far end along a width edge. False for parallel boards.
    bool PrePareHWData(const tagHwLabel& label, const Board& door, const Board& carrier, double distance);

protected:
    std::vector<Holes> Drill() const override;
    bool HangsAnywhere() const override { return true; }
    std::vector<AcGeVector3d> OuterWays() const override { return {-Towards(fix[2]), -Towards(fix[3])}; }
};

// The ids are the door and the board that carries it; the hinge joins the groups of the second.
KIVHARDWARE_API void kiv_HingeFix(const tagHwLabel& label, const AcDbObjectIdArray& ids, double distance);
