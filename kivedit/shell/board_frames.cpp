/*
 * Converts between boards and frames, and re-expresses a frame with other axes while it covers the
 * same box. Frames are plain values, so nothing here changes a board except applyTo. The turning
 * functions move the origin to another corner whenever an axis is reversed, since the sizes are
 * measured forward from the origin.
 */
#include "kivedit/shell/board_frames.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/pairs/board_pairs.h"

BoardFrame BoardFrame::of(const FurnitureBoard& board) {
    return {board.p0, board.p1, board.p2, board.p3, board.L, board.W, board.H};
}

BoardFrame BoardFrame::at(const AcGePoint3d& origin, const AcGeVector3d& length, const AcGeVector3d& width,
                          const AcGeVector3d& thickness, double L, double W, double H) {
    // Only the direction of an axis counts, so vectors of any length but zero will do; the points
    // don't mark the ends of the board.
    const auto along = [&](const AcGeVector3d& axis) { return origin + axis.normal() * 100; };
    return {origin, along(length), along(width), along(thickness), L, W, H};
}

void BoardFrame::applyTo(FurnitureBoard& board) const {
    board.SetFourPoints(p0, p1, p2, p3);
    board.SetDimension(L, W, H);
}

// With a first board 18 thick and the second starting 518 from its origin, 500 is clear. A start
// at 10 gives -8, an overlap.
double clearDistance(const BoardFrame& first, const BoardFrame& second) {
    return std::abs(second.nearFace().signedDistanceTo(first.p0)) - first.H;
}

// Starting on the far face and running back along the thickness keeps the frame right-handed. 800
// x 400 x 18 becomes 800 x 18 x 400.
BoardFrame GetBoardFrameTurnedLHW(const BoardFrame& frame) {
    return BoardFrame::at(frame.farFace().point, frame.length(), -frame.thickness(), frame.width(), frame.L,
                          frame.H, frame.W);
}

BoardFrame GetBoardFrameTurnedHLW(const BoardFrame& frame) {
    return BoardFrame::at(frame.farFace().point, -frame.thickness(), frame.width(), frame.length(), frame.H,
                          frame.W, frame.L);
}

BoardFrame withThicknessAlong(const AcGeVector3d& direction, const BoardFrame& frame) {
    AcGePoint3d origin = frame.p0;
    AcGeVector3d length = frame.length(), thickness = frame.thickness();
    if (thickness.dotProduct(direction) < 0) {
        origin = frame.farFace().point;
        thickness = -thickness;
    }
    // This test has to follow the one above, because reversing the thickness also changes the
    // handedness. Reversing the length mends it and leaves the width as it was.
    if (length.crossProduct(frame.width()).dotProduct(thickness) < 0) {
        origin = origin + length * frame.L;
        length = -length;
    }
    return BoardFrame::at(origin, length, frame.width(), thickness, frame.L, frame.W, frame.H);
}

bool AlignFacingBoardFrames(const Board& a, const Board& b, BoardFrame& ofA, BoardFrame& ofB) {
    const BoardFrame first = BoardFrame::of(a), second = BoardFrame::of(b);
    if (!first.thickness().isParallelTo(second.thickness(), kContact))
        return false;
    // From middle to middle: the origins of boards that touch may lie in one plane.
    const AcGeVector3d towards = middleOf(b) - middleOf(a);
    // Both frames get this one direction, even if the boards were drawn facing opposite ways. When
    // the middles lie level, the first board's own thickness decides.
    const AcGeVector3d direction = first.thickness() * (first.thickness().dotProduct(towards) < 0 ? -1 : 1);
    ofA = withThicknessAlong(direction, first);
    ofB = withThicknessAlong(direction, second);
    return true;
}
