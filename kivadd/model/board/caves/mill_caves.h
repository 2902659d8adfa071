#pragma once

// A mill cave is a closed section swept along a path on a face of a board: cut out of the board as a
// milled groove, or added to it as a decorative line. Both lines live in the board's block between edits.

#include "kivadd/boardshape/cave_records.h"

#include <memory>

class AcDb3dSolid;
class Board;

// Lines that are straight count as flat in every plane that holds them.
bool IsCurveFlatInWorld(AcDbObjectId curve);
// The plane goes through a with the normal from a to b.
bool IsCurveParallelToPlane(AcDbObjectId curve, const AcGePoint3d& a, const AcGePoint3d& b);

// The section swept along the path, which is laid onto its face. Null when it can't go along there.
std::unique_ptr<AcDb3dSolid> SweepMillCave(Board& board, tagMillCaveData& cave);
