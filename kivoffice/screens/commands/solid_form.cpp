#include "kivoffice/screens/commands/solid_form.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivoffice/screens/model/fold_screen_base.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

bool isScreen(AcDbObjectId entity) {
    return kiv_IsKivClassPart(entity, FoldScreenBase::GetThisClass(), Kiv::ClsDerived::KindOf);
}

void setSolidForm(const AcDbObjectIdArray& entities, bool solid) {
    const QString work = solid ? "正在將平面轉成立體，請稍候..." : "正在將立體轉成平面，請稍候...";
    for (AcDbObjectId entity : metered(work, entities)) {
        if (const auto screen = openAs<FoldScreenBase>(entity); screen && screen->is3d != solid) {
            screen->is3d = solid;
            screen->Rebuild();
        }
    }
}

static void ConvertProducts2d3d(bool solid) {
    const CCadCommandStart command;
    AcDbObjectIdArray ids;
    if (acedSSGet("\n選擇物體:", "不要選擇的物體:", {.wanted = isScreen}, ids) == RTCAN)
        return;
    setSolidForm(ids, solid);
    kiv_PurgeBlocks();
}

void cmd_Product2dTo3d() { ConvertProducts2d3d(true); }
void cmd_Product3dTo2d() { ConvertProducts2d3d(false); }
