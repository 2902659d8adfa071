#include "kivoffice/quotation/statistics_file.h"

#include "kivadd/model/hand_off.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/database/product_fields.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"

#include <QHash>

namespace {

constexpr char kStatisticsHeader[] = "QuotationData Version=1";

// The places of some fields, and their number. Older files end after the colour picture or after the
// wireframe picture.
struct Stat {
    enum { Floor, Area, Quantity, ColourPicture = 14, Count = 17 };
};

// The fields behind floor and area, in their order.
template <class Item> auto fieldsOf(Item& item) {
    auto& p = item.product;
    return std::tie(item.quantity, p.number, p.name, p.type, p.standard, p.color, p.unit, p.unitprice,
                    p.material, p.explain, p.dwgname, p.productClass, p.colorpic, p.framepic, p.cpbm);
}

bool namesArea(const StatisticsLine& line) { return line.fields.size() > Stat::Quantity; }

bool liesIn(const StatisticsLine& line, const QString& floor, const QString& area) {
    return namesArea(line) && sameText(line.fields[Stat::Floor], floor) &&
           sameText(line.fields[Stat::Area], area);
}

QString areaOf(const QString& text) {
    const StatisticsLine line(text);
    return namesArea(line) ? line.fields[Stat::Floor] + u'\u3000' + line.fields[Stat::Area] : text;
}

QString areaKey(const QString& floor, const QString& area) { return (floor + '^' + area).toCaseFolded(); }

std::vector<tagQuoFlrArea> floorsOf(const std::vector<StatisticsLine>& lines) {
    std::vector<tagQuoFlrArea> floors;
    for (const StatisticsLine& line : lines) {
        if (!namesArea(line))
            continue;
        const QString &floor = line.fields[Stat::Floor], &area = line.fields[Stat::Area];
        auto known = std::ranges::find_if(
            floors, [&](const tagQuoFlrArea& each) { return sameText(each.floor, floor); });
        if (known == floors.end())
            known = floors.insert(known, {floor, {}});
        if (!known->areas.contains(area, Qt::CaseInsensitive))
            known->areas << area;
    }
    return floors;
}

} // namespace

StatisticsLine::StatisticsLine(const QString& text) : text(text) { kiv_StringDivide(text, '^', fields); }

std::optional<tagUnionQuoData> StatisticsLine::item() const {
    if (fields.size() <= Stat::ColourPicture)
        return std::nullopt;
    tagUnionQuoData item;
    takeFields(fields.mid(Stat::Quantity), fieldsOf(item));
    if (fields.size() != Stat::Count)
        item.product.cpbm.clear();
    cutToFieldWidths(item.product);
    return item;
}

bool QuotationStatistics::hasArea(const QString& floor, const QString& area) const {
    return std::ranges::any_of(lines, [&](const StatisticsLine& line) { return liesIn(line, floor, area); });
}

std::vector<tagUnionQuoData> QuotationStatistics::LoadAreaItems(const QString& floor,
                                                                const QString& area) const {
    std::vector<tagUnionQuoData> items;
    for (const StatisticsLine& line : lines) {
        if (const auto item = liesIn(line, floor, area) ? line.item() : std::nullopt)
            items.push_back(*item);
    }
    return items;
}

void QuotationStatistics::RemoveAreaLines(const QString& floor, const QString& area) {
    std::erase_if(lines, [&](const StatisticsLine& line) { return liesIn(line, floor, area); });
}

void QuotationStatistics::addItems(const QString& floor, const QString& area,
                                   const std::vector<tagUnionQuoData>& items) {
    for (const tagUnionQuoData& item : items)
        lines.emplace_back(caretLine(QStringList{floor, area} + fieldTexts(fieldsOf(item))));
}

std::vector<QuotationStatistics::Area> QuotationStatistics::listedAreas() const {
    QHash<QString, std::vector<const StatisticsLine*>> linesOfArea;
    for (const StatisticsLine& line : lines) {
        if (namesArea(line))
            linesOfArea[areaKey(line.fields[Stat::Floor], line.fields[Stat::Area])].push_back(&line);
    }
    std::vector<Area> listed;
    for (const auto& [floor, areas] : floors) {
        for (const QString& area : areas)
            listed.push_back({floor, area, linesOfArea.take(areaKey(floor, area))});
    }
    return listed;
}

QStringList QuotationStatistics::allLines() const {
    QStringList texts{kStatisticsHeader};
    for (const StatisticsLine& line : lines)
        texts << line.text;
    return texts;
}

QStringList QuotationStatistics::BuildStatisticsLines() const {
    QStringList texts{kStatisticsHeader};
    for (const Area& area : listedAreas()) {
        for (const StatisticsLine* line : area.lines)
            texts << line->text;
    }
    return texts;
}

QuotationStatistics ReadQuotationStatistics(const QString& file) {
    QuotationStatistics statistics;
    QString path;
    QStringList texts;
    if (!acedFindFile(file, path))
        return statistics;
    const bool read = kiv_ReadStringFile(path, texts);
    if (read && texts.isEmpty())
        return statistics;

    statistics.refused = !read || !sameText(texts.first(), kStatisticsHeader);
    if (statistics.refused)
        acedAlert((read ? "文件格式不對!\n" : "無法讀取文件 ") + file);
    else
        texts.removeFirst();
    for (const QString& text : texts)
        statistics.lines.emplace_back(text);
    statistics.asRead = texts;
    if (!statistics.refused)
        statistics.floors = floorsOf(statistics.lines);
    return statistics;
}

bool WriteLinesToFile(const QStringList& lines, const QString& file) {
    return kiv_WriteStringFile(fullPath(file), lines, false, LineEnd::CrLf);
}

bool writeStatistics(const QuotationStatistics& statistics, const QStringList& lines, const QString& file) {
    const RecordFile stored{.name = fullPath(file),
                            .header = kStatisticsHeader,
                            .mayBeEmpty = true,
                            .keyOf = areaOf,
                            .lineEnd = LineEnd::CrLf};
    return stored.write(lines.mid(1), statistics.asRead);
}
