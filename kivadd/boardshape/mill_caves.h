#pragma once

// A mill cave is a closed section swept along a path on a face of a board: cut out of the board as a
// milled groove, or added to it as a decorative line. Both lines live in the board's block between edits.

#include "kivadd/export.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

#include <memory>

class AcDb3dSolid;
class AcDbCurve;
class AcGeMatrix3d;
class Board;

struct KIVADD_API tagMillCaveData {
    int kind = 0; // 0 milled groove, otherwise decorative line
    AcDbObjectId pathId;
    int pathIndex =
        0; // place in the board's block, counted from the end, from 1; the section stands before it
    AcGePoint3d facePoint; // face of the path, as in tagEdgeFaceDir
    AcGePoint3d dirPoint;
    bool onFront = true;     // on the top face; follows from the two points
    AcDbObjectId sectionId;  // closed line in the coordinates of the face
    bool leftRight = true;   // the section faces right
    AcGePoint3d sectionBase; // the point of the section that runs along the path
    int arcDivisions = 12;   // parts of an arc of the path; 0 follows the path itself
    double spare1 = 0;
    double spare2 = 0;
};

// Lines that are straight count as flat in every plane that holds them.
bool IsCurveFlatInWorld(AcDbObjectId curve);
// The plane goes through a with the normal from a to b.
bool IsCurveParallelToPlane(AcDbObjectId curve, const AcGePoint3d& a, const AcGePoint3d& b);

// The frame in which a section is swept. False, with an alert, when the section isn't closed.
bool GetSectionFrame(AcDbObjectId section, AcGePoint3d& base, bool leftRight, AcGePoint3d& origin,
                     AcGePoint3d& xPoint, AcGePoint3d& yPoint);

// The line to sweep along, in no drawing, with its start and a point in the direction in which it sets out. A
// closed one begins in the middle of an edge. Null when there is no way to go.
std::unique_ptr<AcDbCurve> MakeMillPath(const AcDbCurve& path, int arcDivisions,
                                        const AcGeMatrix3d& worldToFace, AcGePoint3d& start,
                                        AcGePoint3d& next);

// The section swept along the path, which is laid onto its face. Null when it can't go along there.
std::unique_ptr<AcDb3dSolid> SweepMillCave(Board& board, tagMillCaveData& cave);
