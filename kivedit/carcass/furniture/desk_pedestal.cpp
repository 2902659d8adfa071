#include "kivadd/model/board/general_board.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/groups.h"
#include "kivadd/shell/piece_size.h"
#include "kivedit/carcass/backs/back_board.h"
#include "kivedit/carcass/furniture/whole_piece.h"
#include "kivedit/carcass/panels/pedestal_side_dialog.h"
#include "kivedit/carcass/panels/rail.h"
#include "kivedit/carcass/panels/tops_and_floors.h"
#include "kivedit/carcass/steps/builder_dialog.h"

namespace {

// The sizes of a pedestal but for those of its sides, which have a dialog of their own.
struct tagPillarDim {
    double m_Width = 556;
    double m_Height = 724;
    double m_Depth = 550;
    double m_Radiu = 15;       // shapes no board
    double m_wbThickness = 18; // of rail and foot board
    double m_dbThickness = 18; // of floor and top
    double m_bbThickness = 18; // of the back
};

struct CLegDlg : RememberingDialog, tagPillarDim {
    CLegDlg() : RememberingDialog(251, "台腳") {
        columns(picture(1162, editPicture(257)),
                column(group("總體外形", row(label("寬"), pieceSize(edit(1004, m_Width))),
                             row(label("高"), pieceSize(edit(1005, m_Height))),
                             row(label("深"), pieceSize(edit(1119, m_Depth))),
                             row(label("圓角半徑"), edit(1011, m_Radiu))),
                       group("板厚", row(label("望板厚"), edit(1007, m_wbThickness)),
                             row(label("底板厚"), edit(1009, m_dbThickness)),
                             row(label("背板厚"), edit(1022, m_bbThickness))),
                       row(button(1010, "側板尺寸...", [this] { cbDlg.exec(); }))));
        buttons(ok("確定"), cancel("取消"), help("CLegDlg"));
    }

    Remembered remembered() override {
        return {"CLegDlg",
                {{"m_Width", m_Width},
                 {"m_Height", m_Height},
                 {"m_Depth", m_Depth},
                 {"m_Radiu", m_Radiu},
                 {"m_wbThickness", m_wbThickness},
                 {"m_dbThickness", m_dbThickness},
                 {"m_bbThickness", m_bbThickness},
                 {"cbDlg.m_cbThickness", cbDlg.m_cbThickness},
                 {"cbDlg.m_cbHeight1", cbDlg.m_cbHeight1},
                 {"cbDlg.m_cbHeight2", cbDlg.m_cbHeight2},
                 {"cbDlg.m_cbHolew", cbDlg.m_cbHolew},
                 {"cbDlg.m_cbRadiu", cbDlg.m_cbRadiu}}};
    }

    CBDialog cbDlg;
};

// Carries one end of a desk: two sides with a notch in their front edge, a rail above the notch and a foot
// board below it, top, floor and back. The base point is its lower front left corner.
class DeskPillar1 : public WholePiece {
public:
    KIV_CLASS(DeskPillar1, FurniturePart)
    DeskPillar1();

    bool BuildPillar(); // asks for the sizes and the place
    bool Rebuild() override;

private:
    void layOut() override;

    CLegDlg size;
    GeneralBoard m_LeftSide, m_RightSide;
    IN_TopBoard m_Top;
    IN_FloorBoard m_Floor;
    LookBoard m_UpperRail, m_FootBoard;
    BackBoard m_Back;
};

DeskPillar1::DeskPillar1() {
    m_LeftSide.name = "台腳左側板";
    m_RightSide.name = "台腳右側板";
    m_Top.name = "台腳頂板";
    m_Floor.name = "台腳底板";
    m_UpperRail.name = "台腳上望板";
    m_FootBoard.name = "台腳腳前板";
    m_Back.name = "台腳背板";
    m_LeftSide.colour = m_RightSide.colour = 6; // as other sides
    m_LeftSide.frontEdge = m_RightSide.frontEdge = 4;
}

bool DeskPillar1::BuildPillar() { return size.exec() == Dialog::OK && layOutWhereAsked(); }

void DeskPillar1::layOut() {
    const CBDialog& sides = size.cbDlg;
    const double height = size.m_Height, depth = size.m_Depth;
    const double side = sides.m_cbThickness, rail = size.m_wbThickness, level = size.m_dbThickness;
    const double above = sides.m_cbHeight1, below = sides.m_cbHeight2;
    const double innerWidth = size.m_Width - 2 * side, innerDepth = depth - rail - size.m_bbThickness;

    place(m_LeftSide, {0, 0, 0}, kBack, kUp, depth, height, side);
    place(m_RightSide, {size.m_Width - side, 0, 0}, kBack, kUp, depth, height, side);
    place(m_FootBoard, {side, rail, 0}, kRight, kUp, innerWidth, below, rail);
    place(m_UpperRail, {side, rail, height - above}, kRight, kUp, innerWidth, above, rail);
    place(m_Back, {side, depth, 0}, kRight, kUp, innerWidth, height, size.m_bbThickness);
    place(m_Floor, {side, rail, below - level}, kRight, kBack, innerWidth, innerDepth, level);
    place(m_Top, {side, rail, height - level}, kRight, kBack, innerWidth, innerDepth, level);

    tagBoardStyleData outline;
    outline.pillarSide.SetValue(above, below, sides.m_cbHolew, sides.m_cbRadiu);
    for (Board* board : {&m_LeftSide, &m_RightSide})
        board->SetBdStyle(Kiv::Board_Style::PillarSide, outline);
}

bool DeskPillar1::Rebuild() {
    kiv_MakeKivGroup(
        rebuildAll({&m_LeftSide, &m_RightSide, &m_Top, &m_Floor, &m_UpperRail, &m_FootBoard, &m_Back}),
        "台腳編組", true);
    return true;
}

} // namespace

void cmd_PillarMake() {
    const CCadCommandStart command;
    if (DeskPillar1 pedestal; pedestal.BuildPillar())
        pedestal.Rebuild();
}
