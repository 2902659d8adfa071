#pragma once

// The figure on a board that shows the direction of the wood grain. Its record is tagTextureMark of Board.

#include "platform/geometry/points.h"

#include <vector>

enum class TMarkDrag { Position = 0, SizeAndAngle = 1 };

// Lets the user drag the arrow; false when he cancels. `cursor` is the picked point.
bool DragTMark(TMarkDrag mode, int colour, double x, double y, double length, double angle,
               AcGePoint3d& cursor);

// What a cursor says about a mark with the centre (x0, y0). The angle snaps in ortho mode.
void GetTMarkSizeAndAngle(double x0, double y0, AcGePoint3d& cursor, double& length, double& angle);

// The arrow as a chain of five points: the shaft, one barb, back to the tip, the other barb.
std::vector<AcGePoint2d> GetTMarkOutline(double x, double y, double length, double angle);
