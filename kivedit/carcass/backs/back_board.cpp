/*
 * Builds a back between four picked boards. The opening they frame gives the dialog its clear
 * sizes, and the answer becomes the frame of the board. The mounting decides from which corner the
 * frame starts and whether grooves are cut.
 */
#include "kivedit/carcass/backs/back_board.h"

#include "kivadd/model/pairs/board_pairs.h"
#include "kivedit/carcass/backs/back_board_dialog.h"
#include "kivedit/carcass/steps/board_command.h"

namespace {

AcGePlane rearFace(const BoardFrame& level) { return {level.p0 + level.width() * level.W, level.width()}; }

// A back that stands behind the lower board ends under an upper one that reaches further back.
double heightWhenStanding(const Opening& opening) {
    // With the upper board's near face 682 above the foot of a side 700 high, the back is 682 high
    // if that board overhangs, else 700.
    const double overhang = rearFace(opening.lower).signedDistanceTo(rearFace(opening.upper).point);
    return overhang > kContact.equalPoint
               ? std::abs(opening.upper.nearFace().signedDistanceTo(opening.left.p0))
               : opening.left.W;
}

AcGePoint3d cornerOfBack(const BackOpening& opening, const CBackBdDlg& dialog) {
    if (dialog.mounting == CBackBdDlg::Inserted)
        return dialog.insertion.outerCorner(opening, opening.rearCorner() - opening.back() * dialog.m_back);
    // The thickness runs towards the front, so the corner goes back by m_H and the front of the
    // back touches the lower board.
    return rearFace(opening.lower).orthoProject(opening.left.farFace().point) +
           opening.back() * dialog.insertion.m_H;
}

} // namespace

BackBoard::BackBoard() { describeBoard(*this, "背板", 30, "寬", "高"); }

bool BackBoard::GetDataFromDlg() {
    ReferenceBoards picked;
    const std::optional<BackOpening> opening = pickBackOpening(picked);
    if (!opening)
        return false;

    CBackBdDlg dialog;
    dialog.baseWidth = opening->clearWidth();
    dialog.baseHeight = opening->clearHeight();
    dialog.standingHeight = heightWhenStanding(*opening);
    if (!dialog.askFor(*this) || !kiv_SelectRandomEdge(sealEdge))
        return false;

    setFrame(backFrame(*opening, cornerOfBack(*opening, dialog), dialog.L, dialog.W, dialog.insertion.m_H));
    // Grooves need the id of a built board.
    if (Rebuild() && dialog.mounting == CBackBdDlg::Inserted)
        dialog.insertion.letInto(opening->boards, *this);
    return true;
}

void cmd_back_board() {
    const CCadCommandStart command;
    BackBoard().GetDataFromDlg();
}
