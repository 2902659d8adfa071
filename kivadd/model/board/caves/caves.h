#pragma once

// Caves are holes and grooves cut into a board along a closed base line on one of its faces. The line lives
// in the board's block. What a board does with its caves stands in Board.

#include "kivadd/boardshape/cave_records.h"
#include "kivadd/export.h"
#include "platform/drawing/ids.h"
#include "platform/solids/solids.h"

#include <memory>
#include <optional>

class Board;

// How closely a direction has to fit a face.
inline constexpr AcGeTol kFaceDirection{0.1, 0.1};

// Circles, splines, polylines and ellipses can be base lines. `warn` tells the user when it is none.
bool IsCaveBaseLine(AcDbObjectId line, bool warn);

// A base line that a board keeps, as it stands in its block, by its place counted from the end, from 1.
// Nothing where none stands.
std::optional<Curve> storedBaseLine(AcDbObjectId board, int place);

// The plain board that holes and grooves are cut into, whatever has been cut from it already.
class KIVADD_API PlainBoard {
public:
    explicit PlainBoard(Board& board);

    // Whether a tool or a cave takes anything from it.
    bool isCutBy(const AcDb3dSolid& tool) const;
    bool isCutBy(tagBDCaveData cave) const;

private:
    Board& board;
    std::unique_ptr<AcDb3dSolid> body; // null when nobody knows its outline
};

// Tells the user of lines that enclose no area or miss the board.
void tellUnusable(size_t count);
// Adds a hole of this design along each line on its face, for the next rebuild. Gives the lines that got one.
AcDbObjectIdArray addCaves(Board& board, const AcDbObjectIdArray& lines,
                           const std::vector<tagEdgeFaceDir>& faces, const tagBDCaveData& design);

// Keeps the lines that lie on a face of the board and gives the face of each. With `acceptFlat` a line
// that lies flat in the world beside the board is kept too, and listed in `flatLines`.
void GetCaveLinesFaceDir(Board& board, AcDbObjectIdArray& lines, std::vector<tagEdgeFaceDir>& faces,
                         AcDbObjectIdArray& flatLines, bool acceptFlat);
