#pragma once

#include "kivadd/model/furniture_part.h"

#include "platform/geometry/curves.h"
#include "platform/geometry/matrix.h"

#include <optional>

class AcDb3dSolid;

// What a primitive is, apart from its entity.
struct PrimitiveDesign {
    enum Kind : int { Extrusion = 0, Sphere = 1, Box = 2, Cylinder = 3 };
    enum Operation : int { Unite = 0, Intersect = 1, Subtract = 2 };
    enum : int { NotInBlock = -1 };

    int kind = Sphere;
    int operation = Subtract;
    std::optional<Curve> baseLine;     // the closed curve of an extrusion
    int baseLinePosition = NotInBlock; // its place in the block of a board, counted from the end, from 1
    AcGePoint3d p0;                    // the middle of sphere, box and cylinder
    AcGePoint3d p1{100, 0, 0};         // points on the three axes
    AcGePoint3d p2{0, 100, 0};
    AcGePoint3d p3{0, 0, 100};
    double boxLength = 1000;
    double boxWidth = 1000;
    double radius = 500;
    double height = 1000;
    double taperAngle = 0; // radians

    AcGeMatrix3d toWorld() const;
};

// A simple solid. It stands in the drawing as a part of its own, or belongs to a board, which combines its
// core with it on every rebuild. Copies have the same design but no entity.
class KIVADD_API KivPrimitive : public FurniturePart, public PrimitiveDesign {
public:
    KIV_CLASS(KivPrimitive, FurniturePart)
    KivPrimitive();
    KivPrimitive(const KivPrimitive& other);
    KivPrimitive& operator=(const KivPrimitive& other);

    // Null when the sizes or the base line give no solid.
    std::unique_ptr<AcDb3dSolid> MakePrimitive() const;
    // Reads the base line of an extrusion from the part's block.
    void GetBaseLineId();

    // The record of the primitive, in its own list and in that of a board.
    bool ReadxData(XDataReader& list);
    void exchange(ItemExchange& items);

    bool FromObjectId(AcDbObjectId entity) override;
    ResbufList PrepareXData() const override;
    void PrepareObject() override;
    std::vector<AttributeRow> attributeRows() override;

    // For other modules; nothing here calls this.
    ResbufList PrexData() const; // the record alone
};
