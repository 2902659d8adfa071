// The back of a desk hangs under its top: between the sides, or behind them.

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/piece_size.h"
#include "kivedit/carcass/backs/back_board.h"
#include "kivedit/carcass/backs/back_opening.h"
#include "kivedit/carcass/steps/builder_dialog.h"

namespace {

// Asks for the back's sizes and place. The caller fills in the measured sizes before the dialog
// opens; showCover() and showFlush() derive the width, and where wanted the height, from them.
struct CTableBackDlg : BuilderDialog {
    enum Cover { Inset, Overlay };
    enum Id {
        Width = 1011,
        Height = 1003,
        SetIn = 1018,
        Left = 1019,
        Right = 1020,
        Between = 1023,
        Behind = 1024,
        Flush = 1140,
        Picture = 1162
    };

    // As measured
    double m_SideHeight = 0, heightUnderTop = 0, m_InnerWidth = 0, m_OuterWidth = 0;

    // Width and height start afresh from the picked boards for every back, so remembered() leaves
    // them out; the thickness is remembered.
    double m_L = 0, m_W = 0, m_H = 18;
    int m_nCover = Inset;
    double m_back = 0;              // of an inset one, from the rear edges of the sides
    double m_left = 0, m_right = 0; // of an overlaid one, from the ends of the top
    bool m_bSameWidth = false;      // down to the lower edges of the sides

    CTableBackDlg() : BuilderDialog(183, "桌類背板") {
        const auto follow = [this] { showCover(); };
        columns(
            picture(Picture, editPicture(235)),
            column(group("尺寸", row(label("寬"), edit(Width, m_L).disabled()),
                         row(label("高"), edit(Height, m_W)), row(label("厚"), pieceSize(edit(1004, m_H))),
                         check(Flush, "底邊與旁板底邊平齊", m_bSameWidth).onChange([this] { showFlush(); })),
                   group("位置",
                         row(radio(Between, "嵌入式", m_nCover).onChange(follow),
                             radio(Behind, "外掩式", m_nCover).onChange(follow)),
                         row(label("相對左板縮進(S)"), edit(SetIn, m_back)),
                         row(label("左縮進"), edit(Left, m_left).onChange(follow)),
                         row(label("右縮進"), edit(Right, m_right).onChange(follow)))));
        buttons(informationButton(m_L, m_W, m_H), ok("確認"), cancel(), help("CTableBackDlg"));
    }

    Remembered remembered() override {
        return {"CTableBackDlg",
                {{"m_back", m_back},
                 {"m_H", m_H},
                 {"m_left", m_left},
                 {"m_right", m_right},
                 {"m_nCover", m_nCover},
                 {"m_bSameWidth", m_bSameWidth}}};
    }

    // showCover() reads the radio buttons and numbers, so it runs after the base class has set up
    // the dialog.
    void onInit() override {
        BuilderDialog::onInit();
        showCover();
    }

    // The width is never typed in. Overlaid, it is the top's length less both insets: 1200 with
    // insets of 10 and 15 gives 1175. Inset, it is the clear width. The flush height depends on
    // the cover as well, hence the call at the end.
    void showCover() {
        const bool overlay = isChecked(Behind);
        enable(SetIn, !overlay);
        enable(Left, overlay);
        enable(Right, overlay);
        setNumber(Width, overlay ? m_OuterWidth - number(Left) - number(Right) : m_InnerWidth, 1);
        setPixmap(Picture, editPicture(overlay ? 290 : 235));
        showFlush();
    }

    // An inset back starts at the underside of the top, an overlaid one at the upper end of the
    // left side, so each needs its own height to end level with the sides.
    void showFlush() {
        enable(Height, !isChecked(Flush));
        if (isChecked(Flush))
            setNumber(Height, isChecked(Behind) ? m_SideHeight : heightUnderTop, 1);
    }
};

AcGePoint3d upperLeftRearCorner(const Sides& sides, const BoardFrame& top, const CTableBackDlg& dialog) {
    const BoardFrame& left = sides.left;
    // Inset: with a side 600 deep and m_back = 20, the point lies 580 along the side's inner face,
    // then is projected up to the top's near face.
    if (dialog.m_nCover != CTableBackDlg::Overlay)
        return top.nearFace().orthoProject(left.farFace().point + sides.back() * (left.L - dialog.m_back));
    // Overlaid: the back's own thickness is counted in, so behind a side 600 deep an 18 board has
    // its rear corner at 618. The projection moves the point to the top's left end, from where
    // m_left is measured.
    const AcGePlane leftEnd{top.p0, top.length()};
    return leftEnd.orthoProject(left.p0 + sides.back() * (left.L + dialog.m_H) + sides.up() * left.W) +
           sides.across() * dialog.m_left;
}

bool BuildTableBackBoard(BackBoard& back) {
    ReferenceBoards picked;
    if (!picked.ask({"\n選擇左板：", "\n選擇右板：", "\n選擇上板："}))
        return false;
    const std::optional<Sides> sides = fitSides(picked[0], picked[1]);
    // Without sides there is no top either, so the one check below covers both.
    const auto top = orSay(sides ? fitBoard(picked[2], sides->up(), sides->across()) : std::nullopt);
    if (!top)
        return false;

    CTableBackDlg dialog;
    dialog.m_L = dialog.m_InnerWidth = sides->clearWidth();
    dialog.m_W = dialog.heightUnderTop = std::abs(top->nearFace().signedDistanceTo(sides->left.p0));
    dialog.m_SideHeight = sides->left.W;
    dialog.m_OuterWidth = top->L;
    dialog.nameSection = "TBackBoard";
    if (!dialog.askFor(back))
        return false;
    // The frame starts at the lower corner, hence the step down by the final height and not by the
    // measured one.
    const AcGePoint3d corner = upperLeftRearCorner(*sides, *top, dialog) - sides->up() * dialog.m_W;
    back.setFrame(backFrame(*sides, corner, dialog.m_L, dialog.m_W, dialog.m_H));
    return kiv_SelectRandomEdge(back.sealEdge);
}

} // namespace

// Rebuild() is reached when boards, dialog and edge have all been answered; giving up at one of
// them builds nothing.
void cmd_Tableback() {
    const CCadCommandStart command;
    BackBoard back;
    if (BuildTableBackBoard(back))
        back.Rebuild();
}
