// CheckMat: boards that nobody has given their materials.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_selection.h"
#include "kivedit/reports/steps/report_selection.h"
#include "kivedit/shell/editing_api.h"
#include "kivedit/tools/checks/findings.h"
#include "platform/editor/output.h"

static Findings missingMaterials(const AcDbObjectIdArray& boards) {
    Findings findings;
    for (AcDbObjectId id : metered("正在檢測，請稍候", boards)) {
        const auto board = openListedBoard(id);
        if (!board)
            continue;
        bool hasLayers = false, hasEdges = false;
        board->MaterialAssigned(hasLayers, hasEdges);
        const QString label = board->GetName() + ' ' + board->GetPartNo() + ' ';
        if (!hasLayers)
            findings.add(label + "沒有指定基材與面材", {id});
        board->tellMisfit();
        if (!hasEdges && board->H >= kThinnestEdge)
            findings.add(label + "沒有指定封邊材料", {id});
    }
    return findings;
}

void cmd_CheckMat() {
    CSelectMode mode;
    if (!mode.askForBoards())
        return;
    const bool wholeDrawing = kiv_IsProcess2dBoard();
    if (AcDbObjectIdArray boards;
        kiv_ssgetPart(boards, Kiv::ssgetType::FurnitureBoard, wholeDrawing, "\n請選擇板："))
        missingMaterials(boards).show("板件材料檢查報告", "所有板件已經指定材料！");
}
