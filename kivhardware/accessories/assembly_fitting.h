#pragma once

#include "kivhardware/model/catalogue_fitting.h"

// A fitting that stands by itself, a foot for instance: its model drawing at a point. It joins no boards and
// drills nothing, but the lists count it.
class KIVHARDWARE_API AsseHw : public CatalogueFitting<AsseHwData> {
public:
    KIV_CLASS(AsseHw, HardWare)
    AsseHw();

    // Turned about the Z axis by the angle, in radians.
    bool PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const AcGePoint3d& point,
                       double angle);

protected:
    std::vector<Holes> Drill() const override { return {}; }
    void GetDwgBlockCords() override;
};
