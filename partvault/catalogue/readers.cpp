#include "partvault/catalogue/readers.h"

#include "partvault/catalogue/catalogue.h"
#include "partvault/catalogue/kinds.h"
#include "platform/dialogs/messages.h"
#include "platform/text_encoding.h"

#include <QHash>

namespace {

// Fills members of records from the rows of one result.
class RowReader {
public:
    RowReader(const CDBRecordset& rows, const std::vector<HwColumn>& columns, QString table = {})
        : rows(rows), table(std::move(table)) {
        for (const HwColumn& column : columns)
            places.emplace_back(&column, rows.GetFieldIndex(column.name));
    }

    void fill(HwCommonData& record) {
        for (const auto& [column, place] : places)
            std::visit([&, column = column,
                        place = place](auto member) { take(record.*member, rows.GetField(place), *column); },
                       column->member);
    }

private:
    void take(double& value, const CDBField& field, const HwColumn&) { value = field.GetAsDouble(); }
    void take(int& value, const CDBField& field, const HwColumn&) { value = field.GetAsInt(); }
    void take(bool& value, const CDBField& field, const HwColumn&) { value = field.GetAsInt() != 0; }
    void take(QString& value, const CDBField& field, const HwColumn& column) {
        const QString text = field.GetAsString();
        value = cutText(column.coded ? nameOfCode(column.name, text) : text, column.longest);
    }

    QString nameOfCode(const QString& column, const QString& code) {
        auto name = codeNames.find({column, code});
        if (name == codeNames.end()) {
            name = codeNames.insert({column, code}, code);
            TranslateHwCode(hwDatabase(), table, column, code, *name);
        }
        return *name;
    }

    const CDBRecordset& rows;
    QString table;
    std::vector<std::pair<const HwColumn*, int>> places;
    QHash<std::pair<QString, QString>, QString> codeNames;
};

// Gives the items of a kind their drawings. Most of them share a few, so each is asked for once.
class DrawingFinder {
public:
    explicit DrawingFinder(QString kind) : kind(std::move(kind)) {}

    void fill(HwCommonData& record, const QString& ownModel) {
        auto known = drawings.find(ownModel);
        if (known == drawings.end())
            known =
                drawings.insert(ownModel, ownModel.isEmpty() ? Drawings{defaultModel(), {}}
                                                             : Drawings{ownModel, bomDrawingOf(ownModel)});
        std::tie(record.model, record.BomDwg) = *known;
    }

private:
    using Drawings = std::pair<QString, QString>;

    // The last one serves when none is marked.
    QString defaultModel() const {
        CDBRecordset rows(hwDatabase(),
                          "SELECT DwgName, [Default] FROM HwDwg WHERE ClassName = ? ORDER BY rowid", {kind});
        QString model;
        for (bool found = false; !found && !rows.IsEOF(); rows.MoveNext()) {
            model = rows["DwgName"].GetAsString();
            found = rows["Default"].GetAsInt() != 0;
        }
        return model;
    }

    static QString bomDrawingOf(const QString& model) {
        const CDBRecordset row(hwDatabase(),
                               "SELECT BomDwg FROM HwDwg WHERE DwgName = ? ORDER BY rowid LIMIT 1", {model});
        return row["BomDwg"].GetAsString().trimmed();
    }

