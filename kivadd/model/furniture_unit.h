#pragma once

#include "kivadd/model/attribute_rows.h"
#include "kivadd/shell/part_kinds.h"

// A part that is made of other parts: a drawer, a frame door, a group that the user moves as one. The drawing
// keeps it as a group, which is the unit's id; one member, the key entity, carries the unit's data. Derived
// units read themselves from the group.
class KIVADD_API FurnitureUnit : public FurniturePart {
public:
    enum Width : int { TextWidth = 19 };

    KIV_CLASS(FurnitureUnit, FurniturePart)

    // Move the unit out, as far as the user says, and back by the amount that it remembers.
    virtual void open() {}
    virtual void close();
    // Remembers how far the unit stands open. It reads the unit anew and writes the list of the key entity.
    bool SetShift(double amount);

    bool IsMirrored() const override { return isMirrored(keyEntity); }
    bool highlight() const override;
    bool unhighlight() const override;

    std::vector<AttributeRow> attributeRows() override { return {}; }

    AcDbObjectId keyEntity;
    Kiv::MobileStyle mobileStyle = Kiv::MobileStyle::Fixed;
    AcGePoint3d axis1; // the axis that it turns about or slides along
    AcGePoint3d axis2;
    QString text;          // for the derived units
    AcGePoint3d reference; // from which a turning unit measures its angle
    double shift = 0;      // radians or millimetres, 0 when it is closed

protected:
    // The start of FromObjectId: takes the group as the unit's id and reads what every part's list begins
    // with. `rest` goes on behind that; `members` are those behind the key entity.
    bool ReadGroup(AcDbObjectId group, XDataReader& rest, AcDbObjectIdArray& members);
    // For PrepareObject: the key entity shows nothing but this point, on a frozen layer.
    void PrepareKeyPoint(const AcGePoint3d& at);
    // The start of Rebuild: makes the key entity, or makes it anew, with the unit's list. The id stays.
    bool BuildKeyEntity();
};
