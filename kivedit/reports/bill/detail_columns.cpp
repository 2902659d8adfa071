/*
 * Reads and writes the chosen columns as lines of name and width, and fills the cells of the bill
 * of materials from them. A table of known names ties each name to a function that makes the
 * cell's text, and decides whether the column holds numbers. Names outside the table are kept in
 * the file like the others, but yield empty cells.
 */
#include "kivedit/reports/bill/detail_columns.h"

#include "kivadd/model/hand_off.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/texts.h"

namespace {

// An empty list marks a line that isn't exactly a name and a width.
QStringList partsOfColumn(const QString& line) {
    QStringList parts;
    kiv_StringSepreate(line, ",", parts);
    return parts.size() == 2 ? parts : QStringList();
}

// Uses both parts without a test, so the lines must have passed isRecord.
DetailColumns columnsIn(const QStringList& lines) {
    DetailColumns columns;
    for (const QString& line : lines) {
        const QStringList parts = partsOfColumn(line);
        columns.push_back({parts[0], leadingInteger(parts[1])});
    }
    return columns;
}

QStringList linesOf(const DetailColumns& columns) {
    QStringList lines;
    for (const auto& [name, width] : columns)
        lines << commaLine({name, QString::number(width)});
    return lines;
}

// The key is the name before the first comma, so a column with a new width is still the same
// record.
const RecordFile kColumnFile{.name = "DetailDef.txt",
                             .isRecord = [](const QString& line) { return !partsOfColumn(line).isEmpty(); },
                             .keyOf = [](const QString& line) { return line.section(',', 0, 0); },
                             .tidied = [](const QStringList& lines) { return linesOf(columnsIn(lines)); }};

struct KnownColumn {
    QString name;
    bool isNumber;
    // `number` is the item's place in the bill, counted from 1.
    QString (*cell)(const tagDetailItem& item, int number);
};

// Their order is the order in which the names are offered to the user. The lambdas capture
// nothing, which lets them be stored as plain function pointers.
const KnownColumn kKnownColumns[] = {
    {"序號", true, [](const tagDetailItem&, int number) { return QString::number(number); }},
    {"代號", false, [](const tagDetailItem& item, int) { return item.code; }},
    {"名稱", false, [](const tagDetailItem& item, int) { return item.name; }},
    {"規格", false, [](const tagDetailItem& item, int) { return item.specs; }},
    {"數量", true, [](const tagDetailItem& item, int) { return QString::number(item.count); }},
    {"材料", false, [](const tagDetailItem& item, int) { return item.material; }},
};

// The name must match exactly. The result points into the table, or is null for a name that the
// user made up.
const KnownColumn* knownColumn(const QString& name) {
    const auto found = std::ranges::find(kKnownColumns, name, &KnownColumn::name);
    return found == std::end(kKnownColumns) ? nullptr : found;
}

} // namespace

DetailColumns ReadDetailColumns() { return columnsIn(kColumnFile.read()); }

bool WriteDetailColumns(const DetailColumns& columns, const DetailColumns& atStart) {
    return kColumnFile.write(linesOf(columns), linesOf(atStart));
}

QStringList knownDetailColumns() {
    QStringList names;
    for (const KnownColumn& column : kKnownColumns)
        names << column.name;
    return names;
}

// An unknown column counts as text.
bool isNumberColumn(const QString& name) {
    const KnownColumn* known = knownColumn(name);
    return known && known->isNumber;
}

// Filled column by column, so that all lines get the same number of cells. For the columns 序號 and
// 數量 and two items with counts 4 and 7, the lines are {序號, 數量}, {1, 4} and {2, 7}.
std::vector<QStringList> detailCells(const DetailColumns& columns, const DetailItems& items) {
    std::vector<QStringList> lines(items.size() + 1);
    for (const tagDetailNameWidth& column : columns) {
        const KnownColumn* known = knownColumn(column.name);
        lines[0] << column.name;
        // An unknown column still adds an empty text to each line; without it the cells to its
        // right would move under the wrong heading.
        for (int number = 1; number <= std::ssize(items); ++number)
            lines[number] << (known ? known->cell(items[number - 1], number) : QString());
    }
    return lines;
}
