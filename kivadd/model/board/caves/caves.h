#pragma once

// Caves are holes and grooves cut into a board along a closed base line on one of its faces. Between
// edits the base line lives in the board's block; while a command works on the board it is an entity of
// model space. What a board does with its caves stands in Board.

#include "kivadd/boardshape/cave_records.h"

class Board;

// Circles, splines, polylines and ellipses can be base lines. `warn` tells the user when it is none.
bool IsCaveBaseLine(AcDbObjectId line, bool warn);

// Keeps the lines that lie on a face of the board and gives the face of each. With `acceptFlat` a line
// that fits no face but lies flat in the world is kept too, and listed in `flatLines`.
void GetCaveLinesFaceDir(Board& board, AcDbObjectIdArray& lines, std::vector<tagEdgeFaceDir>& faces,
                         AcDbObjectIdArray& flatLines, bool acceptFlat);

// Keeps the lines whose plane is square to a-b, and those flat in the world, which are listed too.
void KeepLinesParallelToFace(AcDbObjectIdArray& lines, const AcGePoint3d& a, const AcGePoint3d& b,
                             AcDbObjectIdArray& flatLines);
