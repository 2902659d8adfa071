/*
 * Makes a rail from three picked boards and a dialog. The two sides are picked first, since they
 * give the directions up, across and back by which the base board is then read. The dialog opens
 * last, because it needs the clear width and the base board's thickness. Its answers become one
 * corner, from which the rail's frame is laid out.
 */
#include "kivedit/carcass/panels/rail.h"

#include "kivadd/shell/piece_size.h"
#include "kivedit/carcass/panels/controls.h"
#include "kivedit/carcass/steps/board_command.h"
#include "kivedit/carcass/steps/builder_dialog.h"
#include "kivedit/carcass/steps/opening.h"
#include "kivedit/carcass/steps/reference_boards.h"

using namespace PanelControl;

namespace {

struct CLookBoardDlg : BuilderDialog {
    enum { kFitting = 1054, kLeftCover = 1018, kRightCover = 1019 };
    enum Fitting { Inset, FullOverlay, HalfOverlay }; // the last two differ only in the covers that are typed

    double L = 0, W = 60, H = 22;
    int fitting = Inset;
    double front = 0;
    double leftCover = 0, rightCover = 0;
    double innerWidth, baseThickness;
    double topDist; // below the upper face of the base board

    // The distance starts as the base board's thickness, so the rail's upper edge meets the
    // underside of that board: under an 18 thick top it lies 18 below the top's upper face.
    CLookBoardDlg(double innerWidth, double baseThickness)
        : BuilderDialog(164, "望板與擋灰條"), innerWidth(innerWidth), baseThickness(baseThickness),
          topDist(baseThickness) {
        const auto follow = [this] { showLength(); };
        const Control sizes = group("尺寸", row(label("寬(&L)"), edit(kLength, L).disabled()),
                                    row(label("高(&W)"), pieceSize(edit(kWidth, W))),
                                    row(label("厚(&H)"), pieceSize(edit(kThickness, H))));
        const Control place = group(
            "定位",
            row(label("安裝方式"), choice(kFitting, fitting, {"嵌入式", "全掩式", "半掩式"}).onChange([this] {
                showFitting();
            })),
            row(label("左掩"), edit(kLeftCover, leftCover).onChange(follow)),
            row(label("右掩"), edit(kRightCover, rightCover).onChange(follow)),
            row(label("相對左板縮進(&S)"), edit(kFront, front)),
            row(label("頂部與基准板頂部距離(&D)"), edit(1053, topDist).tip("以基准板的頂部為基准,向下為正")),
            row(label("基准板厚"), edit(1111, this->baseThickness).disabled()));
        columns(picture(kPicture, editPicture(222)),
                column(sizes, place, row(edgeButton(1086, L, W, H), informationButton(L, W, H))));
        buttons(ok("確認"), cancel(), help("CLookBoardDlg"));
    }

    Remembered remembered() override {
        return {"CLookBoardDlg",
                {{"m_front", front},
                 {"m_H", H},
                 {"m_W", W},
                 {"m_FixStyle", fitting},
                 {"m_leftcover", leftCover},
                 {"m_rightcover", rightCover}}};
    }

    void onInit() override {
        BuilderDialog::onInit();
        showFitting();
    }

    // An overlay rail lies in front of the sides, so only an inset one has a setback and only an
    // overlay one has covers. The covers are set to 0 for an inset rail because showLength adds
    // them whether or not their edits are enabled.
    void showFitting() {
        const bool inset = index(kFitting) <= Inset;
        enable(kFront, inset);
        for (int cover : {kLeftCover, kRightCover}) {
            enable(cover, !inset);
            if (inset)
                setNumber(cover, 0);
        }
        showLength();
    }

    // Reads the edits, not the members, so the length follows the typing. A clear width of 564
    // with covers of 18 and 9 shows 591.0.
    void showLength() { setNumber(kLength, innerWidth + number(kLeftCover) + number(kRightCover), 1); }
};

} // namespace

LookBoard::LookBoard() {
    describeBoard(*this, "望板", 6, "寬", "高");
    storeFrontEdge(0); // of older drawings, where it may stand in a drawer
    frontEdge = 1;     // the long one, which is seen
}

bool LookBoard::GetDataFromDlg() {
    ReferenceBoards picked;
    const std::optional<Sides> sides = picked.askForSides("\n選擇左板：", "\n選擇右板：");
    if (!sides || !picked.ask({"\n選擇基准板(底板，頂板，橫擱板)："}))
        return false;
    const std::optional<BoardFrame> base = orSay(fitBoard(picked[-1], sides->up(), sides->across()));
    if (!base)
        return false;
    CLookBoardDlg dialog(sides->clearWidth(), base->H);
    if (!dialog.askFor(*this))
        return false;

    // The thickness runs forward from the corner, so an inset rail starts its own thickness
    // further back: a setback of 5 and a thickness of 22 give 27, and the front face ends 5 behind
    // the sides' edges.
    const double behindFront = dialog.fitting <= CLookBoardDlg::Inset ? dialog.front + dialog.H : 0;
    // left.p0 lies on the outer face of the left side. Adding that side's thickness less the cover
    // reaches the rail's left end: 18 and a cover of 15 give 3. Downwards, a distance of 18 and a
    // width of 60 put the lower edge 78 below the base board's upper face.
    const AcGePoint3d corner =
        base->farFace().orthoProject(sides->left.p0) - sides->up() * (dialog.topDist + dialog.W) +
        sides->across() * (sides->left.H - dialog.leftCover) + sides->back() * behindFront;
    setFrame(
        BoardFrame::at(corner, sides->across(), sides->up(), -sides->back(), dialog.L, dialog.W, dialog.H));
    return kiv_SelectRandomEdge(sealEdge);
}

void cmd_LookBoard() { buildBoard<LookBoard>(); }
