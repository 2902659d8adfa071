#pragma once

// What a board remembers of its holes, its milled grooves and its decorative lines.

#include "kivadd/boardshape/board_frame.h"
#include "platform/geometry/curves.h"

// A face of a board: a point on it, and a second one in the direction of its outward normal.
struct KIVADD_API tagEdgeFaceDir {
    AcGePoint3d facePoint;
    AcGePoint3d dirPoint;
};

// The face that such points name.
struct CaveFace : FaceFrame {
    bool onEdge = false; // else it is the top or the bottom
};

struct KIVADD_API tagBDCaveData {
    Curve line;        // closed base line, where the board stands
    int lineIndex = 0; // its place in the board's block, counted from the end, from 1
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

    Curve path; // where the board stands
    // Its place in the board's block, counted from the end, from 1. The section stands before it.
    int pathIndex = 0;
    AcGePoint3d facePoint; // face of the path, as in tagEdgeFaceDir
    AcGePoint3d dirPoint;
    bool onFront = true;     // on the top face; follows from the two points
    Curve section;           // closed line in the coordinates of the face
    bool leftRight = true;   // the section faces right
    AcGePoint3d sectionBase; // the point of the section that runs along the path
    int arcDivisions = 12;   // parts of an arc of the path; 0 follows the path itself
    double spare1 = 0;       // stored, and used by nothing
    double spare2 = 0;
};
