#pragma once

#include "kivadd/export.h"
#include "platform/geometry/points.h"

#include <functional>
#include <vector>

using LinePairs = std::vector<AcGePoint3d>; // two points a line
constexpr int kInvertedLines = -1;          // in place of a colour

// Shows the lines that `follow` gives for each place of the pointer, until the user picks. What he takes is
// what he saw: the pick's own point is followed only when the pointer never moved. False when he cancels.
// Where one measure is dragged, `measured` gives the point for a typed one.
KIVADD_API bool dragLines(const std::function<LinePairs(const AcGePoint3d& pointer)>& follow,
                          int colour = kInvertedLines,
                          const std::function<AcGePoint3d(double number)>& measured = {});

// The twelve edges of the box between two opposite corners.
KIVADD_API LinePairs BuildBoxVectors(const AcGePoint3d& a, const AcGePoint3d& b);
