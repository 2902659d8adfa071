#pragma once

#include "kivhardware/model/catalogue_fitting.h"

// A handle or knob on the front (face 5) of a door: a row of holes about its middle.
class KIVHARDWARE_API FURHandle : public CatalogueFitting<FURHandleData> {
public:
    KIV_CLASS(FURHandle, HardWare)
    FURHandle();

    // Its middle lies at x and y from the door's origin corner; it runs along the length, turned by the
    // degrees. No other face than the front (0) and no other corner than the origin (1) is taken.
    bool PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, int face, double x, double y,
                       int corner, double degrees);
    void PrepareObject() override;
    bool Resettle(const AcGeVector3d& way, const Board& door, const Board* second) override;

    double doorThickness = 0;

protected:
    std::vector<Holes> Drill() const override;
    std::vector<AcGeVector3d> OuterWays() const override { return {Towards(fix[3])}; }
    void OwnItems(ItemExchange& items) override { items(doorThickness); }
};

// False when the catalogue has no handle.
KIVHARDWARE_API bool kiv_GetFirstHandle(tagHwLabel& label);
// A handle on a door, in its groups: turned by the degrees, or along the width. A null id when it can't be
// made.
KIVHARDWARE_API AcDbObjectId placeHandle(const tagHwLabel& label, AcDbObjectId door, double x, double y,
                                         double degrees);
KIVHARDWARE_API AcDbObjectId kiv_AddHandle(AcDbObjectId door, double x, double y, const tagHwLabel& label);
