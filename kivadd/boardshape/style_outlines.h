#pragma once

// The outlines of boards as vertices with bulges, counter-clockwise, each edge moved inwards by the width t
// of its band.

#include "platform/drawing/curve_entities.h"

#include <array>

using OutlineVertices = std::vector<AcDbPolyline::Vertex>;

// Sweeps need a corner to be a short arc where a band runs round it.
constexpr double kTinyArc = 0.1;

// `radii` are those of the finished board, so the arcs here are smaller by t.
OutlineVertices FilletRectOutline(double L, double W, const std::array<double, 4>& radii, double t);
OutlineVertices BossDeskOutline(double a, double b, double c, double ang, double t);
// Only the sides x = 0 and x = L have bands.
OutlineVertices PillarSideOutline(double L, double W, double a, double b, double c, double r, double t);

// The six corners of the desk top, from the lower left one of its straight part.
std::array<AcGePoint2d, 6> BossDeskCorners(double a, double b, double c, double ang, double t);
