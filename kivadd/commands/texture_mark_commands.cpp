/*
 * Sets, removes, hides and shows the texture marks of boards. Setting asks for the boards first
 * and for the direction afterwards, then works out the angle for each board from its own length
 * and width. Setting and removing both go through changeBoards, which rebuilds every board it has
 * changed. Hiding and showing work on the layer "TMark" alone and leave the boards untouched.
 */
#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/layers.h"
#include "kivadd/shell/remembering_dialog.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"

#include <numbers>

using std::numbers::pi;

namespace {

// Which way the grain of many boards shall run.
struct CTmarkDlg : RememberingDialog {
    // The values follow the order of the radio buttons below, and the number is remembered between
    // runs, so the order must not change.
    enum Direction { AcrossLength, AlongLength, AlongLonger, AlongShorter };
    int direction = AlongLonger;
    int arrow = 1;

    CTmarkDlg() : RememberingDialog(762, "生成默認木紋方向") {
        columns(group("木紋方向", radio(1653, "1 / 3 邊", direction), radio(1006, "2 / 4 邊", direction),
                      radio(1011, "較長向", direction), radio(1003, "較短向", direction)),
                group("木紋形狀", radio(1004, "山紋", arrow), radio(1005, "箭頭", arrow)));
        buttons(ok("確認"), cancel(), help("CTmarkDlg"));
    }

    Remembered remembered() override { return {"CTmarkDlg", {{"m_13", direction}, {"m_bArrow", arrow}}}; }

    // Decides per board, so one choice can turn the grain differently on two boards. With
    // AlongLonger a board of 600 x 400 gives false and one of 400 x 600 gives true. A square board
    // counts as longer in W, so AlongLonger gives true and AlongShorter false.
    bool acrossLength(double L, double W) const {
        return direction == AcrossLength || (direction == AlongLonger && W >= L) ||
               (direction == AlongShorter && W < L);
    }
};

AcDbObjectIdArray pickBoards() {
    AcDbObjectIdArray boards;
    pickSingly(boards, Kiv::ssgetType::Board, "\n請選擇板：");
    return boards;
}

template <class Change> void changeBoards(const AcDbObjectIdArray& boards, Change change) {
    for (AcDbObjectId id : metered("正在更新紋理標記，請稍候", boards)) {
        const auto board = openAs<Board>(id);
        // An id that does not open as a Board is skipped, and the remaining boards are still
        // changed.
        if (!board)
            continue;
        change(*board);
        board->Rebuild();
    }
}

} // namespace

void cmd_TMark() {
    CCadCommandStart command;
    const AcDbObjectIdArray boards = pickBoards();
    CTmarkDlg dialog;
    // With nothing picked the dialog does not come up at all.
    if (boards.empty() || dialog.exec() != Dialog::OK)
        return;
    changeBoards(boards, [&](Board& board) {
        board.SetTMarkState(true);
        tagTextureMark mark;
        // The present data is read first so that whatever else the mark holds survives; just the
        // angle and the arrow are replaced.
        board.GetTMarkData(mark);
        mark.angle = dialog.acrossLength(board.L, board.W) ? pi / 2 : 0;
        mark.arrow = dialog.arrow != 0;
        board.SetTMarkData(mark);
    });
}

void cmd_DelTMark() {
    CCadCommandStart command;
    changeBoards(pickBoards(), [](Board& board) { board.SetTMarkState(false); });
}

void cmd_HideTMark() {
    const UndoStep step;
    kiv_FreezeLayer("TMark", true);
}

void cmd_ViewTMark() {
    const UndoStep step;
    kiv_FreezeLayer("TMark", false);
    // Thawed marks have to be drawn again, which is why showing regenerates the drawing and hiding
    // does not.
    acedCommand("REGENALL");
}
