#pragma once

// How two boards stand to each other: side by side, one above the other, against or into each other, or at a
// corner, where they can be joined.

#include "kivadd/boardshape/board_frame.h"
#include "platform/drawing/ids.h"

class Board;

// How closely directions agree where boards meet.
constexpr AcGeTol kContact{0.01, 0.01};
// How far the end of a board may stay away from the board that it stands against.
constexpr double kContactGap = 2.5;

// Frames of boards that were drawn with any axes, from the corners that suit who fits something to them:
// nothing when the boards don't stand so.
using FramePair = std::pair<BoardFrame, BoardFrame>;

// Two parallel boards: the thickness runs from the first towards the second and, where they stand upright,
// the width upwards.
KIVADD_API std::optional<FramePair> fitSideBySide(const BoardFrame& first, const BoardFrame& second);

// One board, with its thickness and its length in these directions.
KIVADD_API std::optional<BoardFrame> fitBoard(const BoardFrame& board, const AcGeVector3d& thickness,
                                              const AcGeVector3d& length);

// Two parallel boards in the same way; the upper one has to lie where `up` points.
KIVADD_API std::optional<FramePair> fitUpperAndLower(const BoardFrame& upper, const BoardFrame& lower,
                                                     const AcGeVector3d& up, const AcGeVector3d& length);

// Right-handed frames of two parallel boards, both with the thickness from the first towards the second.
KIVADD_API std::optional<FramePair> AlignFacingBoardFrames(const BoardFrame& a, const BoardFrame& b);

// Whether boards that aren't listed as normal neighbours cut into each other. `draw` shows where.
KIVADD_API bool kiv_TwoBoards_interfere(const Board& a, const Board& b, bool draw);

// Whether b stands against a large face of a, and with which of its faces 1 to 4.
KIVADD_API bool kiv_GetBoardFixFace(const Board& a, const Board& b, int& face);

// Which of two boards stands against the other: `ids` gives it first, then the other; empty when neither
// does. `edgeCase` tells that it stands against a narrow face.
KIVADD_API void kiv_AdjustAndGetTwoBdsPos(AcDbObjectId id1, AcDbObjectId id2, Board& board1, Board& board2,
                                          int& face, bool& found, AcDbObjectIdArray& ids, Board*& abutting,
                                          bool& edgeCase);

// Joins two boards with a mitre: sizes, frames and edge bands change, and the caller rebuilds both. The
// edges that meet and the corner point come back. May tell the user why it can't be done.
KIVADD_API bool kiv_Process2BdInter(Board& board1, Board& board2, int& edge1, int& edge2,
                                    AcGePoint3d& corner);

// The same without edge bands, for boards of every outline.
bool CornerJoinFrames(Board& board1, Board& board2, int& edge1, int& edge2, AcGePoint3d& corner);

// For other modules; nothing here calls these.

// The first three are fitSideBySide, fitUpperAndLower and fitBoard, with a frame as an origin, a point along
// the length, the width and the thickness, and the three sizes.
KIVADD_API bool kiv_ProcessLeftRight(const Board& board1, const Board& board2, AcGePoint3d& p0,
                                     AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3, AcGePoint3d& q0,
                                     AcGePoint3d& q1, AcGePoint3d& q2, AcGePoint3d& q3, double& L1,
                                     double& W1, double& H1, double& L2, double& W2, double& H2);
KIVADD_API bool kiv_ProcessUpDown(const AcGeVector3d& thickness, const AcGeVector3d& length,
                                  const Board& board1, const Board& board2, AcGePoint3d& p0, AcGePoint3d& p1,
                                  AcGePoint3d& p2, AcGePoint3d& p3, AcGePoint3d& q0, AcGePoint3d& q1,
                                  AcGePoint3d& q2, AcGePoint3d& q3, double& L1, double& W1, double& H1,
                                  double& L2, double& W2, double& H2);
KIVADD_API bool kiv_ProcessUpOrDown(const AcGeVector3d& thickness, const AcGeVector3d& length,
                                    const Board& board, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2,
                                    AcGePoint3d& p3, double& L, double& W, double& H);
KIVADD_API bool kiv_GetBoardFixFace(AcDbObjectId a, AcDbObjectId b, int& face);
