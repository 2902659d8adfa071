/*
 * Keeps the quotation rows of an import as extended data on drawing entities and later makes a
 * spreadsheet of them. The export command gathers the stored rows, parses and merges them, and
 * groups them into lines with '^' between the fields, the form importedQuotationWorkbook reads.
 * The random number that ends each stored list is shared by all copies of one import, which is how
 * storedRows counts that import once.
 */
#include "kivparam/exchange/quotation_rows.h"

#include "kivadd/model/own_group.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/texts.h"
#include "kivparam/exchange/exchange_file.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"

#include <QHash>
#include <QRandomGenerator>

#include <map>
#include <set>

namespace {

std::vector<tagCabinetReport> parsedRows(const QStringList& lines) {
    enum Field { Group, FirstText, Quantity = 6, Unit, Price, Fields };
    std::vector<tagCabinetReport> rows;
    for (const QString& line : lines) {
        const ExchangeRecord record(line);
        // Exactly nine fields: the group, five texts in 1 to 5, then quantity, unit and price.
        // Other lines are passed over silently.
        if (record.size() != Fields)
            continue;
        QStringList texts;
        for (int field = FirstText; field < Quantity; ++field)
            texts << record.text(field);
        rows.push_back({record.text(Group), texts, record.integer(Quantity), record.text(Unit, 19),
                        record.number(Price)});
    }
    return rows;
}

// Each group's name and number of rows, then its rows; the groups in the order of their first rows.
QStringList groupedLines(const std::vector<tagCabinetReport>& rows) {
    // These point into the caller's rows, which must stay unchanged until the lines are made.
    std::vector<std::vector<const tagCabinetReport*>> groups;
    std::map<QString, size_t> places;
    for (const tagCabinetReport& row : rows) {
        // For a name already known, emplace changes nothing and gives the old place. "Base" and
        // "BASE" therefore share a group, under the spelling that came first.
        const auto [place, isNew] = places.emplace(row.group.toCaseFolded(), groups.size());
        if (isNew)
            groups.emplace_back();
        groups[place->second].push_back(&row);
    }
    QStringList lines;
    for (const auto& group : groups) {
        lines << group.front()->group + '^' + QString::number(group.size());
        for (int number = 0; const tagCabinetReport* row : group) {
            // The five texts count as five fields, so number, texts, quantity, unit, price and
            // amount make ten. The empty last item only ends the line with a '^'.
            lines << QStringList{QString::number(++number),
                                 row->texts.join('^'),
                                 QString::number(row->quantity),
                                 row->unit,
                                 fixedText(row->price, 2),
                                 fixedText(double(row->quantity) * row->price, 2),
                                 ""}
                         .join('^');
        }
    }
    return lines;
}

// A group's line has two fields, a row ten.
Workbook importedQuotationWorkbook(const QStringList& lines) {
    constexpr int kAmount = 9;
    using enum Workbook::Content;
    Workbook book{"報價單"};
    book.setColumns({"序號", "內容", "", "", "", "", "數量", "單位", "單價", "金額"},
                    {Number, Text, Text, Text, Text, Text, Number, Text, Money, Money});
    double sum = 0;
    for (const QString& line : lines) {
        // Cuts off the empty field behind the closing '^', so a row has exactly ten.
        const QStringList fields = line.split('^').mid(0, kAmount + 1);
        if (fields.size() > kAmount)
            book.rows.push_back({fields});
        else
            book.rows.push_back({{fields.first()}, Workbook::Row::Heading});
        // A group's line has no field 9, which reads as 0. The sum is made of the amounts as
        // printed, already rounded to two places.
        sum += fields.value(kAmount).toDouble();
    }
    book.addSum("合計", kAmount, sum);
    return book;
}

} // namespace

const HandOff kImportedQuotation{{"zeltokiv.xls", "c:\\zeltokiv.txt", importedQuotationWorkbook, false}};

