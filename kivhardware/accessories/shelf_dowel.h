#pragma once

#include "kivhardware/model/catalogue_fitting.h"

// A pin in the side of a cabinet (the second board) on which a shelf (the first) rests, with spare holes
// above and below it.
class KIVHARDWARE_API ShelfDowel : public CatalogueFitting<ShelfDowelData> {
public:
    KIV_CLASS(ShelfDowel, HardWare)
    ShelfDowel() { name = "擱板銷"; }

    // At a distance from p1 along the shelf's edge to p2. A caller that measures from the end has reversed
    // the distance already.
    bool PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board* shelf,
                       const AcGePoint3d& p1, const AcGePoint3d& p2, double distance, bool fromEnd, int above,
                       int below, double pitch);
    // Puts it under the shelf and into the second board's face, as near as can be to a point of the edge.
    bool Seat(const Board& shelf, AcGePoint3d point, const AcGeVector3d& along);
    void PrepareObject() override;
    bool Resettle(const AcGeVector3d& way, const Board& shelf, const Board* side) override;
    bool SettleInJoint(const Board& shelf) override;

    static constexpr int kMostSpareHoles = 200;
    int sparesAbove = 0, sparesBelow = 0;
    double pitch = 32;

protected:
    std::vector<Holes> Drill() const override;
    Holes Bearings(size_t board) const override;
    std::vector<AcGeVector3d> OuterWays() const override { return {-Towards(fix[2])}; }
    void OwnItems(ItemExchange& items) override;

private:
    AcGePoint3d Mouth(int stepsUp) const;
};
