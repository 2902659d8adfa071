#pragma once

// Most bands, grooves and frames need none of the modeller's general sweeping, which is slow:
//
//     a rectangle along a flat path    a prism over the strip between two parallels of the path
//     anything along a straight line   a prism over the section
//     anything along one arc           a revolution
//     a polygon along a polygon        flat faces from mitre to mitre

#include "platform/solids/prisms.h"

class PlainSweep {
public:
    // Nothing unless the path is flat, of straight and round segments, and the section stands square to it at
    // its start.
    static std::optional<PlainSweep> of(const Curve& section, const Curve& path);

    // The solid, where it is a prism.
    std::optional<Prism> prism() const;
    // The solid of the other cases, from the section's face. Null where it is none of them, or would run into
    // itself.
    TopoDS_Shape shape(const TopoDS_Shape& face) const;

private:
    // What the section covers on its way, seen from above.
    struct Strip {
        OutlineShape left, right;
        Prism prism;
    };

    std::optional<OutlineShape> parallel(double toRight) const;
    std::optional<Strip> strip() const;
    std::optional<Curve> onlySegment() const;
    TopoDS_Shape mitred(const Strip& strip) const;
    AcGePoint3d inWorld(const AcGePoint2d& point, double height = 0) const;

    Curve section;
    OutlineShape path;
    std::vector<PlaneSegment> legs;
    // The section seen along the path, from its start: X is to the right and Y along the path's normal.
    std::optional<Footprint> profile;
    AcGePoint3d min, max;
};
