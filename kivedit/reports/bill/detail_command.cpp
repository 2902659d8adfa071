/*
 * Counts the furniture parts of other drawings and of the current one into one set of lists, and
 * puts these out as the bill of materials. The user chooses the mode and the drawings first; then
 * the other files are gathered one by one, and the current drawing last. A file that fails ends
 * the command before anything is put out.
 */
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivedit/reports/bill/detail_dialog.h"
#include "kivedit/reports/bill/detail_output.h"
#include "kivedit/reports/steps/report_selection.h"
#include "kivedit/shell/editing_api.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"

#include <QFileInfo>

// The parts are counted where they lie, so nothing of the file gets into the current drawing. False after a
// message.
static bool GatherFromOtherDrawing(const OtherDrawing& file, DetailLists& lists, LeftOutBlocks& leftOut) {
    // Read into a database of its own, which is released when the function returns.
    const std::unique_ptr<AcDbDatabase> drawing = AcDbDatabase::read(nativePath(file.path));
    if (!drawing) {
        acedAlert("不能統計外部文件" + file.path + "\n可能文件已經打開,或非DWG格式文件");
        return false;
    }
    if (drawing->lastEntity().isNull()) {
        hint("圖形文件是空的: " + file.path);
        return false;
    }
    // Missing parts give a warning, but the rest of the file is still counted.
    if (const QString missing = missingParts(*drawing); !missing.isEmpty())
        acedAlert(file.path + '\n' + missing);
    GatherDetailItems(drawing->entitiesWithXData("KIV_FURPART"), file.batch, lists);
    leftOut.lookFor(*drawing);
    return true;
}

void cmd_DetailTable() {
    CSelectMode mode;
    if (!mode.askForFurniture())
        return;
    // Lives to the end of the function, so that gathering and output both happen within it.
    const CCadCommandStart command;
    warnOfHiddenParts();
    CDetailTblDlg dialog(kiv_IsProcess2dBoard());
    if (dialog.exec() != Dialog::OK)
        return;

    DetailLists lists;
    LeftOutBlocks leftOut(LeftOutBlocks::AllParts);
    // The list stays from the last bill, which another drawing may have asked for.
    QList<QFileInfo> counted;
    // Entered first, so that the current drawing is noticed when it also stands in the list of
    // files.
    if (dialog.m_curdwg)
        counted << QFileInfo(AcDbDatabase::working().fileName());
    const auto gather = [&](const OtherDrawing& file) {
        // QFileInfo compares the files and not the spelling of their paths. A repeated file is
        // reported but still counted again.
        const QFileInfo info(nativePath(file.path));
        if (counted.contains(info))
            messageBox("圖形文件會重複統計: " + file.path + "\n它是當前圖形，或在其它圖形文件中已有一行。");
        counted << info;
        return GatherFromOtherDrawing(file, lists, leftOut);
    };
    // all_of stops at the first file that fails.
    if (dialog.m_otherdwg && !std::ranges::all_of(dialog.drawings, gather))
        return;
    if (dialog.m_curdwg)
        leftOut.lookFor(AcDbDatabase::working());
    // Without a selection the current drawing adds nothing, and the parts of the other files are
    // still put out.
    if (AcDbObjectIdArray parts; dialog.m_curdwg && selectByMode(parts))
        GatherDetailItems(parts, dialog.m_batch, lists);
    OutputDetailTable(std::move(lists), {dialog.m_num, dialog.inch, dialog.m_excel});
}
