/*
 * Places tops and floors against two picked sides. Each GetDataFromDlg picks the sides, passes
 * their measures to a dialog and turns the answer into a frame that starts from the left side's
 * lower front outer corner. Three helpers cover the flush, clamped and overhanging forms, and End
 * tells them whether the board belongs above or below. A refused pick or a cancelled dialog
 * returns false, and buildBoard then builds nothing.
 */
#include "kivedit/carcass/panels/tops_and_floors.h"

#include "kivadd/model/board/resize.h"
#include "kivedit/carcass/panels/board_dialog.h"
#include "kivedit/carcass/panels/top_and_floor_dialogs.h"
#include "kivedit/carcass/steps/board_command.h"
#include "kivedit/carcass/steps/opening.h"
#include "kivedit/carcass/steps/reference_boards.h"

namespace {

enum class End { Top, Floor };

// Where a top or a floor begins: `across` from the outer face of the left side, `back` from its front edge,
// `up` from its lower end.
BoardFrame lyingAt(const Sides& sides, double across, double back, double up, double L, double W, double H) {
    return BoardFrame::at(sides.left.p0 + sides.across() * across + sides.back() * back + sides.up() * up,
                          sides.across(), sides.back(), sides.up(), L, W, H);
}

// The height of a board that lies on the sides or carries them
double outside(End end, const Sides& sides, double H) { return end == End::Top ? sides.left.W : -H; }

bool askForFlush(Board& board, End end) {
    ReferenceBoards picked;
    const std::optional<Sides> sides = picked.askForSides("\n選擇左旁板：", "\n選擇右旁板：");
    if (!sides)
        return false;
    CBoardDlg dialog(board.ClassName());
    // The measures are kept apart from the dialog's members, and the frame below uses these
    // copies. Only the thickness is taken from the dialog.
    const double L = dialog.L = sides->outerWidth(), W = dialog.W = sides->left.L;
    // Flush boards remember their name under PartName, not under the default key of askFor; with
    // another key the stored names would not be found.
    if (!dialog.askFor(board, "PartName"))
        return false;
    board.setFrame(lyingAt(*sides, 0, 0, outside(end, *sides, dialog.H), L, W, dialog.H));
    return kiv_SelectRandomEdge(board.sealEdge);
}

bool askForClamped(Board& board, End end, ClampedDialog&& dialog, const QString& leftPrompt,
                   const QString& rightPrompt) {
    ReferenceBoards picked;
    const std::optional<Sides> sides = picked.askForSides(leftPrompt, rightPrompt);
    if (!sides)
        return false;
    const BoardFrame& left = sides->left;
    dialog.L = sides->clearWidth();
    dialog.baseDepth = left.L;
    if (!dialog.askFor(board))
        return false;
    // The frame starts at the lower face, so a top also loses its own thickness: 2000 high sides,
    // a distance of 50 and a thickness of 18 give 1932. A floor's distance already leads to its
    // lower face.
    const double height = end == End::Top ? left.W - dialog.fromEnd - dialog.H : dialog.fromEnd;
    // Width and depth are worked out again from the sides, because the dialog shows them rounded
    // to one decimal.
    board.setFrame(lyingAt(*sides, left.H, dialog.front, height, sides->clearWidth(),
                           left.L - dialog.front - dialog.back, dialog.H));
    return kiv_SelectRandomEdge(board.sealEdge);
}

// Returns the frame without setting it, as CT_TopBoard must pick its shape first. Empty if there
// are no sides or the dialog is cancelled.
std::optional<BoardFrame> askForOverhanging(Board& board, End end, OverhangDialog& dialog,
                                            const std::optional<Sides>& sides) {
    if (!sides)
        return {};
    dialog.baseWidth = sides->outerWidth();
    dialog.baseDepth = sides->left.L;
    if (!dialog.askFor(board))
        return {};
    // The overhangs move the start outwards: 10 on the left and 20 in front give -10 across and
    // -20 back. Length and depth come from the dialog, since a round or curved top does not follow
    // the sides.
    return lyingAt(*sides, -dialog.left, -dialog.front, outside(end, *sides, dialog.H), dialog.L, dialog.W,
                   dialog.H);
}

} // namespace

TopBoard::TopBoard() {
    describeBoard(*this, "頂板", 130, "寬", "深");
    storeFrontEdge(1);
}
FloorBoard::FloorBoard() {
    describeBoard(*this, "底板", 130, "寬", "深");
    storeFrontEdge(1);
}

bool PT_TopBoard::GetDataFromDlg() { return askForFlush(*this, End::Top); }
bool PT_FloorBoard::GetDataFromDlg() { return askForFlush(*this, End::Floor); }

bool IN_TopBoard::GetDataFromDlg() {
    return askForClamped(*this, End::Top, CIn_TopBdDlg(), "\n選擇左旁板：", "\n選擇右旁板：");
}

bool IN_FloorBoard::GetDataFromDlg() {
    return askForClamped(*this, End::Floor, CIn_FloorDlg(), "\n請選擇左旁板：", "\n請選擇右旁板：");
}

bool CT_TopBoard::GetDataFromDlg() {
    ReferenceBoards picked;
    CCT_Top dialog;
    // Noted before the dialog is shown, because its options can change styleData. This is the
    // setting as it was read from the file.
    const bool wasStretched = !dialog.styleData.random.SameSize;
    const std::optional<BoardFrame> frame = askForOverhanging(
        *this, End::Top, dialog, picked.askForSides("\n請選擇左旁板：", "\n請選擇右旁板："));
    if (!frame)
        return false;
    // The style goes in before PickShape, which works on the board and is given no style of its
    // own.
    SetBdStyle(dialog.boardStyle(), dialog.styleData);
    if (!PickShape(false))
        return false;
    setFrame(*frame); // a drawn outline has brought the frame of where it was drawn
    fitToStyle(*this);
    if (wasStretched)
        tellOfStretching(*this);
    return finishBands(dialog);
}

bool CT_FloorBoard::GetDataFromDlg() {
    ReferenceBoards picked;
    CCtFloorDlg dialog;
    const std::optional<BoardFrame> frame =
        askForOverhanging(*this, End::Floor, dialog, picked.askForSides("\n請選擇左板：", "\n請選擇右板："));
    if (!frame)
        return false;
    setFrame(*frame);
    return kiv_SelectRandomEdge(sealEdge);
}

void cmd_pt_top() { buildBoard<PT_TopBoard>(); }
void cmd_pt_floor() { buildBoard<PT_FloorBoard>(); }
void cmd_in_top() { buildBoard<IN_TopBoard>(); }
void cmd_in_floor() { buildBoard<IN_FloorBoard>(); }
void cmd_ct_top() { buildBoard<CT_TopBoard>(); }
void cmd_Ct_floor() { buildBoard<CT_FloorBoard>(); }
