#pragma once

// Furniture is prisms, and most of its holes are smaller prisms that touch nothing else. Such a body is put
// together from its faces, many times as fast as the modeller would cut it.

#include "platform/solids/footprints.h"
#include "platform/solids/shapes.h"

// An upright prism of straight and round walls, with holes that are open to its top, its bottom or both.
class Prism {
public:
    // The outline is flat, closed and doesn't cross itself; the way is square to it. Nothing for ellipses and
    // splines.
    static std::optional<Prism> over(const Curve& outline, const AcGeVector3d& way);

    // Takes the tool away where that is surely simple: it runs along the same axis and either misses, or
    // makes a hole that is clear of the walls and of the other holes. Otherwise false, and nothing changes.
    // The placement only turns and moves.
    bool subtract(const Prism& tool, const AcGeMatrix3d& placement = {});

    // Whether it shares space with the other; nothing where that isn't plain to see.
    std::optional<bool> overlaps(const Prism& other, const AcGeMatrix3d& placement) const;
    // Whether an edge of the other surely runs through it. Then the two share space.
    bool isEnteredBy(const TopoDS_Shape& other) const;

    Bnd_Box boxAt(const AcGeMatrix3d& placement) const;
    TopoDS_Shape shape() const; // shares nothing with any other

private:
    // What stands over a footprint between two heights.
    struct Column {
        Footprint footprint;
        double low, high;

        static std::optional<Column> between(const Curve& base, double otherHeight);
    };

    Prism(const AcGeMatrix3d& frame, Column body) : frame(frame), body(std::move(body)) {}
    std::optional<Column> columnOf(const Prism& tool, const AcGeMatrix3d& placement) const;
    bool sink(Column hole);
    bool isWellInside(const AcGePoint3d& point) const;

    AcGeMatrix3d frame; // of the columns; its Z axis is the prism's
    Column body;
    std::vector<Column> holes; // an open end has exactly the height of the body's
};
