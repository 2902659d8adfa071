#pragma once

#include "platform/geometry/plane_segments.h"

#include <optional>

// A closed line of straight and round segments as it is seen from above. It runs counter-clockwise.
class Footprint {
public:
    // Of a closed curve that lies level and doesn't cross itself. Nothing for ellipses and splines.
    static std::optional<Footprint> of(const Curve& curve);

    // Lines that come nearer to each other than kClear are meeting.
    enum class Relation { Apart, Inside, Around, Meeting };
    Relation relationTo(const Footprint& other) const;

    const std::vector<PlaneSegment>& segments() const { return loop; }
    bool isPolygon() const;
    bool isRectangle() const; // with its sides along the axes

    Curve at(double height) const;

private:
    bool comesNear(const Footprint& other) const;

    Curve line; // a circle stays one, so that a hole has a single wall
    std::vector<PlaneSegment> loop;
    AcGePoint3d min, max;
};
