#include "kivedit/tools/checks/findings.h"

#include "kivadd/model/board/board.h"
#include "kivadd/model/pairs/board_pairs.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/message_windows.h"
#include "kivedit/tools/measure/board_boxes.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"

Findings::Findings() { acedCommand("REGENALL"); }

void Findings::add(const QString& line, const AcDbObjectIdArray& boards) {
    lines << line;
    for (AcDbObjectId board : boards)
        kiv_highlightObj(board, true);
}

void Findings::show(const QString& title, const QString& allIsWell) const {
    kiv_CheckMsgDlg_SetEmpty();
    if (lines.isEmpty()) {
        kiv_CheckMsgDlg_ShowWindow(false);
        messageBox(allIsWell, Buttons::Ok, Icon::Information);
        return;
    }
    kiv_CheckMsgDlg_SetTitle(title);
    for (const QString& line : lines)
        kiv_CheckMsgDlg_AddMsg(line);
    kiv_CheckMsgDlg_ShowWindow(true);
}

void forNearPairs(const AcDbObjectIdArray& ids, const QString& progress,
                  const std::function<void(Board& earlier, Board& later)>& visit) {
    ProgressMeter meter(progress, 2 * int(ids.size()));
    std::vector<std::unique_ptr<Board>> boards;
    std::vector<AcDbExtents> boxes;
    for (AcDbObjectId id : ids) {
        meter.step();
        if (auto board = std::make_unique<Board>(); board->FromObjectId(id)) {
            boxes.push_back(GetBoardBoxExtents(*board));
            boards.push_back(std::move(board));
        }
    }
    const std::vector<std::vector<int>> neighbours = laterNeighbours(boxes, kContactGap);
    for (size_t earlier = 0; earlier < boards.size(); ++earlier) {
        meter.step();
        for (int later : neighbours[earlier])
            visit(*boards[earlier], *boards[later]);
    }
}
