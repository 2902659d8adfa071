#pragma once

// A mill cave is a closed section swept along a path on a face of a board: cut out of the board as a
// milled groove, or added to it as a decorative line. Both lines live in the board's block.

#include "kivadd/boardshape/cave_records.h"

#include <memory>

class AcDb3dSolid;
class Board;

// Whether a curve lies in a plane square to the axis, as a straight one does in every plane that holds it.
bool liesAcross(const Curve& curve, const AcGeVector3d& axis);

// The section swept along the path, which is laid onto its face. Null when it can't go along there.
std::unique_ptr<AcDb3dSolid> SweepMillCave(Board& board, tagMillCaveData& cave);

// Whether it can be swept and a groove takes anything from the board, or a moulding touches it. Lays its path
// onto the face.
bool canBeMilled(Board& board, tagMillCaveData& cave);
