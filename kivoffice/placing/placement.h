#pragma once

// Where a library drawing is to stand. All is in world coordinates.

#include "platform/drawing/ids.h"
#include "platform/editor/preview.h"

#include <optional>

struct Placement {
    AcGePoint3d point;
    double angle = 0;
    bool isMirrored = false; // its own X axis then leads against the angle
};

// The middle and direction of an edge that the user picks, and the outermost block reference that it belongs
// to. Away from any edge: just the point.
struct LocatingEdge {
    Placement middle;
    AcDbObjectId block;
};
std::optional<LocatingEdge> PickEdgePoint(const Preview& furniture);

// Square to the edge, away from the middle of its block. None when that has no extents.
std::optional<double> GetOutwardAngle(const LocatingEdge& edge);

// Where the row goes on behind a sofa section. False for any other entity; a library drawing of another model
// leaves its own place in `next`.
bool GetNextSofaPosition(AcDbObjectId section, Placement& next);

// Whether a placed table end is of a model that has a left and a right form.
bool isMirrorableTable(AcDbObjectId table);
