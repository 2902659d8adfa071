// Assemble pulls the boards of a piece of furniture away from its centre, so that the joints can be seen.
// Each board remembers where it stood, and AsmRestore brings it back.

#include "kivadd/model/board/board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/system_parameters.h"
#include "kivedit/tools/measure/board_boxes.h"
#include "kivedit/tools/motion/opened_parts.h"
#include "kivedit/tools/view/hiding.h"
#include "kivedit/tools/view/hole_marks.h"
#include "kivhardware/model/drawing_fittings.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"

namespace {

int AssembleCount = 0; // hole marks are offered until something has been taken apart

void RecordAssemblyOrigins(const AcDbObjectIdArray& boards) {
    for (Board& board : opened<Board>(boards))
        board.RecordOrgForAssemble();
}

bool isInFurnitureGroup(AcDbObjectId board) {
    return std::ranges::any_of(AcDbDatabase::working().groupsOf(board), [](AcDbObjectId group) {
        return AcDbObjectPointer<AcDbGroup>(group)->hasXData("KIV_GROUP");
    });
}

// Along its thickness; forwards when the centre lies in its plane, however the furniture is turned.
void pullAway(Board& board, const AcGePoint3d& centre) {
    constexpr double kInPlane = 1e-6;
    const AcGeVector3d thickness = board.thickness();
    const bool centreAhead = (centre - board.p0).dotProduct(thickness) > kInPlane;
    board.PullApart((centreAhead ? -thickness : thickness) * systemParameters().Assemble_Ratio);
}

} // namespace

void cmd_Assemble() {
    const CCadCommandStart command;
    kiv_AnyBoardHide(true);
    kiv_AnyHardwareHide(true);
    AcDbObjectIdArray furniture, pulled;
    if (!kiv_ssgetPart(furniture, Kiv::ssgetType::Board, false, "\n請先選擇整個家具,以便為以后恢復記錄位置:"))
        return;

    // A cancel must leave no record: it would send the furniture back here after the user has moved it.
    DrawingAttempt attempt;
    ResetOpenedParts(furniture);
    RecordAssemblyOrigins(furniture);
    AcGePoint3d centre, lower, upper;
    kiv_GetFurnitureExtents(furniture, centre, lower, upper);
    if (AssembleCount == 0 && askYesNo("是否生成孔位示意線? \n家具拆開后將可能無法正確生成孔位示意線!"))
        ShowBoardHoles(furniture);
    if (!kiv_ssgetPart(pulled, Kiv::ssgetType::Board, false, "\n選擇家具中要拆裝的部分："))
        return;
    attempt.keep();
    ++AssembleCount;

    if (!askYesNo("編組的物體是否拆開?"))
        std::erase_if(pulled, isInFurnitureGroup);
    for (Board& board : opened<Board>(pulled))
        pullAway(board, centre);
}

void cmd_AsmRestore() {
    const CCadCommandStart command;
    AcDbObjectIdArray furniture;
    if (!kiv_ssgetPart(furniture, Kiv::ssgetType::Board, false, "\n選擇要恢復的整個家具："))
        return;
    ResetOpenedParts(furniture);
    for (Board& board : opened<Board>(furniture))
        board.RestoreFromAssemble();
}
