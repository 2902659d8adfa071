#include "kivedit/reports/feeding/feeding_detail.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivedit/reports/steps/board_rows.h"
#include "kivedit/reports/steps/board_sizes.h"
#include "kivedit/reports/steps/form_titles.h"
#include "kivedit/reports/steps/report_selection.h"
#include "platform/drawing/database.h"

#include <utility>

namespace {

struct FeedingLine {
    QString number, name, code, material;
    QString rough, net, overall; // the sizes as sawn, as trimmed, as banded
    int quantity;
    QString batch, remark;

    QString text() const {
        return commaLine(
            {number, name, code, material, rough, net, overall, QString::number(quantity), batch, remark});
    }
};

std::vector<FeedingLine> feedingLines(FurnitureBoard& board, int rowNumber, int count, int batch) {
    const BoardSizes sizes(board, BoardSizes::LongerFirst);
    const std::vector<CountedBand> bands = countedBands(board);
    const QString net = sizes.net.text(), overall = sizes.overall.text(), code = board.GetPartNo();
    const QString grain = grainRemark(board);
    // One sheet without bands is done in one line.
    const bool plain = sizes.sheets == 1 && !board.IsFrameBoard() && bands.empty();
    std::vector<FeedingLine> lines;

    // Only the first line of a kind is labelled.
    QString number = QString::number(rowNumber), label = board.GetName();
    for (const CountedLayer& layer : sizes.baseLayers)
        lines.push_back({.number = std::exchange(number, {}),
                         .name = std::exchange(label, {}),
                         .code = code,
                         .material = layerText(layer.material),
                         .rough = sizes.baseRoughText(layer.material),
                         .net = plain ? net : QString(),
                         .overall = plain ? overall : QString(),
                         .quantity = count * layer.count,
                         .remark = grain});
    for (const CountedLayer& layer : sizes.faceLayers)
        lines.push_back({.code = code,
                         .material = layerText(layer.material),
                         .rough = sizes.faceRoughText(layer.material),
                         .quantity = count * layer.count,
                         .remark = grain});
    label = "骨料";
    for (const CountedStrip& strip : sizes.strips)
        lines.push_back({.name = std::exchange(label, {}),
                         .material = stripText(strip),
                         .rough = strip.size.text(),
                         .quantity = count * strip.count});
    if (!plain)
        lines.push_back({.net = net, .overall = bands.empty() ? overall : QString(), .quantity = count});
    label = "封邊料";
    for (const CountedBand& band : bands)
        lines.push_back({.name = std::exchange(label, {}),
                         .material = materialText(band.material),
                         .rough = band.size,
                         .quantity = count * band.count});
    if (!bands.empty())
        lines.push_back({.overall = overall, .quantity = count, .batch = QString::number(batch)});
    return lines;
}

int lastBatch = 1; // the file names it only for banded boards

Workbook feedingWorkbook(const QStringList& lines) {
    using enum Workbook::Content;
    Workbook book{.title = "投料明細表"};
    book.setColumns(lines.value(0).split(','),
                    {Number, Text, Text, Text, Size, Size, Size, Number, Number, Text});
    for (const QString& line : lines.mid(1)) {
        constexpr int kOverall = 6, kBatch = 8;
        QStringList cells = line.split(',');
        if (!cells.value(kOverall).isEmpty()) // the finished board's
            cells[kBatch] = QString::number(lastBatch);
        book.rows.push_back({cells});
    }
    return book;
}

} // namespace

const HandOff kFeedingDetail{{"matlist.xls", "C:\\MatList.dat", feedingWorkbook}, "投料明細報表"};

bool WriteMatListFile(const AcDbObjectIdArray& boards, int batch) {
    std::vector<tagDifBoard> rows;
    if (!UnionDifBoards(boards, rows, true))
        return false;
    lastBatch = batch;
    QStringList lines{GetFormTitleLine(Form::MatList)};
    forEachBoardRow(rows, "正在統計，請稍候", [&](FurnitureBoard& board, int number, int count) {
        for (const FeedingLine& line : feedingLines(board, number, count, batch))
            lines << line.text();
    });
    return kFeedingDetail.write(lines);
}

void cmd_MatList() {
    CSelectMode mode;
    if (!mode.askForBoards())
        return;
    const LeftOutBlocks leftOut(AcDbDatabase::working());
    const UndoStep step;
    AcDbObjectIdArray boards;
    if (!selectBoardsByMode(boards))
        return;
    if (const std::optional<int> batch = askBatch(); batch && WriteMatListFile(boards, *batch))
        kFeedingDetail.finish();
}
