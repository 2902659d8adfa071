/*
 * Selects office parts by kind and answers the two conversion commands. A selection passes
 * selectParts a test that compares a part's class name with a small table. Both commands share one
 * routine, which asks for objects, prints a message and purges blocks but converts nothing.
 */
#include "kivoffice/library_drawings/office_parts.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/blocks.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "platform/editor/output.h"

namespace {

// Classes are compared by their names, so those of the screens need not be known here.
bool isOfficePart(AcDbObjectId id, KivOffice::ssgetType kind) {
    using enum KivOffice::ssgetType;
    using enum Kiv::ClsDerived;
    // A kind without a row here matches no part, so a new kind selects nothing until its class
    // name is added.
    static const struct {
        KivOffice::ssgetType kind;
        RuntimeClass named;
        Kiv::ClsDerived test;
    } kinds[] = {{FoldScreen, {"FoldScreen"}, Exactly},
                 {FoldScreen1, {"FoldScreen1"}, Exactly},
                 {FoldScreen2, {"FoldScreen2"}, Exactly},
                 {FsColoum, {"FsColoum"}, KindOf},
                 {FsUnitDesignBase, {"FsUnitDesignBase"}, KindOf}};
    return std::ranges::any_of(kinds, [&](const auto& row) {
        return row.kind == kind && kiv_IsKivClassPart(id, row.named, row.test);
    });
}

// Only screens can change their form, and no module builds screens yet.
void ConvertProducts2d3d([[maybe_unused]] bool solid) {
    // Lives until the function returns, so it spans the selection as well as the purge.
    const CCadCommandStart command;
    // When the selection gives false the message is skipped, but the purge below still runs.
    if (AcDbObjectIdArray ids; kiv_ssgetPart(ids, Kiv::ssgetType::Any, false, "\n選擇物體:"))
        acutPrintf("\n只有屏風可以轉換,選擇的物體沒有改變。");
    kiv_PurgeBlocks();
}

} // namespace

bool kiv_Office_ssgetPart(AcDbObjectIdArray& ids, KivOffice::ssgetType kind, bool wholeDrawing,
                          const QString& prompt) {
    return selectParts(
        ids, [kind](AcDbObjectId id) { return isOfficePart(id, kind); }, wholeDrawing, prompt);
}

void cmd_Product2dTo3d() { ConvertProducts2d3d(true); }
void cmd_Product3dTo2d() { ConvertProducts2d3d(false); }
