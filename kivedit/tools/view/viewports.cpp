// What one window of a layout shows, and from where.

#include "kivadd/model/board/board.h"
#include "kivadd/model/board/picked_board.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/layers.h"
#include "platform/editor/commands.h"
#include "platform/editor/selection.h"
#include "platform/editor/variables.h"

void cmd_OneVpShow() {
    const UndoStep step;
    const SelectionFilter annotations{
        .types = {"TEXT", "MTEXT", "DIMENSION", "LEADER", "TOLERANCE", "HATCH"}};
    AcDbObjectIdArray picked;
    if (acedSSGet("\n在要顯示的視窗中選擇尺寸線和文字:", "不要選擇的物體:", annotations, picked) != RTNORM)
        return;
    const QString layer = "DimMTextCvport-" + acedGetVar("CVPORT").toString();
    // Not with CHPROP, which would take along the board that a text is attached to.
    for (AcDbObjectId entity : picked)
        kiv_SetObjLayer(entity, layer, false);
    acedCommand("VPLAYER", {"f", layer, "all"});
    acedCommand("VPLAYER", {"t", layer, ""});
}

void cmd_BoardUcs() {
    const UndoStep step;
    if (const auto board = pickBoard("\n請選擇板："))
        board->SetEdgeFaceUcs();
}
