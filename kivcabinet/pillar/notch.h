#pragma once

#include "kivadd/boardshape/board_frame.h"
#include "kivcabinet/export.h"

#include <optional>
#include <vector>

// The place that a pillar takes from a worktop. It lies against the far edge, which is at the wall:
//
//     +--------- L3 ---------+--- L1 ---+------+
//     |                      |  pillar  L2     |
//     |                      +----------+      |
//     p0 ------------------------------------- p1

using tagBdSizePoints = BoardFrame;

struct Pillar {
    enum Position : int { Left = 0, Middle = 1, Right = 2 };

    int position = Right;
    double L1 = 400, L2 = 300;
    double L3 = 600; // counts in the middle only
};

// On the worktop's upper face: front left, front right, back right, back left.
KIVCABINET_API std::vector<AcGePoint3d> GetPillarOutline(const tagBdSizePoints& worktop,
                                                         const Pillar& pillar);

// The backsplash around the pillar: the front board, unless the pillar is as deep as the worktop, then one
// for each side that isn't the worktop's end.
KIVCABINET_API std::vector<tagBdSizePoints>
MakePillarBoardFrames(const tagBdSizePoints& worktop, const Pillar& pillar, double thickness, double height);

// What the pillar and this backsplash take together, in the order of the outline.
std::vector<AcGePoint3d> linedPillarOutline(const tagBdSizePoints& worktop, const Pillar& pillar,
                                            double thickness);

// What the notch leaves of other things. It reaches from the origin to the point `notch`; what is flush with
// it within 0.01 is taken as flush.

struct Stretch {
    AcGePoint2d from, to;
    bool operator==(const Stretch&) const = default;
};

// Of a line: the parts outside the notch and its edge, in order. Of a board that stands beside the line: the
// parts where nothing of its thickness lies within the notch.
KIVCABINET_API std::vector<Stretch> ClipSegmentByRegion(const Stretch& line, const AcGePoint2d& notch,
                                                        const AcGeVector2d& thickness = {});

// Of a rectangle, given by its lowest and highest corner. Nothing when what is left isn't rectangles.
KIVCABINET_API std::optional<std::vector<Stretch>> clipRectangle(const Stretch& rectangle,
                                                                 const AcGePoint2d& notch);
