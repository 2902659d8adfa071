#include "kivedit/tools/view/hole_marks.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

void ShowBoardHoles(const AcDbObjectIdArray& boards) {
    for (AcDbObjectId id : metered("正在生成板件孔位示意線，請稍候", boards)) {
        if (const auto board = openAs<FurnitureBoard>(id); board && !board->Is2dBoard())
            board->ShowHoles();
    }
}

void cmd_ShowHwHoles() {
    AcDbObjectIdArray boards;
    if (kiv_ssgetPart(boards, Kiv::ssgetType::FurnitureBoard, false, "\n請選擇板："))
        ShowBoardHoles(boards);
}

void cmd_RemoveHwHoles() {
    const SelectionFilter singleMarks{.layer = "Bd_Hw_Hole", .singly = true};
    AcDbObjectIdArray marks;
    if (acedSSGet("\n選擇要刪除的孔位示意線: ", "不要選擇的物體:", singleMarks, marks) != RTNORM)
        return;
    for (AcDbObjectId mark : marks)
        kiv_DeleteObj(mark);
}
