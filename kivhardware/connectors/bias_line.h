#pragma once

#include "kivhardware/model/catalogue_fitting.h"

// The straight double-ended eccentric, for two pieces in one plane: a cam in each, and one rod between them.
class KIVHARDWARE_API BiasLine2 : public CatalogueFitting<BiasLine2Data> {
public:
    KIV_CLASS(BiasLine2, HardWare)
    BiasLine2() { name = "直線雙頭偏心件"; }

    // `joint` lies where the pieces meet, in the face that gets the cams; `inwards` leads from there through
    // the thickness. False when the two directions span no plane.
    bool PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const AcGePoint3d& joint,
                       const AcGeVector3d& intoFirst, const AcGeVector3d& inwards, bool evenlySplit,
                       double rodLength);

    bool UpdateHoleData() override; // also fails when the first piece would take the whole rod, or none of it

    bool evenlySplit = true;
    double rodLength = 20; // otherwise: so much of the rod is in the first piece

protected:
    std::vector<Holes> Drill() const override;
    void OwnItems(ItemExchange& items) override;
};
