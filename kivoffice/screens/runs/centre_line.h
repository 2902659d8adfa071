#pragma once

// The line along which a run of screens stands, and the walk that puts its segments on it. Nothing here knows
// the drawing.

#include "kivoffice/screens/model/plan_geometry.h"
#include "kivoffice/screens/model/screen_sizes.h"

struct Curve;

// A vertex of the line, with the piece that starts there.
struct tagDirSeg {
    AcGePoint2d vertex;
    bool isArc = false;
    AcGePoint2d centerPt;
    int arcDir = 0; // 1: clockwise
};

// Straight pieces that follow each other in one line make one direction.
struct CentreLine {
    std::vector<tagDirSeg> m_dirSegs; // the start of each direction, then the end of the last
    std::vector<int> piecesPerDir;
    std::vector<double> pieceLengths;
    double z = 0;
};

// Seen from above. What is neither a line nor a polyline, or has no length, gives no direction.
CentreLine ReadPath(const Curve& curve);

struct PlacedSegment {
    ScreenCorner cornerBefore; // only where a direction begins
    bool beginsDirection = false;
    tagDirSeg direction; // as far as the corners before it have shifted it
    PlanPoints points;
};

// One for each segment, of which there are so many in each direction. The line gives only the directions: the
// run starts a cover's thickness inside it, and each segment where the one before it, or the corner, ends.
std::vector<PlacedSegment> walkRun(const CentreLine& line, const std::vector<int>& segNumPerDir,
                                   const std::vector<ScrSegment>& segments, const ScreenSizes& sizes);
