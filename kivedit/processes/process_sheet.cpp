/*
 * Turns a choice of boards into the process sheet, handled throughout as lines with commas between
 * the cells. WriteProcedureFile gathers the different boards, asks for a scheme and appends the
 * step lines of each board, while processWorkbook splits such lines into the rows of a workbook.
 * Both rely on the same order of lines, and kProcessSheet ties them together. The command calls
 * finish after a successful write.
 */
#include "kivedit/processes/process_sheet.h"

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivedit/processes/board_steps.h"
#include "kivedit/processes/common_terms.h"
#include "kivedit/processes/scheme_dialog.h"
#include "kivedit/reports/steps/board_rows.h"
#include "kivedit/reports/steps/form_titles.h"
#include "kivedit/reports/steps/report_selection.h"
#include "platform/drawing/database.h"

// The titles, the path of the terms, then the steps. The columns behind those are for the workshop to fill.
static Workbook processWorkbook(const QStringList& lines) {
    using enum Workbook::Content;
    Workbook book{"工藝流程表"};
    book.setColumns(lines.value(0).split(','), {Number, Text, Text, Text, Size, Number, Text, Text});
    // Skips the titles and the path, the two lines that WriteProcedureFile puts first.
    for (const QString& line : lines.mid(2)) {
        QStringList cells = line.split(',');
        // A step line ends in a comma, so "1,2," splits into "1", "2" and an empty cell.
        cells.removeLast(); // always empty
        book.rows.push_back({cells});
    }
    return book;
}

const HandOff kProcessSheet{{"process.xls", "c:\\procedure.txt", processWorkbook}, "工藝流程表"};

bool WriteProcedureFile(const AcDbObjectIdArray& boards) {
    std::vector<tagDifBoard> rows;
    QString termsFile;
    // Both run before the dialog, so a failure ends the command before a scheme is asked for.
    if (!UnionDifBoards(boards, rows, true) || !findTermsFile(termsFile))
        return false;
    CProcessModeDlg dialog;
    if (dialog.exec() != Dialog::OK)
        return false;
    const bool standard = dialog.m_sMode == kStandardScheme;
    const std::vector<tagOneProcData> steps = stepsOfScheme(dialog.schemes, dialog.m_sMode);

    QStringList lines = {GetFormTitleLine(Form::Procedure), termsFile};
    forEachBoardRow(rows, "正在生成工藝數據，請稍候", [&](FurnitureBoard& board, int number, int count) {
        lines +=
            standard ? standardStepLines(board, number, count) : schemeStepLines(board, number, count, steps);
    });
    return kProcessSheet.write(lines);
}

void cmd_BdProcedure() {
    const LeftOutBlocks leftOut(AcDbDatabase::working());
    const UndoStep step;
    if (AcDbObjectIdArray boards; selectBoardsOfAnyKind(boards) && WriteProcedureFile(boards))
        kProcessSheet.finish();
}
