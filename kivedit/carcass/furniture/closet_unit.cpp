// The carcass of a closet from one dialog: floor, sides, top, back and a front rail.

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/piece_size.h"
#include "kivedit/carcass/backs/back_board.h"
#include "kivedit/carcass/furniture/whole_piece.h"
#include "kivedit/carcass/panels/rail.h"
#include "kivedit/carcass/panels/side_boards.h"
#include "kivedit/carcass/panels/tops_and_floors.h"
#include "kivedit/carcass/steps/builder_dialog.h"

namespace {

struct CClstUnit1Dlg : RememberingDialog {
    double m_Length = 1500, m_Width = 500, m_Height = 600; // along X, Y and Z
    double m_Left_H = 18, m_Top_H = 30, m_Floor_H = 18, m_Back_H = 3, m_Look_H = 18;
    double m_Look_W = 60;
    double m_R = 16; // shapes nothing

    CClstUnit1Dlg() : RememberingDialog(199, "柜單元框架") {
        columns(picture(1162, editPicture(211)),
                column(group("尺寸", row(label("寬"), pieceSize(edit(1011, m_Length))),
                             row(label("深"), pieceSize(edit(1003, m_Width))),
                             row(label("高"), pieceSize(edit(1004, m_Height)))),
                       group("其他尺寸", row(label("望板高"), edit(1060, m_Look_W)),
                             row(label("封邊圓角半徑").hidden(), edit(1046, m_R).hidden()))),
                group("板厚", row(label("旁板"), edit(1044, m_Left_H)),
                      row(label("頂板"), edit(1056, m_Top_H)), row(label("底板"), edit(1057, m_Floor_H)),
                      row(label("背板"), edit(1051, m_Back_H)), row(label("望板"), edit(1059, m_Look_H))));
        buttons(ok("確認"), cancel(), help("CClstUnit1Dlg"));
    }

    Remembered remembered() override {
        return {"CClstUnit1Dlg",
                {{"m_Length", m_Length},
                 {"m_Width", m_Width},
                 {"m_Height", m_Height},
                 {"m_Left_H", m_Left_H},
                 {"m_Top_H", m_Top_H},
                 {"m_Floor_H", m_Floor_H},
                 {"m_Back_H", m_Back_H},
                 {"m_Look_H", m_Look_H},
                 {"m_Look_W", m_Look_W},
                 {"m_R", m_R}}};
    }
};

// Its base point is the lower left front corner.
class ClosetUnit1 : public WholePiece {
public:
    KIV_CLASS(ClosetUnit1, FurniturePart)

    bool GetDataFromDlg() { return sizes.exec() == Dialog::OK && layOutWhereAsked(); }

    bool Rebuild() override {
        rebuildAll({&left, &right, &top, &floor, &back, &rail});
        return true;
    }

private:
    void layOut() override {
        const double width = sizes.m_Length, depth = sizes.m_Width, side = sizes.m_Left_H;
        const double onFloor = sizes.m_Floor_H, underTop = sizes.m_Height - sizes.m_Top_H;
        const double innerWidth = width - 2 * side, innerHeight = underTop - onFloor;

        place(floor, {}, kRight, kBack, width, depth, sizes.m_Floor_H);
        place(left, {0, 0, onFloor}, kBack, kUp, depth, innerHeight, side);
        place(right, {width - side, 0, onFloor}, kBack, kUp, depth, innerHeight, side);
        place(top, {0, 0, underTop}, kRight, kBack, width, depth, sizes.m_Top_H);
        place(back, {side, depth, onFloor}, kRight, kUp, innerWidth, innerHeight, sizes.m_Back_H);
        place(rail, {side, sizes.m_Look_H, underTop - sizes.m_Look_W}, kRight, kUp, innerWidth,
              sizes.m_Look_W, sizes.m_Look_H);
    }

    CClstUnit1Dlg sizes;
    LeftSideBoard left;
    RightSideBoard right;
    PT_TopBoard top;
    PT_FloorBoard floor;
    BackBoard back;
    LookBoard rail;
};

} // namespace

void cmd_Unit1() {
    const CCadCommandStart command;
    if (ClosetUnit1 closet; closet.GetDataFromDlg())
        closet.Rebuild();
}
