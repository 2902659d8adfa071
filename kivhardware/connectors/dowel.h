#pragma once

#include "kivhardware/connectors/joint_fitting.h"

// A round dowel between the edge of the first board and the face of the second.
class KIVHARDWARE_API Dowel : public JointFitting<DowelData> {
public:
    KIV_CLASS(Dowel, HardWare)
    Dowel() { name = "圓榫"; }

    // At a distance along a narrow face (1 to 4) of the first board, or along an edge of its outline. The
    // axis lies `offset` below face 5 with `side`, otherwise below face 6.
    bool PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board* first, int face,
                       bool side, double position, double offset);
    bool PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board* first,
                       const AcGePoint3d& p1, const AcGePoint3d& p2, bool side, double position,
                       double offset);

    double offset = 0;

protected:
    std::vector<Holes> Drill() const override;
    void OwnItems(ItemExchange& items) override;
};
