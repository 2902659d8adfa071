#include "kivedit/reports/bill/detail_output.h"

#include "kivadd/shell/drawing/entity_makers.h"
#include "kivadd/shell/text_files.h"
#include "kivedit/purchased_parts/attached_parts.h"
#include "kivedit/reports/steps/report_selection.h"
#include "kivedit/shell/editing_api.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"
#include "platform/editor/preview.h"

static Workbook detailWorkbook(const QStringList& lines) {
    Workbook book{.title = "明細表"};
    for (const QString& title : lines.value(0).split(','))
        book.columns.push_back({title, isNumberColumn(title) ? Workbook::Number
                                       : title == "規格"     ? Workbook::Size
                                                             : Workbook::Text});
    for (const QString& line : lines.mid(1))
        book.rows.push_back({line.split(',')});
    return book;
}

const HandOff kDetailTable{{"detail.xls", "C:\\detail.lst", detailWorkbook}, "明細表"};

void DrawDetailTable(const AcGePoint2d& corner, const DetailColumns& columns, const DetailItems& items,
                     int blankRows) {
    constexpr double kTitleBlockHeight = 35, kRowHeight = 8, kTextHeight = 3.5, kBaseline = 3;
    const QString layer = "2d";

    std::vector<double> edges{corner.x}; // of the columns, from left to right
    for (auto column = columns.rbegin(); column != columns.rend(); ++column)
        edges.insert(edges.begin(), edges.front() - column->width);
    const std::vector<QStringList> cells = detailCells(columns, items);
    const int rows = int(cells.size()) + blankRows;
    const auto bottomOf = [&](int row) { return corner.y + kTitleBlockHeight + row * kRowHeight; };
    const auto rule = [&](double x1, double y1, double x2, double y2) {
        kiv_CreateLine({x1, y1, 0}, {x2, y2, 0}, AcDb::kByBlock, layer, {});
    };

    rule(edges.front(), bottomOf(0), edges.back(), bottomOf(0));
    for (double x : edges)
        rule(x, bottomOf(rows), x, bottomOf(0));
    for (int row = 1; row <= rows; ++row)
        rule(edges.front(), bottomOf(row), edges.back(), bottomOf(row));

    ProgressMeter meter("正在生成明細表，請稍候", int(cells.size()));
    for (int row = 0; row < std::ssize(cells); ++row) {
        meter.step();
        for (size_t column = 0; column < columns.size(); ++column) {
            const AcGePoint3d middle{(edges[column] + edges[column + 1]) / 2, bottomOf(row) + kBaseline, 0};
            if (const QString& text = cells[row][column]; !text.isEmpty())
                kiv_CreateText(middle, text, kTextHeight, true, AcDb::kTextCenter, layer, AcDb::kByBlock);
        }
    }
}

// A command of the user's own that takes the hand-off file in place of the workbook.
static QString ownDetailCommand() {
    QStringList lines;
    kiv_ReadStringFile("DetailCmd.txt", lines);
    return lines.value(0).trimmed();
}

void WriteDetailHandOff(const DetailColumns& columns, const DetailItems& items, bool inch) {
    QStringList lines;
    for (const QStringList& cells : detailCells(columns, items))
        lines << commaLine(cells);
    HandOff handOff = kDetailTable;
    if (!handOff.write(lines))
        return;
    if (const QString command = ownDetailCommand(); !command.isEmpty()) {
        handOff.templateName.clear(); // nothing stands in for it
        if (handOff.askForPath())
            acedPostCommand(command + '\n');
        return;
    }
    if (inch)
        handOff.templateName = "detail_Inch.xls";
    handOff.finish();
}

void OutputDetailTable(DetailLists lists, const DetailOutput& output) {
    EditAttachedParts(lists.fittings, lists.purchased, AttachedParts::Add);
    if (!orSay(!lists.empty()))
        return;
    FileCustomItems(lists);
    MergeDetailItems(lists);
    DetailItems items = std::move(lists.boards);
    for (const DetailItems* more : {&lists.fittings, &lists.purchased})
        items.insert(items.end(), more->begin(), more->end());

    const DetailColumns columns = ReadDetailColumns();
    if (columns.empty())
        return;
    if (!kiv_IsProcess2dBoard()) {
        const Preview grid([&] { DrawDetailTable({}, columns, {}, int(items.size()) + output.blankRows); });
        const EscapeSkips theTable;
        if (AcGePoint3d corner; grid.askPoint("\n點：", corner) == RTNORM)
            DrawDetailTable({corner.x, corner.y}, columns, items, output.blankRows);
    }
    if (output.excel && !isCancelled())
        WriteDetailHandOff(columns, items, output.inch);
}
