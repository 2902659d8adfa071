/*
 * Builds a shelf between two sides and in front of a back board. The picked boards give the clear
 * width and the depth, the dialog gives sizes and gaps, and the shelf is first framed at the lower
 * end of the sides. A last step then brings it to its height, measured from a lower board or
 * dragged. Mirroring has a path of its own, in which Mirror_LeftRight and Update work together
 * through keepsUpperFace.
 */
#include "kivedit/carcass/panels/partitions.h"

#include "kivadd/model/pairs/board_pairs.h"
#include "kivedit/carcass/panels/partition_dialogs.h"
#include "kivedit/carcass/steps/board_command.h"
#include "kivedit/carcass/steps/mirrored_copy.h"
#include "kivedit/carcass/steps/opening.h"
#include "kivedit/carcass/steps/reference_boards.h"

#include <QScopedValueRollback>

ShelfBoard::ShelfBoard() {
    describeBoard(*this, "橫擱板", 0, "寬", "深");
    storeFrontEdge(1);
}

namespace {

// Between two sides, as deep as from their front to a back board.
struct ShelfPlace {
    Sides sides;
    double depth;
};

// The depth runs from the face of the back board that looks forward to the front edge of the right
// side. Empty if the sides or the back board do not fit.
std::optional<ShelfPlace> fitPlace(const Board& left, const Board& right, const Board& back) {
    const std::optional<Sides> sides = fitSides(left, right);
    const auto behind = sides ? fitBoard(back, -sides->back(), sides->across()) : std::nullopt;
    if (!behind)
        return {};
    return ShelfPlace{*sides, behind->farFace().signedDistanceTo(sides->right.p0)};
}

} // namespace

bool ShelfBoard::GetDataFromDlg() {
    ReferenceBoards picked;
    if (!picked.ask({"\n請選擇左板：", "\n選擇右板：", "\n選擇背板："}))
        return false;
    std::optional<ShelfPlace> place = fitPlace(picked[0], picked[1], picked[2]);
    // With the sides exchanged, across and back point the other way and the depth is measured from
    // the opposite edge. A first result that is no deeper than a groove and less than the turned
    // one therefore means a swapped pick.
    const std::optional<ShelfPlace> turned = fitPlace(picked[1], picked[0], picked[2]);
    if (place && turned && place->depth <= kDeepestGroove && place->depth < turned->depth)
        place = turned; // the right side was picked first
    if (!orSay(place))
        return false;
    const Sides& sides = place->sides;
    const AcGePoint3d origin = sides.right.p0;
    CShelfBdDlg dialog(sides.clearWidth(), place->depth);
    if (!dialog.askFor(*this) || (dialog.makeTwo && !PickSymmetry(picked, sides)))
        return false;

    // right.p0 lies on the inner face of the right side, so the frame starts a gap and a length to
    // its left: a gap of 1 and a length of 562 give 563, which leaves 1 free at the right end.
    setFrame(BoardFrame::at(origin + sides.back() * dialog.front - sides.across() * (dialog.clear + dialog.L),
                            sides.across(), sides.back(), sides.up(), dialog.L, dialog.W, dialog.H));
    const bool placed = dialog.placing == CShelfBdDlg::FromBoard
                            ? LocateAboveBoard(picked, sides)
                            : DragLocate("\n移動鼠標定位，單擊確定(與右板底邊距)：", length());
    return placed && kiv_SelectRandomEdge(sealEdge);
}

bool ShelfBoard::PickSymmetry(ReferenceBoards& picked, const Sides& sides) {
    if (!picked.ask({"\n請選擇對稱左板：", "\n請選擇對稱右板："}))
        return false;
    // The direction passed is across, not up, so lower and upper stand for two boards beside each
    // other.
    const std::optional<Levels> pair = orSay(fitLevels(picked[-1], picked[-2], sides.across(), sides.back()));
    if (pair)
        SetSymmetry(pair->lower, pair->upper);
    return bool(pair);
}

bool ShelfBoard::LocateAboveBoard(ReferenceBoards& picked, const Sides& sides) {
    if (!picked.ask({"\n選擇基准下板："}))
        return false;
    const std::optional<BoardFrame> base = orSay(fitBoard(picked[-1], sides.up(), sides.across()));
    return base && LocateFrom(*base, "\n與基准下板內側距：");
}

// Copies only across a plane square to the line from p0 to p1; for another plane it does nothing.
// The flag holds just for this call, and the rollback restores it on each way out.
void ShelfBoard::Mirror_LeftRight(const AcGePoint3d& point, const AcGeVector3d& normal) {
    const QScopedValueRollback upright(keepsUpperFace, true);
    if ((p1 - p0).isParallelTo(normal, kContact))
        buildMirroredCopy(*this, {point, normal});
}

// While the flag is set, a mirrored shelf is read from its other end instead of going through the
// usual update. A rebuild takes the usual way even then.
void ShelfBoard::Update(bool rebuild) {
    if (keepsUpperFace && !rebuild && IsMirrored())
        readFromOtherEnd(*this);
    else
        Board::Update(rebuild);
}

void cmd_shelf() { ShelfBoard().BuildWithTwin(); }
