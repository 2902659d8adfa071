#pragma once

#include "kivadd/material/material_records.h"
#include "kivadd/model/furniture_part.h"
#include "kivedit/export.h"

// What the user says about a custom part beside its name and number.
struct CustomPartData {
    enum Category : int { BoardLike = 0, Fitting = 1, Purchased = 2 };

    QString specification;
    bool autoVolumeArea = true; // measured on the entity
    double volume = 0;          // cubic metres
    double area = 0;            // square metres
    int category = BoardLike;
    bool autoPrice = true; // made of the materials' prices
    double price = 0;
    std::vector<tagBoardMat> materials;
    bool computable = true; // the entity could be measured the last time; not stored
};

// Any entity that counts as a part in the reports: a turned leg, a cushion, a line that stands for a lamp.
// Unlike other parts it has no block of its own. It lives in the entity's extended data alone, and no
// rebuild touches what the user drew.
class KIVEDIT_API KIV_CustomObj : public FurniturePart, public CustomPartData {
public:
    KIV_CLASS(KIV_CustomObj, FurniturePart)
    KIV_CustomObj();

    bool FromObjectId(AcDbObjectId entity) override;
    bool Rebuild() override;
    void PrepareObject() override {}
    ResbufList PrepareXData() const override;
    void exchange(ItemExchange& items);
    std::vector<ResbufList> OtherLists() const override;

    QString GetSpecs() override { return specification; }

    // An entity that can't be measured ends the measuring, with a warning.
    void UpdateVolumeArea();
    // The dialog; on OK the part is changed and rebuilt.
    void EditProperties();
    // One row for each different material at the library's price, or one for the price that was given.
    void GetInfoForMaterialPriceList(tagBoardMatPriceList& list);

    std::vector<AttributeRow> attributeRows() override;
};
