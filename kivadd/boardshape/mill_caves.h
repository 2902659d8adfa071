#pragma once

// A mill cave is a closed section swept along a path on a face of a board: cut out of the board as a
// milled groove, or added to it as a decorative line. Both lines live in the board's block between edits.

#include "kivadd/export.h"
#include "platform/drawing/ids.h"
#include "platform/geometry/points.h"

class AcGeMatrix3d;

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

bool IsCurveFlatInWorld(AcDbObjectId curve);
// The plane goes through a with the normal from a to b.
bool IsCurveParallelToPlane(AcDbObjectId curve, const AcGePoint3d& a, const AcGePoint3d& b);
// Moves the curve square to the plane a, b, c until its start lies in it.
void ProjectCurveOntoFace(AcDbObjectId curve, const AcGePoint3d& a, const AcGePoint3d& b,
                          const AcGePoint3d& c);

// The frame in which a section is swept. False, with an alert, when the section isn't closed.
bool GetSectionFrame(AcDbObjectId section, AcGePoint3d& base, bool leftRight, AcGePoint3d& origin,
                     AcGePoint3d& xPoint, AcGePoint3d& yPoint);

// The line to sweep along, new in model space, with its first two different points in the world.
bool MakeMillPath(AcDbObjectId path, int arcDivisions, const AcGeMatrix3d& worldToFace,
                  AcDbObjectId& sweepPath, AcGePoint3d& start, AcGePoint3d& next);
