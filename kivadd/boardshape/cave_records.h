#pragma once

// What a board remembers of its holes, its milled grooves and its decorative lines.

#include "kivadd/export.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

// A face of a board: a point on it, and a second one in the direction of its outward normal.
struct KIVADD_API tagEdgeFaceDir {
    AcGePoint3d facePoint;
    AcGePoint3d dirPoint;
};

struct KIVADD_API tagBDCaveData {
    AcDbObjectId lineId; // closed base line
    int lineIndex = 0;   // its place in the board's block, counted from the end, from 1
    bool through = false;
    double depth = 0; // of a blind cave
    AcGePoint3d facePoint;
    AcGePoint3d dirPoint;
    bool onFront = false; // on the top face or an edge face; follows from the two points
    bool addGlass = false;
};

struct KIVADD_API tagMillCaveData {
    int kind = 0; // 0 milled groove, otherwise decorative line
    bool isGroove() const { return kind == 0; }

    AcDbObjectId pathId;
    // Its place in the board's block, counted from the end, from 1. The section stands before it.
    int pathIndex = 0;
    AcGePoint3d facePoint; // face of the path, as in tagEdgeFaceDir
    AcGePoint3d dirPoint;
    bool onFront = true;     // on the top face; follows from the two points
    AcDbObjectId sectionId;  // closed line in the coordinates of the face
    bool leftRight = true;   // the section faces right
    AcGePoint3d sectionBase; // the point of the section that runs along the path
    int arcDivisions = 12;   // parts of an arc of the path; 0 follows the path itself
    double spare1 = 0;       // stored, and used by nothing
    double spare2 = 0;
};
