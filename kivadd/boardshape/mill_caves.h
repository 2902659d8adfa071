#pragma once

// A mill cave is a closed section swept along a path on a face of a board: cut out of the board as a
// milled groove, or added to it as a decorative line. Both lines live in the board's block between edits.

#include "kivadd/export.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

#include <memory>

class AcDb3dSolid;
class Board;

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

// Lines that are straight count as flat in every plane that holds them.
bool IsCurveFlatInWorld(AcDbObjectId curve);
// The plane goes through a with the normal from a to b.
bool IsCurveParallelToPlane(AcDbObjectId curve, const AcGePoint3d& a, const AcGePoint3d& b);

// The section swept along the path, which is laid onto its face. Null when it can't go along there.
std::unique_ptr<AcDb3dSolid> SweepMillCave(Board& board, tagMillCaveData& cave);
