/*
 * Turns boards picked in any orientation into frames with agreed directions and builds an opening
 * from them. The sides are fitted first, since their up, across and back are what the upper and
 * the lower board are then fitted to.
 */
#include "kivedit/carcass/steps/opening.h"

#include "kivadd/model/board/board.h"
#include "kivadd/shell/texts.h"

std::optional<Sides> fitSides(const Board& left, const Board& right) {
    const auto pair = fitSideBySide(left, right);
    // A negative clear distance is an overlap; one of up to kContactGap still passes as touching.
    if (!pair || clearDistance(pair->first, pair->second) < -kContactGap) // such as one board picked twice
        return {};
    return Sides{pair->first, pair->second};
}

std::optional<Levels> fitLevels(const Board& upper, const Board& lower, const AcGeVector3d& up,
                                const AcGeVector3d& length) {
    const auto pair = fitUpperAndLower(upper, lower, up, length);
    return pair ? std::optional(Levels{pair->first, pair->second}) : std::nullopt;
}

static std::optional<BoardFrame> fitLyingOrOnEdge(const Board& board, const Sides& sides) {
    if (const auto lying = fitBoard(board, sides.up(), sides.across()))
        return lying;
    // With the thickness towards the front, the width of a rail points up; the turn then swaps the
    // two. A rail 80 high and 18 thick goes on as 80 thick and 18 wide.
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
    // Measured between the origins, so boards picked in the wrong order and one board picked twice
    // (distance 0) both give nothing.
    if (!above || !below || below->nearFace().signedDistanceTo(above->p0) <= 0)
        return {};
    return Opening{*sides, {*above, *below}};
}

QStringList Opening::referenceTexts() const {
    QStringList texts;
    for (double size : {clearHeight(), clearWidth(), upper.H, lower.H, left.H, right.H})
        texts << fixedText(size, 1);
    return texts;
}

BoardFrame Opening::front(const Covers& covers, double indent, double L, double W, double H) const {
    // Gives only the depth of the front's rear face. If nothing is covered, an indent of 2 and a
    // thickness of 18 put it 20 behind the front edge, and the outer face ends up 2 behind.
    const AcGePoint3d inPlaneOfBack = covers.left > 0    ? left.p0
                                      : covers.right > 0 ? right.p0
                                      : covers.up > 0    ? upper.p0
                                      : covers.down > 0  ? lower.p0
                                                         : left.p0 + back() * (indent + H);
    // The projections move the point to the lower left corner of the clear space and keep its
    // depth. A left cover of 16 then starts the front 16 further left, one of -2 starts it 2
    // inside.
    const AcGePoint3d corner = lower.farFace().orthoProject(left.farFace().orthoProject(inPlaneOfBack));
    return BoardFrame::at(corner - across() * covers.left - up() * covers.down, across(), up(), -back(), L, W,
                          H);
}
