#pragma once

// The straight and round segments of an outline in its own plane.

#include "platform/geometry/curves.h"

// A place on a segment is a number: 0 at its start, 1 at its end, beyond them on its extension.
struct PlaneSegment {
    AcGePoint2d start, end;
    bool round = false;
    BulgeArc arc;

    AcGePoint2d at(double place) const;
    // Of a point on the segment or its extension. On a ring, the way round that leaves the segment less far.
    double placeOf(const AcGePoint2d& point) const;
    double length() const;
    double distanceTo(const AcGePoint2d& point) const;
    double bulge() const { return round ? std::tan(arc.sweep / 4) : 0; }
    // What lies between two places.
    PlaneSegment part(double from, double to) const;
    AcGeVector2d direction(double place) const; // of travel, of any length
    // Beside it, to the right above zero. An arc that shrinks through its center comes out on the other side.
    PlaneSegment moved(double distance) const;
    double movedRadius(double distance) const { return arc.radius + (arc.sweep > 0 ? distance : -distance); }
};

PlaneSegment straightSegment(const AcGePoint2d& start, const AcGePoint2d& end);
PlaneSegment roundSegment(const BulgeArc& arc);
PlaneSegment segmentBetween(const AcGePoint2d& start, const AcGePoint2d& end, double bulge);
// The bulge of an arc through three points; 0 when they lie on a line.
double bulgeThrough(const AcGePoint2d& from, const AcGePoint2d& middle, const AcGePoint2d& to);

// The segments that have a length.
std::vector<PlaneSegment> segmentsOf(const OutlineShape& outline);
// The outline through segments of which each starts where the one before ends, in the plane of another.
OutlineShape outlineOf(const std::vector<PlaneSegment>& segments, bool closed, const OutlineShape& plane);

// Above zero for a loop that runs counter-clockwise.
double signedArea(const std::vector<PlaneSegment>& loop);

struct Meeting {
    AcGePoint2d point;
    double first, second; // its places on the two segments
};

// Where the segments or their extensions cross or touch; where one runs along the other there is none.
std::vector<Meeting> meetings(const PlaneSegment& a, const PlaneSegment& b);

// Whether the place lies on the segment itself, its ends included.
bool onSegment(const PlaneSegment& segment, double place);

// 0 where they cross or touch.
double distanceBetween(const PlaneSegment& a, const PlaneSegment& b);
// For a point that doesn't lie on the loop itself.
bool encloses(const std::vector<PlaneSegment>& loop, const AcGePoint2d& point);

// The same outline told in the coordinates of another one's plane; false when it lies farther off than that.
bool moveToPlane(OutlineShape& outline, const OutlineShape& plane, double slack = 1e-6);
