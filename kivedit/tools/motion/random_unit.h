#pragma once

#include "kivadd/model/furniture_unit.h"

// Whatever the user wants to move as one: a door of several parts, a flap, a pull-out. It turns about its
// axis or slides along it.
class Random_Unit : public FurnitureUnit {
public:
    KIV_CLASS(Random_Unit, FurnitureUnit)

    // It counts as shut from then on.
    void SetMotion(Kiv::MobileStyle style, const AcGePoint3d& from, const AcGePoint3d& to);
    void open() override;

    bool FromObjectId(AcDbObjectId group) override;
    ResbufList PrepareXData() const override;
    void exchange(ItemExchange& items);
    void PrepareObject() override { PrepareKeyPoint({}); }
    bool Rebuild() override; // makes a new unit of the members

    AcDbObjectIdArray members;

private:
    double storedPerShift() const;
};

void MakeMobileUnit(const AcDbObjectIdArray& members, const AcGePoint3d& from, const AcGePoint3d& to,
                    Kiv::MobileStyle style);
bool FindRandomUnitGroup(AcDbObjectId entity, AcDbObjectId& group);
