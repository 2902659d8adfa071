// SearchBd: finds a board by its name and number, also a hidden one, and lights it up.

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/remembering_dialog.h"
#include "kivadd/shell/texts.h"
#include "kivedit/tools/view/board_list_dialog.h"
#include "kivedit/tools/view/hiding.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/marks.h"

namespace {

struct NamedBoard {
    AcDbObjectId id;
    QString line; // as the list shows it
};

std::vector<NamedBoard> solidBoardsOfDrawing() {
    AcDbObjectIdArray ids;
    kiv_ssgetPart(ids, Kiv::ssgetType::FurnitureBoard, true, {});
    std::vector<NamedBoard> boards;
    for (AcDbObjectId id : ids) {
        if (const auto board = openAs<FurnitureBoard>(id); board && !board->Is2dBoard())
            boards.push_back({id, boardLine(*board)});
    }
    return boards;
}

struct CQueryDlg : BoardListDialog {
    QString chosen;

    explicit CQueryDlg(const QStringList& lines) : BoardListDialog(249, "選擇部件") {
        boardList(lines).sorted().onDoubleClick([this] { onOk(); });
        buttons(ok(), cancel());
    }

    void onInit() override { setIndex(kBoards, rowCount(kBoards) > 0 ? 0 : -1); }
    void onOk() override {
        chosen = text(kBoards);
        Dialog::onOk();
    }
};

struct CLookForBoardDlg : RememberingDialog {
    static constexpr int kName = 1058, kNumber = 1136;
    QString m_PartName, m_PartNo;
    QStringList lines;

    CLookForBoardDlg() : RememberingDialog(182, "查找板") {
        row(label("零件名稱(&N)"), edit(kName, m_PartName).width(160),
            button(1001, "選擇(&S)", [this] { chooseFromList(); }));
        row(label("零件編號(&C)"), edit(kNumber, m_PartNo).width(160));
        buttons(ok("確認"), cancel(), help("CLookForBoardDlg"));
    }

    Remembered remembered() override {
        return {"CLookForBoardDlg", {{"m_PartName", m_PartName}, {"m_PartNo", m_PartNo}}};
    }

    void chooseFromList() {
        CQueryDlg query(lines);
        if (query.exec() != OK || query.chosen.isEmpty())
            return;
        setText(kName, query.chosen.section('\t', 0, 0));
        setText(kNumber, query.chosen.section('\t', 1));
    }
};

} // namespace

// No UndoStep: its end would put out the light.
void cmd_SearchBd() {
    const std::vector<NamedBoard> boards = solidBoardsOfDrawing();
    CLookForBoardDlg dialog;
    for (const NamedBoard& board : boards)
        dialog.lines << board.line;
    if (dialog.exec() != Dialog::OK)
        return;
    const QString wanted = dialog.m_PartName + '\t' + dialog.m_PartNo;
    const auto found =
        std::ranges::find_if(boards, [&](const NamedBoard& board) { return sameText(board.line, wanted); });
    if (found == boards.end()) {
        messageBox("沒有找到指定板件!");
        return;
    }
    SetBoardHidden(found->id, false);
    putOutLights(); // the last search or a check has left others lit
    kiv_highlightObj(found->id, true);
}
