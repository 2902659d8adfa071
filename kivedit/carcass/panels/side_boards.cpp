/*
 * Builds the upright sides of a carcass, singly or as a pair. A left side takes its sizes from a
 * dialog and its place from a point; a right side is put at a distance from a left one that is
 * already drawn. The pair asks once for the sizes of both, shows them together while the point is
 * asked, and derives the right side's frame from the left one's. The sizes must be set before a
 * point is asked, since the preview draws with them.
 */
#include "kivedit/carcass/panels/side_boards.h"

#include "kivadd/boardshape/board_frame.h"
#include "kivadd/shell/piece_size.h"
#include "kivedit/carcass/panels/board_dialog.h"
#include "kivedit/carcass/steps/board_command.h"
#include "kivedit/carcass/steps/reference_boards.h"
#include "platform/editor/preview.h"

namespace {

struct CLR_BoardDlg : BuilderDialog {
    double L = 500, W = 2000, H = 25;
    double outDist = 1988; // between the outer faces

    CLR_BoardDlg() : BuilderDialog(161, "左右旁板") {
        columns(picture(1162, editPicture(223)),
                column(group("尺寸", row(label("深(&L)"), pieceSize(edit(1011, L))),
                             row(label("高(&W)"), pieceSize(edit(1003, W))),
                             row(label("厚(&H)"), pieceSize(edit(1004, H))),
                             row(label("兩旁板外側距 (&D)"), edit(1078, outDist))),
                       row(edgeButton(1077, L, W, H))));
        buttons(ok("確認"), cancel(), help("CLR_BoardDlg"));
    }

    Remembered remembered() override {
        return {"CLR_BoardDlg", {{"m_H", H}, {"m_L", L}, {"m_W", W}, {"m_OutDist", outDist}}};
    }
};

// Both sides of a carcass. The drawing keeps the two boards and knows nothing of the pair.
struct LeftRightSideBoard {
    LeftSideBoard left;
    RightSideBoard right;

    bool BuildPair() {
        CLR_BoardDlg dialog;
        if (dialog.exec() != Dialog::OK)
            return false;
        left.SetDimension(dialog.L, dialog.W, dialog.H);
        const auto placeRight = [&] {
            // The shift is between like faces of the two boards, so one thickness comes off the
            // outer distance: 1988 less 25 moves the right side by 1963, and its outer face ends
            // at 1988.
            right.setFrame(left.movedBy(left.thickness() * (dialog.outDist - dialog.H)));
        };
        // Runs inside the left side's preview, after that side has been placed. The id is dropped
        // so that the right board does not go on holding that of a preview entity.
        const auto showRight = [&] {
            placeRight();
            right.Rebuild();
            right.SetId({});
        };
        if (!left.PlaceAtPoint(showRight) || !kiv_SelectRandomEdge(dialog.design.sealEdge))
            return false;
        // The last preview need not have been drawn at the point finally given. PlaceAtPoint sets
        // the left side anew after the answer but does not call showRight, so the right side has
        // to follow here.
        placeRight();
        for (Board* side : std::initializer_list<Board*>{&left, &right}) {
            side->sealEdge = dialog.design.sealEdge;
            // Each class has its own stored name; without one the board keeps the name from its
            // constructor.
            if (QString name; kiv_R(side->ClassName(), "m_sPartName", name))
                side->SetName(name, false);
        }
        // The right side is a shifted copy, not a mirrored one: its thickness runs towards its
        // outer face, the left one's towards the inside. So only its edge directions are reversed,
        // after the common bands have been copied.
        right.sealEdge.ReverseAllDir();
        return true;
    }

    bool Rebuild() { return left.Rebuild() && right.Rebuild(); }
};

bool askForSide(Board& side) {
    CBoardDlg dialog(side.ClassName());
    if (!dialog.askFor(side))
        return false;
    side.SetDimension(dialog.L, dialog.W, dialog.H);
    return kiv_SelectRandomEdge(side.sealEdge);
}

bool placeBesideLeft(Board& right) {
    const LitBoard left("\n選擇左旁板：");
    double distance = 0;
    if (!left || acedGetDist("\n與左旁板的中心距離：", distance) != RTNORM)
        return false;
    // The distance is the shift itself, with no thickness taken off: 600 between two boards 18
    // thick leaves 582 clear.
    right.setFrame(left->movedBy(left->thickness() * distance));
    return true;
}

} // namespace

LeftSideBoard::LeftSideBoard() {
    describeBoard(*this, "左旁板", 6, "深", "高");
    storeFrontEdge(4);
}
RightSideBoard::RightSideBoard() {
    describeBoard(*this, "右旁板", 6, "深", "高");
    storeFrontEdge(4);
}

bool LeftSideBoard::GetDataFromDlg() { return askForSide(*this); }
// The place comes first because the frame is taken from the left board. The sizes from the dialog
// are set afterwards and so prevail.
bool RightSideBoard::GetDataFromDlg() { return placeBesideLeft(*this) && askForSide(*this); }

bool LeftSideBoard::PlaceAtPoint(const std::function<void()>& showMore) {
    AcGePoint3d corner;
    const auto place = [&] {
        setFrame(BoardFrame::at(corner, AcGeVector3d::kYAxis, AcGeVector3d::kZAxis, AcGeVector3d::kXAxis, L,
                                W, H));
    };
    // Draws the board at the current corner for each preview, and drops its id so that the final
    // Rebuild does not start with that of a preview entity.
    const Preview shown([&] {
        place();
        Rebuild();
        SetId({});
        if (showMore)
            showMore();
    });
    if (shown.askPoint("\n點：", corner) != RTNORM)
        return false;
    // Sets the frame once more, from the point that was given and not the last one previewed.
    place();
    return true;
}

void cmd_leftright() {
    const CCadCommandStart command;
    if (LeftRightSideBoard pair; pair.BuildPair())
        pair.Rebuild();
}

void cmd_LS_Board() {
    const CCadCommandStart command;
    if (LeftSideBoard board; board.GetDataFromDlg() && board.PlaceAtPoint())
        board.Rebuild();
}

void cmd_rs_board() { buildBoard<RightSideBoard>(); }
