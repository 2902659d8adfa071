/*
 * Fits four picked boards to one opening and places a back in it. The uprights are fitted first,
 * because their directions across and up orient the level boards. A strip lies in the plane of the
 * back, with its thickness towards the front, so it is fitted that way and its frame is then
 * turned to read like a side or a level board. A step that fails gives an empty result, which ends
 * the pick.
 */
#include "kivedit/carcass/backs/back_opening.h"

#include "kivadd/model/pairs/board_pairs.h"
#include "kivedit/carcass/backs/back_strips.h"
#include "kivedit/shell/normal_interference.h"
#include "kivhardware/drilling/board_slots.h"

namespace {

bool isStrip(const Board& board) { return board.kivIsKindOf(BackBelt::GetThisClass()); }

// The line from left to right, one way or the other: through a side, and along the level edge of a strip.
std::optional<AcGeVector3d> crosswiseAxis(const Board& boundary) {
    // A side is thin in this direction. A strip is not, so the one of its length and width that
    // does not stand upright is taken, and a strip with neither upright has no such line.
    if (!isStrip(boundary))
        return boundary.thickness();
    if (boundary.width().isParallelTo(AcGeVector3d::kZAxis, kContact))
        return boundary.length();
    if (boundary.length().isParallelTo(AcGeVector3d::kZAxis, kContact))
        return boundary.width();
    return {};
}

std::optional<BoardFrame> fitUpright(const Board& boundary, const AcGeVector3d& across) {
    // With across along X this is X × Z = -Y, so the rear lies towards +Y.
    const AcGeVector3d front = across.crossProduct(AcGeVector3d::kZAxis);
    if (!isStrip(boundary))
        return fitBoard(boundary, across, -front);
    const auto strip = fitBoard(boundary, front, across);
    return strip ? GetBoardFrameTurnedHLW(*strip) : strip;
}

std::optional<Sides> fitUprights(const Board& left, const Board& right) {
    if (!isStrip(left) && !isStrip(right))
        return fitSides(left, right);
    // An ordinary side gives the direction where there is one; with two strips it comes from the
    // right one.
    const auto axis = crosswiseAxis(isStrip(left) ? right : left);
    if (!axis)
        return {};
    // The dot product turns the axis from left to right: -X times -600 gives 600 X. The result is
    // as long as that distance, not a unit vector.
    const AcGeVector3d across = *axis * axis->dotProduct(right.middle() - left.middle());
    const auto first = fitUpright(left, across), second = fitUpright(right, across);
    if (!first || !second)
        return {};
    return Sides{*first, *second};
}

std::optional<BoardFrame> fitLevel(const Board& boundary, const Sides& sides) {
    if (!isStrip(boundary))
        return fitBoard(boundary, sides.up(), sides.across());
    const auto strip = fitBoard(boundary, -sides.back(), sides.across());
    return strip ? GetBoardFrameTurnedLHW(*strip) : strip;
}

} // namespace

std::optional<Opening> FitBoundaryBoards(const Board& left, const Board& right, const Board& upper,
                                         const Board& lower) {
    const std::optional<Sides> sides = fitUprights(left, right);
    if (!sides || sides->clearWidth() <= 0)
        return {};
    const auto above = fitLevel(upper, *sides), below = fitLevel(lower, *sides);
    // The upper board must begin above the top of the lower one. Boards that touch, or were picked
    // in the wrong order, frame no opening.
    if (!above || !below || below->farFace().signedDistanceTo(above->p0) <= 0)
        return {};
    return Opening{*sides, {*above, *below}};
}

AcGePoint3d BackOpening::rearCorner() const {
    // Goes along the inner face of the left board to its rear edge, then straight onto the top of
    // the lower board.
    return lower.farFace().orthoProject(left.farFace().point + back() * left.L);
}

std::optional<BackOpening> pickBackOpening(ReferenceBoards& picked) {
    // The order of the prompts fixes which pick is which board below.
    if (!picked.ask({"\n請選擇左板：", "\n選擇右板：", "\n選擇上板：", "\n選擇下板："}))
        return {};
    const std::optional<Opening> opening =
        orSay(FitBoundaryBoards(picked[0], picked[1], picked[2], picked[3]));
    if (!opening)
        return {};
    return BackOpening{*opening, {picked[0].id, picked[1].id, picked[2].id, picked[3].id}};
}

BoardFrame backFrame(const Sides& sides, const AcGePoint3d& corner, double L, double W, double H) {
    return BoardFrame::at(corner, sides.across(), sides.up(), -sides.back(), L, W, H);
}

AcGePoint3d Insertion::outerCorner(const Sides& sides, const AcGePoint3d& clearCorner) const {
    // Only the left and lower depths move the corner; the right and upper ones just add to the
    // size.
    return clearCorner - sides.across() * m_left_depth - sides.up() * m_down_depth;
}

void Insertion::letInto(const Boundaries& boards, Board& back) const {
    AcDbObjectIdArray grooves;
    kiv_CreateSlot(back, m_left_depth, m_right_depth, m_up_depth, m_down_depth, m_L_clear, m_L_clear,
                   m_H_clear, boards.left, boards.right, boards.upper, boards.lower, 0, grooves);
    SetNormalInterfere(back.id, {boards.left, boards.upper, boards.right, boards.lower});
}
