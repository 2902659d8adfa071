#include "kivadd/model/pairs/board_pairs.h"

#include "kivadd/model/board/board.h"

namespace {

enum class Axis { Length, Width };

// The same box, not mirrored, with its thickness along `through` and the chosen axis along `wanted`, where
// one of the board's axes is parallel to that.
BoardFrame align(BoardFrame frame, Axis chosen, const AcGeVector3d& wanted, const AcGeVector3d& through) {
    const auto axis = [&](Axis a) { return a == Axis::Length ? frame.length() : frame.width(); };
    const Axis other = chosen == Axis::Length ? Axis::Width : Axis::Length;
    const bool facing = frame.thickness().isCodirectionalTo(through, kContact);
    const bool swapped = !axis(chosen).isParallelTo(wanted, kContact);
    if (swapped && !axis(other).isParallelTo(wanted, kContact)) {
        if (facing)
            return frame;
        const bool leftHanded =
            frame.length().crossProduct(frame.width()).isCodirectionalTo(-frame.thickness(), kContact);
        frame = frame.withThicknessReversed();
        frame.p3 = frame.p0 + frame.thickness() * frame.H;
        return leftHanded ? frame : frame.withLengthReversed();
    }
    int turns = 0;
    const auto turn = [&](Axis a) {
        frame = a == Axis::Length ? frame.withLengthReversed() : frame.withWidthReversed();
        turns++;
    };
    if (swapped) {
        std::swap(frame.p1, frame.p2);
        std::swap(frame.L, frame.W);
        turns++;
    }
    if (!facing) {
        frame = frame.withThicknessReversed();
        turns++;
    }
    if (!axis(chosen).isCodirectionalTo(wanted, kContact))
        turn(chosen);
    if (turns % 2 != 0) // a single turn mirrors; the free axis makes up for it
        turn(other);
    return frame;
}

bool areParallel(const AcGeVector3d& a, const AcGeVector3d& b) { return a.isParallelTo(b, kContact); }

// From the first board's origin square onto the plane of the second one's.
AcGeVector3d wayTo(const BoardFrame& from, const BoardFrame& to) {
    return to.nearFace().orthoProject(from.p0) - from.p0;
}

void give(const BoardFrame& frame, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3,
          double& L, double& W, double& H) {
    p0 = frame.p0, p1 = frame.p1, p2 = frame.p2, p3 = frame.p3;
    L = frame.L, W = frame.W, H = frame.H;
}

} // namespace

std::optional<FramePair> fitSideBySide(const BoardFrame& first, const BoardFrame& second) {
    if (!areParallel(first.thickness(), second.thickness()))
        return {};
    const AcGeVector3d up = AcGeVector3d::kZAxis, way = wayTo(first, second);
    return FramePair{align(first, Axis::Width, up, way), align(second, Axis::Width, up, way)};
}

std::optional<FramePair> fitUpperAndLower(const BoardFrame& upper, const BoardFrame& lower,
                                          const AcGeVector3d& up, const AcGeVector3d& length) {
    const auto above = fitBoard(upper, up, length), below = fitBoard(lower, up, length);
    if (!above || !below || wayTo(upper, lower).isCodirectionalTo(up, kContact))
        return {};
    return FramePair{*above, *below};
}

std::optional<BoardFrame> fitBoard(const BoardFrame& board, const AcGeVector3d& thickness,
                                   const AcGeVector3d& length) {
    if (!areParallel(board.thickness(), thickness))
        return {};
    return align(board, Axis::Length, length, thickness);
}

std::optional<FramePair> AlignFacingBoardFrames(const BoardFrame& a, const BoardFrame& b) {
    if (!areParallel(a.thickness(), b.thickness()))
        return {};
    // From middle to middle: the origins of boards that touch may lie in one plane.
    const AcGeVector3d towards = b.middle() - a.middle();
    const AcGeVector3d direction = a.thickness() * (a.thickness().dotProduct(towards) < 0 ? -1 : 1);
    return FramePair{withThicknessAlong(direction, a), withThicknessAlong(direction, b)};
}

bool kiv_ProcessLeftRight(const Board& board1, const Board& board2, AcGePoint3d& p0, AcGePoint3d& p1,
                          AcGePoint3d& p2, AcGePoint3d& p3, AcGePoint3d& q0, AcGePoint3d& q1, AcGePoint3d& q2,
                          AcGePoint3d& q3, double& L1, double& W1, double& H1, double& L2, double& W2,
                          double& H2) {
    const auto fitted = fitSideBySide(board1, board2);
    if (fitted) {
        give(fitted->first, p0, p1, p2, p3, L1, W1, H1);
        give(fitted->second, q0, q1, q2, q3, L2, W2, H2);
    }
    return fitted.has_value();
}

// Parallel boards that lie the wrong way round come back as they are.
bool kiv_ProcessUpDown(const AcGeVector3d& thickness, const AcGeVector3d& length, const Board& board1,
                       const Board& board2, AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2,
                       AcGePoint3d& p3, AcGePoint3d& q0, AcGePoint3d& q1, AcGePoint3d& q2, AcGePoint3d& q3,
                       double& L1, double& W1, double& H1, double& L2, double& W2, double& H2) {
    if (!fitBoard(board1, thickness, length) || !fitBoard(board2, thickness, length))
        return false;
    const auto fitted = fitUpperAndLower(board1, board2, thickness, length);
    give(fitted ? fitted->first : board1, p0, p1, p2, p3, L1, W1, H1);
    give(fitted ? fitted->second : board2, q0, q1, q2, q3, L2, W2, H2);
    return fitted.has_value();
}

bool kiv_ProcessUpOrDown(const AcGeVector3d& thickness, const AcGeVector3d& length, const Board& board,
                         AcGePoint3d& p0, AcGePoint3d& p1, AcGePoint3d& p2, AcGePoint3d& p3, double& L,
                         double& W, double& H) {
    const auto fitted = fitBoard(board, thickness, length);
    if (fitted)
        give(*fitted, p0, p1, p2, p3, L, W, H);
    return fitted.has_value();
}
