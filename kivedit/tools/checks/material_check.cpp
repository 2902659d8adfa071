// CheckMat: boards that nobody has given their materials, or materials that don't make their thickness.

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/texts.h"
#include "kivedit/reports/steps/report_selection.h"
#include "kivedit/shell/editing_api.h"
#include "kivedit/tools/checks/findings.h"
#include "platform/editor/output.h"

#include <optional>

// Nothing when a layer doesn't tell.
static std::optional<double> thicknessOfLayers(const FurnitureBoard& board) {
    double sum = 0;
    for (const tagOneLayerFrameData& frame : board.frameLayers)
        sum += frame.thickness;
    for (const tagBoardMat& layer : board.boardMats) {
        if (layer.IsFrameBd() || layer.IsPaintMat() || layer.IsGlueMat())
            continue;
        if (layer.thicknessValue() == 0)
            return {};
        sum += layer.thicknessValue();
    }
    return sum;
}

static Findings faultsOfMaterials(const AcDbObjectIdArray& boards) {
    constexpr double kSameSize = 0.01;
    Findings findings;
    ProgressMeter meter("正在檢測，請稍候", int(boards.size()));
    for (AcDbObjectId id : boards) {
        meter.step();
        const auto board = openListedBoard(id);
        if (!board)
            continue;
        bool hasLayers = false, hasEdges = false;
        board->MaterialAssigned(hasLayers, hasEdges);
        const QString label = board->GetName() + ' ' + board->GetPartNo() + ' ';
        if (!hasLayers)
            findings.add(label + "沒有指定基材與面材", {id});
        else if (const auto made = thicknessOfLayers(*board); made && std::abs(*made - board->H) > kSameSize)
            findings.add(label + "材料的厚度和 " + kiv_FtoS(*made, 2) + " 不等于板的厚度 " +
                             kiv_FtoS(board->H, 2),
                         {id});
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
        faultsOfMaterials(boards).show("板件材料檢查報告", "所有板件已經指定材料！");
}