// The count has only 16 bits in a file, so readers go by the rows themselves. The number at the end tells the
// quotation from an equal one of another import.
void WriteZelQuotationRows(const AcDbObjectIdArray& imported, const QStringList& rows) {
    // ReadZelQuotationRows skips exactly these three entries, so one more or less here must be
    // matched there.
    ResbufList list{{XCode::Application, kImportedQuotationData},
                    {XCode::Short, 1},
                    {XCode::Short, int(std::min<qsizetype>(rows.size(), INT16_MAX))}};
    for (const QString& row : rows)
        list.emplace_back(XCode::Text, row);
    list.emplace_back(XCode::Real, double(QRandomGenerator::global()->generate()));
    // The drawing accepts extended data only under registered application names, so both are
    // registered before the first setXData.
    for (const QString& name : {kImportedQuotationData, kSpareQuotationData})
        AcDbDatabase::working().registerApplication(name);
    constexpr size_t kMostCopies = 20;
    // The step spreads at most 20 copies over the whole import: 100 entities give a step of 6 and
    // 17 copies, 19 entities a step of 1 and 19 copies.
    for (size_t i = 0; i < imported.size(); i += 1 + imported.size() / kMostCopies) {
        if (const AcDbObjectPointer<AcDbEntity> object{imported[i], AcDb::kForWrite})
            object->setXData(list);
        // From the second turn on the list goes out under the spare name, so only the entity at
        // place 0 gets the main one.
        list.front().value = kSpareQuotationData;
    }
}

void ReadZelQuotationRows(AcDbObjectId entity, QStringList& rows) {
    rows.clear();
    const AcDbObjectPointer<AcDbEntity> object(entity);
    if (!object)
        return;
    XDataReader list(object->xData(object->hasXData(kImportedQuotationData) ? kImportedQuotationData
                                                                            : kSpareQuotationData));
    list.skip(3); // name, version, count
    // Stops at the closing number, or at the end of a list that has none.
    while (list.ok() && list.peek() == XCode::Text)
        rows << list.text();
}

// Of each import once. Where its number is missing, another program has stored the rows, on one entity. An
// earlier release stored all copies under the first name.
static QStringList storedRows() {
    QStringList all, rows;
    std::set<double> imports;
    for (const QString& name : {kImportedQuotationData, kSpareQuotationData}) {
        for (AcDbObjectId entity : AcDbDatabase::working().entitiesWithXData(name)) {
            const resbuf& last = AcDbObjectPointer<AcDbEntity>(entity)->xData(name).back();
            // insert fails for a number already met, so further copies are skipped, including
            // those on entities the user has copied. Lists without a number are all counted.
            if (last.code == XCode::Real && !imports.insert(std::get<double>(last.value)).second)
                continue;
            ReadZelQuotationRows(entity, rows);
            all += rows;
        }
    }
    return all;
}

void MergeQuotationRows(std::vector<tagCabinetReport>& rows) {
    std::vector<tagCabinetReport> merged;
    QHash<QString, size_t> places;
    for (const tagCabinetReport& row : rows) {
        // The price takes part with nine decimals, so 1.5 and 1.50 are equal but 1.5 and 1.501
        // stay apart. Rows parsed here hold no '^', so different fields can't join into the same
        // key.
        const QStringList fields = QStringList(row.texts) << row.group << row.unit << fixedText(row.price, 9);
        const QString key = fields.join('^').toCaseFolded();
        if (const auto same = places.constFind(key); same != places.cend()) {
            // Quantities of 2 and 3 become 5 in the first row; the later row disappears.
            merged[*same].quantity += row.quantity;
        } else {
            // Must be taken before push_back, while the size is still the place of the new row.
            places[key] = merged.size();
            merged.push_back(row);
        }
    }
    rows = std::move(merged);
}

void cmd_ExportZelQuoDataToXls() {
    std::vector<tagCabinetReport> rows = parsedRows(storedRows());
    if (rows.empty())
        return hint("圖形中沒有導入的報價數據");
    MergeQuotationRows(rows);
    if (kImportedQuotation.write(groupedLines(rows)))
        kiv_InvokeExcel(kImportedQuotation.templateName, false);
}
