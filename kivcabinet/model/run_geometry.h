#pragma once

// Where the segments and cells of a run stand in plan. Nothing here touches the drawing. A run must have a
// depth for each segment and a corner between each two.

#include "kivcabinet/model/kitchen.h"

#include <QPolygonF>

#include <optional>

constexpr double kStorey = 2500; // there may be a kitchen on the next one

// The fronts of the segments, which the corners lengthen and shorten. `toWall` is as long as the segment is
// deep. A front of which the corners leave nothing has no length.
KIVCABINET_API std::vector<CabSegmentData> ComputeSegmentGeometry(const KitchenCabinet& run);

// Gives the cells their frames: side by side from the start of their segment's front.
KIVCABINET_API void layOutCells(KitchenCabinet& run);

// What its cells leave of a segment's front; below 0 when they are too long.
double freeLength(const KitchenCabinet& run, int segment);
KIVCABINET_API std::vector<int> overfullSegments(const KitchenCabinet& run);
// The segment of too long cells that stand in those of another one or in their doors, and that other one.
KIVCABINET_API std::optional<std::pair<int, int>> segmentsInEachOther(KitchenCabinet run);

// Earlier releases left a corner empty that wasn't square, whatever had been chosen. It stays so where the
// cells were drawn like that, and where only then they have room.
KIVCABINET_API void keepRoomAtCorners(KitchenCabinet& run);

// The floor under a cell, so much on both sides of it and so much in front. What overlaps by a hair is left
// out, so that neighbours don't touch.
QPolygonF floorOf(const CabinetCell& cell, double beside = 0, double inFront = 0);
// Whether a point lies there in plan, or no farther in front of it.
bool isOver(const CabinetCell& cell, const AcGePoint3d& point, double inFront = 0);

// How far a point lies from the front left corner of the cabinet's bottom: along the front, to the wall and
// up.
AcGePoint3d placeIn(const CabinetCell& cabinet, const AcGePoint3d& point);
// Whether a thing with this middle stands in the cabinet, or no farther in front of it.
bool isIn(const CabinetCell& cabinet, const AcGePoint3d& middle, double inFront = 0);
// The cabinet in which it stands so, or -1. What stands in an empty cell is the designer's.
int cabinetAt(const KitchenCabinet& run, const AcGePoint3d& middle, double inFront = 0);

// The corners of the floor that a run covers: along the wall, then back along the fronts. The overhang is
// added in front and at both ends.
KIVCABINET_API std::vector<AcGePoint3d> runFootprint(const KitchenCabinet& run, double overhang = 0);

// A segment's line on the wall, or one parallel to it.
struct WallLine {
    AcGePoint3d start, end;

    AcGeVector3d along() const { return (end - start).normal(); }
    AcGeVector3d toRoom() const { return along().crossProduct(AcGeVector3d::kZAxis); }
    WallLine inFront(double distance) const {
        return {start + toRoom() * distance, end + toRoom() * distance};
    }
    // How far along the line a point lies, from its start.
    double placeOf(const AcGePoint3d& point) const { return (point - start).dotProduct(along()); }
    // Where the two cross when they are extended; parallel ones don't.
    std::optional<AcGePoint3d> meet(const WallLine& other) const;
};
inline WallLine wallOf(const KitchenCabinet& run, size_t segment) {
    return {run.outline[segment], run.outline[segment + 1]};
}

// A segment without depth is a stretch of wall that is left free.
bool hasDepth(const KitchenCabinet& run, size_t segment);

// Corners count as `corners` does. A diagonal one is built as an empty one, and so is the end of a free wall.
tagKitchenCabinetCorner::Kind cornerKind(const KitchenCabinet& run, size_t corner);
// A corner of the room, where the cabinets face each other, and not one that they go round.
bool isInsideCorner(const KitchenCabinet& run, size_t corner);
// Of the angle by which the wall turns there: 1 when it goes straight on, 0 when the corner is square.
double cosineAt(const KitchenCabinet& run, size_t corner);
// A wall that goes nearly straight on.
bool isSlightBend(const KitchenCabinet& run, size_t corner);

// Where the lines at these distances from the two walls of a corner meet.
AcGePoint3d cornerPoint(const KitchenCabinet& run, size_t corner, double fromEarlier, double fromLater);
// At a slight bend the lines of two depths meet far away. What reaches farther from its wall ends at the
// corner and stands out beside the other.
bool standsOutAtBend(const KitchenCabinet& run, size_t corner, double fromWall, double fromOther);
// Where one of the two segments ends at the corner: where the lines meet or, at a slight bend, at the side of
// what stands out.
AcGePoint3d cornerPointFrom(const KitchenCabinet& run, size_t corner, size_t segment, double fromWall,
                            double fromOther);
// Where the front of one of the two segments ends at the corner.
inline AcGePoint3d frontAtCorner(const KitchenCabinet& run, size_t corner, size_t segment) {
    const CabSegmentData front = ComputeSegmentGeometry(run)[segment];
    return segment == corner ? front.frontEnd : front.frontStart;
}
// How far from a corner a point lies, along the wall of one of its two segments.
double distanceFromCorner(const KitchenCabinet& run, size_t corner, size_t segment, const AcGePoint3d& point);