    QString kind;
    QHash<QString, Drawings> drawings;
};

CDBRecordset itemRows(const QString& table, const tagHwLabel* label) {
    const QString select = "SELECT * FROM " + sqlName(table);
    if (!label)
        return {hwDatabase(), select + " ORDER BY Id"};
    const SqlCondition where = BuildHwLabelWhere(*label);
    return {hwDatabase(), select + " WHERE " + where.text + " ORDER BY Id LIMIT 1", where.values};
}

bool readItems(const QString& kindName, const tagHwLabel* label, bool withSizes,
               const std::function<HwCommonData&()>& nextRecord) {
    const QStringList tables = GetClassTables(kindName);
    const HwKind* kind = findHardwareKind(kindName);
    DrawingFinder drawings(kindName);
    bool found = false;
    if (!kind && !tables.isEmpty()) {
        messageBox("忘記處理的部分");
        return false;
    }
    for (const QString& table : tables) {
        CDBRecordset rows = itemRows(table, label);
        RowReader common(rows, commonColumns()), sizes(rows, kind->columns, table);
        for (const int model = rows.GetFieldIndex("模型名"); !rows.IsEOF(); rows.MoveNext()) {
            HwCommonData& record = nextRecord();
            common.fill(record);
            drawings.fill(record, rows.GetField(model).GetAsString().trimmed());
            if (withSizes)
                sizes.fill(record);
            found = true;
        }
        if (found && label)
            break;
    }
    return found;
}

struct ItemPlace {
    QString table;
    int id;
};

std::optional<ItemPlace> FindItemTable(const QString& kind, const tagHwLabel& label) {
    const QStringList tables =
        kind.isEmpty() ? tablesNamedIn({hwDatabase(), "SELECT tablename FROM HwMain ORDER BY Id DESC"})
                       : GetClassTables(kind);
    const SqlCondition where = BuildHwLabelWhere(label);
    for (const QString& table : tables) {
        if (const std::optional<int> id = findItemId(hwDatabase(), table, where))
            return ItemPlace{table, *id};
    }
    return {};
}

std::vector<AsseHwData1> attachedItems(const QString& list, const std::optional<ItemPlace>& item) {
    std::vector<AsseHwData1> items;
    if (!item)
        return items;
    const SqlCondition where = attachedTo(item->table, item->id);
    CDBRecordset rows(hwDatabase(), "SELECT * FROM " + list + " WHERE " + where.text + " ORDER BY Id",
                      where.values);
    for (; !rows.IsEOF(); rows.MoveNext())
        items.push_back(attachedItemOf(rows));
    return items;
}

} // namespace

bool ReadHwLibData(const QString& kind, const tagHwLabel& label, HwCommonData& record) {
    return readItems(kind, &label, false, [&]() -> HwCommonData& { return record; });
}

void ReadHwLibData(const QString& kind, std::vector<HwCommonData>& records) {
    records.clear();
    readItems(kind, nullptr, false, [&]() -> HwCommonData& { return records.emplace_back(); });
}

// Thousands of fittings ask for the same few items at every rebuild, so answers are kept until something
// changes.
std::shared_ptr<const HwCommonData> findWholeRecord(const QString& kind, const tagHwLabel& label,
                                                    std::shared_ptr<HwCommonData> (*newRecord)()) {
    static QHash<QStringList, std::shared_ptr<const HwCommonData>> answers;
    static qint64 revision = 0;
    if (const qint64 now = hwDatabase().revision(); std::exchange(revision, now) != now)
        answers.clear();
    const QStringList question = {kind, label.m_partname, label.m_partno, label.m_styleno};
    if (const auto known = answers.constFind(question); known != answers.cend())
        return *known;
    std::shared_ptr<HwCommonData> record;
    readItems(kind, &label, true, [&]() -> HwCommonData& { return *(record = newRecord()); });
    return answers[question] = record;
}

void readWholeRecords(const QString& kind, const std::function<HwCommonData&()>& nextRecord) {
    readItems(kind, nullptr, true, nextRecord);
}

bool ReadHwDivideAsseInfo(const QString& kind, const tagHwLabel& label, std::vector<AsseHwData1>& explode,
                          std::vector<AsseHwData1>& addition) {
    const std::optional<ItemPlace> item = FindItemTable(kind, label);
    explode = attachedItems("Explode", item);
    addition = attachedItems("Addition", item);
    return item.has_value();
}

bool ReadHwDivideAsseInfo(const tagHwLabel& label, std::vector<AsseHwData1>& explode,
                          std::vector<AsseHwData1>& addition) {
    return ReadHwDivideAsseInfo(QString(), label, explode, addition);
}

bool ReadHwDivideAsseInfo(bool explode, const tagHwLabel& label, std::vector<AsseHwData1>& items) {
    const std::optional<ItemPlace> item = FindItemTable({}, label);
    items = attachedItems(explode ? "Explode" : "Addition", item);
    return item.has_value();
}

AsseHwData1 attachedItemOf(const CDBRecordset& row) {
    AsseHwData1 item;
    RowReader(row, commonColumns()).fill(item);
    item.quantity = row["數量"].GetAsInt();
    return item;
}

void hwlib_UpdateDwgName(const QString& kind, const tagHwLabel& label, const QString& drawing) {
    const SqlCondition where = BuildHwLabelWhere(label);
    if (hwDatabase().execute("UPDATE " + sqlName(kind) + " SET [模型名] = ? WHERE " + where.text,
                             QVariantList{drawing} + where.values))
        addModelToKind(kind, drawing);
}
