#pragma once

#include "kivhardware/connectors/joint_fitting.h"

// The eccentric connector: a cam in a large face of the first board pulls on a bolt in the second, against
// which the first one ends.
class KIVHARDWARE_API BiasConnector : public JointFitting<BiasConnectorData> {
public:
    KIV_CLASS(BiasConnector, HardWare)
    BiasConnector();

    // At a distance along a narrow face (1 to 4) of the first board, or along an edge of its outline. With
    // `side` the cam sits in face 5, otherwise in face 6.
    bool PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board* first, int face,
                       bool side, double position);
    bool PrePareHWData(const tagHwLabel& label, const AcDbObjectIdArray& ids, const Board* first,
                       const AcGePoint3d& p1, const AcGePoint3d& p2, bool side, double position);

    void PrepareObject() override;
    std::vector<AttributeRow> attributeRows() override;

    bool middle = false; // the bolt runs at half the thickness, whatever the item says

protected:
    std::vector<Holes> Drill() const override;
    void OwnItems(ItemExchange& items) override;
    void GetDwgBlockCords() override;

private:
    QString ModelFile();
};

// How far the bolt of that item runs below the cam's face. False without such an item.
KIVHARDWARE_API bool kiv_GetBiasOffset(const tagHwLabel& label, double& offset);

// Whether the entity is an eccentric connector or a dowel, and of no class derived from them.
KIVHARDWARE_API bool kiv_IsBiasDowel(AcDbObjectId entity);
