#pragma once

// Lines on a board, told alike wherever they were begun or divided when they were drawn.

#include "platform/geometry/matrix.h"
#include "platform/geometry/plane_segments.h"

// The straight and round pieces of a line, in the coordinates of its plane. Those that follow one circle or
// one straight line aren't joined, but goesOn() knows them. What is neither comes in short straight pieces.
struct LinePieces {
    std::vector<PlaneSegment> pieces;
    OutlineShape plane; // without vertices
};
LinePieces piecesOfLine(const Curve& line);
bool goesOn(const PlaneSegment& piece, const PlaneSegment& next);

// From corner to corner, with stops where the line crosses the planes of the board's faces, and where a round
// piece turns back along an axis.
struct LineStep {
    AcGePoint3d from, to;
    double radius = 0;     // of a round one
    AcGeVector3d outwards; // from the centre of its circle
};
// The line lies in the coordinates of a board whose far corner is given.
std::vector<LineStep> stepsOfLine(const Curve& line, const AcGePoint3d& farCorner);

// What a closed line cuts out of the board on its way: the edges of the cut within the board. Along the faces
// that it only passes there are none, however far beyond them it was drawn.
std::vector<LineStep> edgesOfCut(const Curve& line, const AcGeVector3d& way, const AcGePoint3d& farCorner);

Curve placed(Curve line, const AcGeMatrix3d& place);
