#pragma once

#include "platform/drawing/entity.h"
#include "platform/geometry/curves.h"

// Lines, arcs and outlines. Parameters run as the pure curves of platform/geometry/curves.h run; this class
// only joins them to the drawing.
class AcDbCurve : public AcDbEntity {
public:
    KIV_CLASS(AcDbCurve, AcDbEntity)

    virtual Curve curve() const = 0; // as a plain value, for everything that geometry does with it
    // False, and nothing changes, when this entity can't hold a curve of that shape.
    virtual bool setCurve(const Curve& curve) = 0;
    // The entity that holds a curve of this shape.
    static std::unique_ptr<AcDbCurve> create(const Curve& curve);

    virtual bool isClosed() const = 0;
    bool isPlanar(AcGePlane* plane = nullptr) const; // a line is planar too, in any plane that holds it
    bool getStartPoint(AcGePoint3d& point) const;
    bool getEndPoint(AcGePoint3d& point) const;
    double length() const;
    bool getArea(double& area) const;
    bool getPointAtDist(double distance, AcGePoint3d& point) const;
    bool getFirstDeriv(const AcGePoint3d& at, AcGeVector3d& derivative) const;
    bool getClosestPointTo(const AcGePoint3d& given, AcGePoint3d& onCurve) const;

    // Points along the curve, first to last, each arc in the given number of steps.
    std::vector<AcGePoint3d> points(int stepsPerArc) const;

    // A positive distance goes to the right of the direction of travel.
    bool getOffsetCurves(double distance, std::vector<std::unique_ptr<AcDbCurve>>& curves) const;

    bool getGeomExtents(AcDbExtents& extents) const override;
    EntityList explode() const override; // outlines and paths into their segments

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;
};

// The shape's fields are the entity's own.
template <class Shape> class ShapedCurve : public AcDbCurve, public Shape {
public:
    ShapedCurve() = default;
    explicit ShapedCurve(Shape shape) : Shape(std::move(shape)) {}

    Curve curve() const override { return {static_cast<const Shape&>(*this)}; }
    bool setCurve(const Curve& curve) override {
        const Shape* given = std::get_if<Shape>(&curve.shape);
        if (given)
            Shape::operator=(*given);
        return given;
    }
};

class AcDbLine : public ShapedCurve<LineShape> {
public:
    KIV_OBJECT(AcDbLine, AcDbCurve)
    AcDbLine() = default;
    AcDbLine(const AcGePoint3d& start, const AcGePoint3d& end) : ShapedCurve({start, end}) {}
    bool isClosed() const override { return false; }
};

// Centre and points in world coordinates; angles count from the x axis of the plane that the normal fixes.
class AcDbCircle : public AcDbCurve {
public:
    KIV_OBJECT(AcDbCircle, AcDbCurve)
    AcDbCircle() = default;
    AcDbCircle(const AcGePoint3d& center, const AcGeVector3d& normal, double radius)
        : center(center), normal(normal), radius(radius) {}
    Curve curve() const override;
    bool setCurve(const Curve& curve) override;
    bool isClosed() const override { return true; }
    bool getGeomExtents(AcDbExtents& extents) const override;

    AcGePoint3d center;
    AcGeVector3d normal{0, 0, 1};
    double radius = 0;
    double thickness = 0; // along the normal, may be negative; counts in the extents

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;
};

class AcDbArc : public ShapedCurve<ArcShape> {
public:
    KIV_OBJECT(AcDbArc, AcDbCurve)
    AcDbArc() = default;
    AcDbArc(const AcGePoint3d& center, const AcGeVector3d& normal, double radius, double start, double end)
        : ShapedCurve({center, normal, radius, start, end}) {}
    Curve curve() const override;
    bool isClosed() const override { return false; }
};

class AcDbEllipse : public ShapedCurve<EllipseShape> {
public:
    KIV_OBJECT(AcDbEllipse, AcDbCurve)
    AcDbEllipse() = default;
    AcDbEllipse(const AcGePoint3d& center, const AcGeVector3d& normal, const AcGeVector3d& majorAxis,
                double radiusRatio, double start = 0, double end = fullTurn)
        : ShapedCurve({center, normal, majorAxis, radiusRatio, start, end}) {}
    Curve curve() const override;
    bool isClosed() const override;
};

class AcDbSpline : public ShapedCurve<SplineShape> {
public:
    KIV_OBJECT(AcDbSpline, AcDbCurve)
    bool isClosed() const override { return curve().isClosed(); }
};

class AcDbPolyline : public ShapedCurve<OutlineShape> {
public:
    KIV_OBJECT(AcDbPolyline, AcDbCurve)
    AcDbPolyline() = default;
    explicit AcDbPolyline(std::vector<Vertex> vertices, bool closed = false)
        : ShapedCurve({std::move(vertices), closed}) {}
    bool isClosed() const override { return closed; }

    int numVerts() const { return int(vertices.size()); }
    void addVertex(const AcGePoint2d& point, double bulge = 0) { vertices.push_back({point, bulge}); }
    AcGePoint3d getPointAt(int index) const; // in world coordinates
    AcGeMatrix3d getEcs() const;             // from the polyline's plane to the world

    double width = 0; // of a wall that others have drawn as one thick line, whose middle this is
    double widthAt(const AcGeMatrix3d& place) const; // where a block is shown

protected:
    bool transformGeometry(const AcGeMatrix3d& matrix) override;
};

class AcDb3dPolyline : public ShapedCurve<PathShape> {
public:
    KIV_OBJECT(AcDb3dPolyline, AcDbCurve)
    AcDb3dPolyline() = default;
    explicit AcDb3dPolyline(std::vector<AcGePoint3d> vertices, bool closed = false)
        : ShapedCurve({std::move(vertices), closed}) {}
    bool isClosed() const override { return closed; }
};
