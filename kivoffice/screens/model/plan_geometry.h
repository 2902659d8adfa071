#pragma once

// Where screens stand, seen from above. Nothing here knows the drawing.

#include "kivoffice/screens/model/segments.h"

using PlanPoints = std::vector<AcGePoint2d>;

// An arc of that length from `start`, with so many chords to a quarter circle. The last chord may be shorter.
KIVOFFICE_API PlanPoints GetArcPoints(const AcGePoint2d& start, const AcGePoint2d& centre, bool clockwise,
                                      double length, int chords);

// The point 1000 ahead of a point of an arc, along its tangent.
KIVOFFICE_API AcGePoint2d kiv_GetArcTangent(const AcGePoint2d& point, const AcGePoint2d& centre,
                                            bool clockwise);

// The path without its ends. Empty when no more than 1 would be left.
KIVOFFICE_API PlanPoints SubtractAtTwoEnds(const PlanPoints& points, double fromStart, double fromEnd);

// To the right of the path when above zero. Empty where a bend is too tight for it.
PlanPoints parallelTo(const PlanPoints& points, double distance);

KIVOFFICE_API std::vector<AcGePoint3d> PointsAtHeight(const PlanPoints& points, double z);

// Two screens meet with their inner edges, and the corner turns about that point.
struct ScreenCorner {
    AcGePoint2d start; // of the second screen's centre line
    bool noCorner =
        true; // they are parallel: the second starts where the first ends, and nothing else is set
    PlanPoints centreArc, outerArc;
    AcGePoint2d innerPt, outerPt; // where their faces meet
};

// The first screen runs the way from a0 to a1 and ends at `end`; the second runs the way from b0 to b1.
KIVOFFICE_API ScreenCorner kiv_CaculateCornerArc(const AcGePoint2d& a0, const AcGePoint2d& a1,
                                                 const AcGePoint2d& b0, const AcGePoint2d& b1, double thick,
                                                 const AcGePoint2d& end);

// An end of a screen, and a point from which the screen runs straight towards it.
struct ScreenEnd {
    AcGePoint3d end, inward;
};

KIVOFFICE_API ScreenEnd startOf(const SegUnit& unit);
KIVOFFICE_API ScreenEnd finishOf(const SegUnit& unit);
