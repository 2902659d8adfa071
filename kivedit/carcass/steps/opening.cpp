#include "kivedit/carcass/steps/opening.h"

#include "kivadd/model/pairs/board_pairs.h"

std::optional<Sides> fitSides(const Board& left, const Board& right) {
    BoardFrame a, b;
    if (!kiv_ProcessLeftRight(left, right, a.p0, a.p1, a.p2, a.p3, b.p0, b.p1, b.p2, b.p3, a.L, a.W, a.H, b.L,
                              b.W, b.H))
        return {};
    if (clearDistance(a, b) < -kContactGap) // such as one board that was picked twice
        return {};
    return Sides{a, b};
}

std::optional<BoardFrame> fitBoard(const Board& board, const AcGeVector3d& thickness,
                                   const AcGeVector3d& length) {
    BoardFrame a;
    if (!kiv_ProcessUpOrDown(thickness, length, board, a.p0, a.p1, a.p2, a.p3, a.L, a.W, a.H))
        return {};
    return a;
}

std::optional<Levels> fitLevels(const Board& upper, const Board& lower, const AcGeVector3d& up,
                                const AcGeVector3d& length) {
    BoardFrame a, b;
    if (!kiv_ProcessUpDown(up, length, upper, lower, a.p0, a.p1, a.p2, a.p3, b.p0, b.p1, b.p2, b.p3, a.L, a.W,
                           a.H, b.L, b.W, b.H))
        return {};
    return Levels{a, b};
}

static std::optional<BoardFrame> fitLyingOrOnEdge(const Board& board, const Sides& sides) {
    if (const auto lying = fitBoard(board, sides.up(), sides.across()))
        return lying;
    if (const auto onEdge = fitBoard(board, -sides.back(), sides.across()))
        return GetBoardFrameTurnedLHW(*onEdge);
    return {};
}

std::optional<Opening> fitOpening(const Board& upper, const Board& lower, const Board& left,
                                  const Board& right) {
    const std::optional<Sides> sides = fitSides(left, right);
    if (!sides)
        return {};
    const auto above = fitLyingOrOnEdge(upper, *sides), below = fitLyingOrOnEdge(lower, *sides);
    if (!above || !below || below->nearFace().signedDistanceTo(above->p0) <= 0)
        return {};
    return Opening{*sides, {*above, *below}};
}

QStringList Opening::referenceTexts() const {
    QStringList texts;
    for (double size : {clearHeight(), clearWidth(), upper.H, lower.H, left.H, right.H})
        texts << QString::number(size, 'f', 1);
    return texts;
}

BoardFrame Opening::front(const Covers& covers, double indent, double L, double W, double H) const {
    const AcGePoint3d inPlaneOfBack = covers.left > 0    ? left.p0
                                      : covers.right > 0 ? right.p0
                                      : covers.up > 0    ? upper.p0
                                      : covers.down > 0  ? lower.p0
                                                         : left.p0 + back() * (indent + H);
    const AcGePoint3d corner = lower.farFace().orthoProject(left.farFace().orthoProject(inPlaneOfBack));
    return BoardFrame::at(corner - across() * covers.left - up() * covers.down, across(), up(), -back(), L, W,
                          H);
}
