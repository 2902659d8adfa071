#pragma once

#include "kivadd/model/furniture_part.h"
#include "kivoffice/screens/columns/column_types.h"

// Where a column takes a screen: the screen's end comes to `point`, and it runs from there to `direction`.
struct ColumnSocket {
    AcGePoint3d point, direction;
};

// A post that joins screens, or a trim that closes one. Its geometry is a drawing that the user made once and
// is never made anew: the reference is moved onto the screens and stretched to their height. The sockets move
// with it, so read the column again after a move.
class KIVOFFICE_API FsColoum : public FurniturePart {
public:
    KIV_CLASS(FsColoum, FurniturePart)
    FsColoum();

    bool FromObjectId(AcDbObjectId entity) override;
    bool FromObjectId(AcDbObjectId entity, XDataReader& rest);
    ResbufList PrepareXData() const override;
    void exchange(ItemExchange& items);
    bool SetColoumXdata() { return WriteLists(); }
    void PrepareObject() override {}
    bool Rebuild() override { return SetColoumXdata(); } // its solids are those of its drawing

    // Socket k, from 1, as the two points that kiv_FsAssemble aims at.
    bool GetAssePt(int k, AcGePoint3d& point, AcGePoint3d& towards) const;
    // Stretches the entity; a height of 0 or below changes nothing.
    void ChangeHeight(double newHeight);
    // Finishes a column that was put on its screens: height, stored items, layer and colour.
    void ModifyColoum(double newHeight);

    std::vector<AttributeRow> attributeRows() override;

    FsClmType type = FsClmType::End;
    QString style; // of the screens that it fits
    std::vector<ColumnSocket> sockets;
    double height = 0;

private:
    // Written as they were read.
    double reservedReal1 = 0, reservedReal2 = 0;
    QString reservedText1, reservedText2;
};

// Another module may have a class of its own for the columns of a style; null for other styles.
using ColumnFactory = std::unique_ptr<FsColoum> (*)(const QString& style);
std::unique_ptr<FsColoum> CreateColoumPart(const QString& style);

// For other modules; nothing here calls these.
KIVOFFICE_API void kiv_RegClmPtrFunction(ColumnFactory factory);
