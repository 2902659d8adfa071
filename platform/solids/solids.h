#pragma once

#include "platform/drawing/curve_entities.h"

#include <optional>

class Prism;
class TopoDS_Shape;

// A flat face bounded by curves.
class AcDbRegion : public AcDbEntity {
public:
    KIV_CLASS(AcDbRegion, AcDbEntity)
    AcDbRegion();
    AcDbRegion(const AcDbRegion&);
    ~AcDbRegion() override;
    std::unique_ptr<AcDbObject> copy() const override;

    // One region of curves that close, in any order. Null when they don't, are not flat, cross themselves or
    // enclose nothing. Segments of length 0 are left out.
    static std::unique_ptr<AcDbRegion> createFromCurves(const std::vector<const AcDbCurve*>& curves);

    double area() const;
    bool getGeomExtents(AcDbExtents& extents) const override;

    const TopoDS_Shape& shape() const;
    void setShape(const TopoDS_Shape& shape);

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;

private:
    friend class AcDb3dSolid;
    std::unique_ptr<TopoDS_Shape> face;
    std::shared_ptr<const Curve> outline; // of a region of one curve
};

namespace AcDb {
enum BoolOperType : int { kBoolUnite, kBoolIntersect, kBoolSubtract };
}

// A solid body. It notes what is to be done to it and works it out in one go when somebody reads the result
// (volume, extents, shape); copies share the work. What can fail without that result fails at once.
class AcDb3dSolid : public AcDbEntity {
public:
    KIV_CLASS(AcDb3dSolid, AcDbEntity)
    AcDb3dSolid();
    AcDb3dSolid(const AcDb3dSolid&);
    ~AcDb3dSolid() override;
    std::unique_ptr<AcDbObject> copy() const override;

    // Each makes the solid anew. Sizes must be above 0. Box, cylinder (along z) and sphere stand centred on
    // the origin.
    bool createBox(double x, double y, double z);
    bool createCylinder(double height, double radius);
    bool createSphere(double radius);
    // Along the region's normal; a negative height goes the other way. The taper angle is in radians,
    // positive makes the far end smaller.
    bool extrude(const AcDbRegion& region, double height, double taper = 0);
    // The region stands square to the path at its start. Corners are mitred.
    bool extrudeAlongPath(const AcDbRegion& region, const AcDbCurve& path);

    // A cutter that misses the solid is no failure. The other solid stays as it is.
    bool booleanOper(AcDb::BoolOperType operation, const AcDb3dSolid& other);
    // Whether the two share any space. The modeller is only asked where that isn't plain to see.
    bool overlaps(const AcDb3dSolid& other) const;

    bool isNull() const; // nothing is left of it, or a step failed when it was worked out
    double volume() const;
    double surfaceArea() const;
    bool getGeomExtents(AcDbExtents& extents) const override;

    TopoDS_Shape shape() const;
    void setShape(const TopoDS_Shape& shape);

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;

private:
    struct Recipe;
    bool start(const TopoDS_Shape& shape);
    bool start(std::optional<Prism> prism);

    std::shared_ptr<Recipe> recipe; // null: no solid yet
    AcGeMatrix3d placement;         // where the recipe's result stands: turned and moved only
};
