/*
 * Holds the result of one catalogue query in memory as a table model and writes each change to the
 * database before it shows it. load fetches columns, code lists and records; after that an edit
 * runs through setData, which turns the shown text into the stored one, checks it and hands it to
 * store. Records are found by their id, since sorting changes their rows. Each record has one
 * field per column, in the same order, and the other methods index it on that ground.
 */
#include "partvault/item_list/item_table.h"

#include "kivadd/shell/field_range.h"
#include "platform/dialogs/messages.h"
#include "platform/leading_number.h"
#include "platform/one_line.h"
#include "platform/plain_number.h"
#include "platform/text_encoding.h"

namespace {

const QString kYes = QStringLiteral("是"), kNo = QStringLiteral("否");

// Copies the fields, so the record no longer depends on the result set.
std::vector<CDBField> recordAt(const CDBRecordset& result, int row) {
    std::vector<CDBField> record;
    record.reserve(result.GetFieldCount());
    for (int column = 0; column < result.GetFieldCount(); column++)
        record.push_back(result.at(row, column));
    return record;
}

bool isNumber(CDBField::Type type) { return type == CDBField::Type::Long || type == CDBField::Type::Double; }

// Empty cells come first.
bool comesBefore(const CDBField& a, const CDBField& b) {
    // An empty cell comes before a filled one, and two empty ones are equal. A rule that put each
    // before the other would break the sorting.
    if (a.isNull() || b.isNull())
        return !b.isNull();
    // Compared as numbers, 9 comes before 10; as texts, "10" would come first.
    if (isNumber(a.type()) || a.type() == CDBField::Type::Bool)
        return a.GetAsDouble() < b.GetAsDouble();
    return a.GetAsString().compare(b.GetAsString(), Qt::CaseInsensitive) < 0;
}

} // namespace

// Reading.

CDBRecordset ItemTable::select(const SqlCondition& where) const {
    QStringList fields;
    // Without named fields the query asks for all columns.
    for (const QString& field : query.fields)
        fields << sqlName(field);
    return {database,
            "SELECT " + (fields.isEmpty() ? QString("*") : fields.join(", ")) + " FROM " +
                sqlName(query.table) + (where.text.isEmpty() ? QString() : " WHERE " + where.text) +
                " ORDER BY Id",
            where.values};
}

std::optional<ItemTable::Record> ItemTable::read(int id) const {
    const CDBRecordset result = select({"Id = ?", {id}});
    // A record with another number of fields, as when the table was altered after loading, would
    // no longer fit the columns and is treated as not found.
    if (result.IsEOF() || result.GetFieldCount() != columnCount())
        return {};
    return recordAt(result, 0);
}

bool ItemTable::load(const ItemQuery& wanted) {
    clearRows();
    // Has to be compared before the query is replaced.
    const bool isSameTable = sameText(wanted.table, query.table);
    query = wanted;
    const CDBRecordset result = select(query.where);
    // The same table with the same number of fields counts as unchanged: the columns and their
    // code lists stay, and false tells the view to keep its layout.
    const bool hasNewColumns = !isSameTable || result.GetFieldCount() != columnCount();
    if (hasNewColumns)
        replaceColumns(result);
    // An empty result is passed over, because beginInsertRows can't announce a range from 0 to -1.
    if (const int count = result.GetRecordCount()) {
        beginInsertRows({}, 0, count - 1);
        for (int row = 0; row < count; row++)
            records.push_back(recordAt(result, row));
        endInsertRows();
    }
    return hasNewColumns;
}

void ItemTable::clearRows() {
    if (records.empty())
        return;
    beginRemoveRows({}, 0, rowCount() - 1);
    records.clear();
    endRemoveRows();
}

// Not a reset: with that the header would keep the places and widths of the old columns.
void ItemTable::replaceColumns(const CDBRecordset& result) {
    if (!columns.empty()) {
        beginRemoveColumns({}, 0, columnCount() - 1);
        columns.clear();
        endRemoveColumns();
    }
    // A query that was refused leaves the model without columns.
    if (!result.IsOpen())
        return;
    QString kind;
    GetClassOfTable(query.table, kind);
    beginInsertColumns({}, 0, result.GetFieldCount() - 1);
    for (int column = 0; column < result.GetFieldCount(); column++) {
        const QString name = result.declaredName(column);
        // For a column that isn't described for the kind, the pointer is null, and storedText then
        // skips the check against the least value.
        columns.push_back({name, result.blankField(column).type(), findColumn(kind, name)});
    }
    // It is -1 when the query doesn't fetch the id. Then idAt gives kNoId for each row, and no
    // record can be found or changed.
    idColumn = columnOf("Id");
    endInsertColumns();
    readCodeLists();
}

void ItemTable::readCodeLists() {
    // Each row of Hwdef names a column of this table and the list from which its codes and names
    // are taken.
    for (CDBRecordset coded(database, "SELECT * FROM Hwdef WHERE TableName = ? COLLATE NOCASE",
                            {query.table});
         !coded.IsEOF(); coded.MoveNext()) {
        const int column = columnOf(coded["ColumnName"].GetAsString());
        CDBRecordset list = readCodeList(database, coded);
        const int code = list.GetFieldIndex(coded["AssocSourceColumn"].GetAsString());
        const int name = list.GetFieldIndex(coded["AssocDesColumn"].GetAsString());
        if (column < 0 || code < 0 || name < 0)
            continue;
        // Set even if no name follows. The column then counts as coded but has no choice, and
        // flags() keeps it from being edited.
        std::vector<Code>& codes = columns[column].codes.emplace();
        for (; !list.IsEOF(); list.MoveNext())
            if (!list.GetField(name).isNull())
                codes.push_back({list.GetField(code).GetAsString(), list.GetField(name).GetAsString()});
    }
}

bool ItemTable::reread(int id) {
    const int row = rowOf(id);
    // An id that isn't shown is not looked up in the database at all.
    const std::optional<Record> record = row < 0 ? std::nullopt : read(id);
    if (!record)
        return false;
    records[row] = *record;
    Q_EMIT dataChanged(index(row, 0), index(row, columnCount() - 1));
    return true;
}

int ItemTable::columnOf(const QString& field) const {
    const auto at =
        std::ranges::find_if(columns, [&](const Field& one) { return sameText(one.title, field); });
    return at == columns.end() ? -1 : int(at - columns.begin());
}

int ItemTable::idAt(int row) const {
    // A row outside the table, such as the -1 of an invalid index, gives kNoId, so callers needn't
    // test it first.
    return row >= 0 && row < rowCount() && idColumn >= 0 ? records[row][idColumn].GetAsInt() : kNoId;
}

int ItemTable::rowOf(int id) const {
    // Goes through the rows one by one, since after a sort they need not be in the order of their
    // ids.
    for (int row = 0; id != kNoId && row < rowCount(); row++)
        if (idAt(row) == id)
            return row;
    return -1;
}

QString ItemTable::fieldText(int id, const QString& field) const {
    const int row = rowOf(id), column = columnOf(field);
    return row < 0 || column < 0 ? QString() : records[row][column].GetAsString();
}

// Changing.

bool ItemTable::store(int id, const QString& field, const QString& text) {
    const int column = columnOf(field);
    if (column < 0 || rowOf(id) < 0)
        return false;
    // The value takes the type of its column, and a text that doesn't convert to it is refused
    // before the database is touched.
    CDBField value(columns[column].type);
    if (!value.SetFromString(text) || !database.updateRow(query.table, id, {{title(column), value.value()}}))
        return false;
    // Shows what the database now holds. If the record can't be read back after the update, it
    // counts as deleted elsewhere.
    if (reread(id))
        return true;
    messageBox("它已經在另一個視窗中刪除了!");
    return false;
}

int ItemTable::add(const SqlRow& values) {
    const std::optional<int> id = database.insertRow(query.table, values);
    // Read back rather than built from the values, so that the id and whatever the database filled
    // in are shown too.
    const std::optional<Record> record = id ? read(*id) : std::nullopt;
    if (!record)
        return kNoId;
    // The new row goes to the end, whatever column the table is sorted by.
    beginInsertRows({}, rowCount(), rowCount());
    records.push_back(*record);
    endInsertRows();
    return *id;
}

int ItemTable::copy(int id) {
    // Copies the record as the database holds it now, not as it was when it was loaded.
    const std::optional<Record> record = read(id);
    if (!record)
        return kNoId;
    SqlRow values;
    for (int column = 0; column < columnCount(); column++)
        if (column != idColumn)
            values.emplace_back(title(column),
                                title(column) == "規格" ? kToBeTyped : (*record)[column].value());
    return add(values);
}

void ItemTable::remove(int id) {
    const int row = rowOf(id);
    // The database goes first, so a refused deletion leaves the row in view.
    if (row < 0 || !database.deleteRow(query.table, id))
        return;
    beginRemoveRows({}, row, row);
    records.erase(records.begin() + row);
    endRemoveRows();
}

// The edited row counts too, so a text can't be changed in its capitals alone.
bool ItemTable::CheckDuplicate(int id, const QString& field, const QString& text) const {
    const QStringList keys = {"名稱", "代號", "規格"};
    // Only a change to one of the three fields of the label can make a duplicate.
    if (!uniqueLabels || !keys.contains(field))
        return true;
    // Puts together the label as it would be after the edit: when the code is being changed, the
    // typed text is the code, while name and size come from the record.
    const auto value = [&](int key) { return keys[key] == field ? text : fieldText(id, keys[key]); };
    return select(BuildHwLabelWhere({value(0), value(1), value(2)})).IsEOF();
}

bool ItemTable::setData(const QModelIndex& cell, const QVariant& shown, int) {
    const int id = idAt(cell.row());
    const QString field = title(cell.column()), typed = heldToLabelWidth(field, shown.toString());
    // Compared as shown, so leaving a cell unchanged succeeds without a write, even where the
    // value wouldn't pass the checks below.
    if (typed == shownText(records[cell.row()], cell.column()))
        return true;
    const std::optional<QString> text = storedText(cell.column(), typed);
    // False reaches the delegate, which then doesn't move on to another cell.
    if (!text)
        return false;
    if (*text == fieldText(id, field)) // only a blank behind it was typed
        return true;
    if (!CheckDuplicate(id, field, *text)) {
        messageBox(QString("錯誤:您輸入了重復的記錄 <%1> ,系統不能更新數據庫.").arg(typed));
        return false;
    }
    return store(id, field, *text);
}

// Between what is stored and what is shown.

QString ItemTable::shownText(const Record& record, int column) const {
    const QString text = record[column].GetAsString();
    if (const auto& codes = columns[column].codes)
        if (const auto at = std::ranges::find(*codes, text, &Code::code); at != codes->end())
            return at->name;
    return text;
}

std::optional<QString> ItemTable::storedText(int column, const QString& shown) const {
    const Field& field = columns[column];
    if (field.codes) {
        // The way back from name to code: with code 3 named "A", typing "A" stores 3. A name that
        // isn't in the list is refused, and of two equal names the first one wins.
        const auto at = std::ranges::find(*field.codes, shown, &Code::name);
        return at == field.codes->end() ? std::nullopt : std::optional(at->code);
    }
    if (isYesNo(column))
        return QString::number(shown == kYes);
    if (!isNumber(field.type))
        return onOneLine(shown).trimmed();
    const QString typed = plainNumber(shown);
    // The number has to suit its field, and where the column is described for the kind, it must
    // also pass the range check with that column's least value.
    const bool fits = fitsNumber(field.title, shown) &&
                      (!field.record || fitsRange(field.title, leadingNumber(typed), field.record->least));
    return fits ? std::optional(typed) : std::nullopt;
}

bool ItemTable::isYesNo(int column) const { return columns[column].type == CDBField::Type::Bool; }

ItemTable::Editing ItemTable::editing(int column) const {
    // Codes are asked first, so a coded column of numbers is a choice and not a number to type.
    if (columns[column].codes || isYesNo(column))
        return Editing::Choice;
    return isNumber(columns[column].type) ? Editing::Number : Editing::Text;
}

QStringList ItemTable::choices(int column) const {
    QStringList texts;
    if (const auto& codes = columns[column].codes) {
        std::ranges::transform(*codes, std::back_inserter(texts), &Code::name);
        return texts;
    }
    if (isYesNo(column))
        return {kYes, kNo};
    const QString field = sqlName(title(column));
    const QString sql = "SELECT DISTINCT " + field + " FROM " + sqlName(query.table) + " ORDER BY " + field;
    // Asked afresh whenever an editor is made, so a text that was just stored is offered in the
    // next cell.
    for (CDBRecordset values(database, sql); !values.IsEOF(); values.MoveNext())
        texts << values.GetField(0).GetAsString();
    // An empty text would be a blank entry in the box.
    texts.removeAll(QString());
    return texts;
}

// What the view asks.

int ItemTable::rowCount(const QModelIndex& parent) const {
    // A table has no rows below its cells, so a valid parent gets 0.
    return parent.isValid() ? 0 : int(records.size());
}

int ItemTable::columnCount(const QModelIndex& parent) const {
    return parent.isValid() ? 0 : int(columns.size());
}

QVariant ItemTable::headerData(int column, Qt::Orientation orientation, int role) const {
    const bool isTitle = role == Qt::DisplayRole && orientation == Qt::Horizontal;
    return isTitle && column >= 0 && column < columnCount() ? title(column) : QVariant();
}

QVariant ItemTable::data(const QModelIndex& cell, int role) const {
    if (role == Qt::TextAlignmentRole)
        return int(Qt::AlignCenter);
    if (role == Qt::DisplayRole || role == Qt::EditRole)
        return shownText(records[cell.row()], cell.column());
    return {};
}

Qt::ItemFlags ItemTable::flags(const QModelIndex& cell) const {
    Qt::ItemFlags flags = QAbstractTableModel::flags(cell);
    if (!cell.isValid() || readOnly)
        return flags;
    const Field& field = columns[cell.column()];
    const bool hasNoChoice = field.codes && field.codes->empty();
    return flags.setFlag(Qt::ItemIsEditable, !hasNoChoice && field.type != CDBField::Type::Binary);
}

// The selection stays with its record.
void ItemTable::sort(int column, Qt::SortOrder order) {
    // Qt wants this signal before the persistent indexes are read and the records moved; views may
    // save their state on it.
    Q_EMIT layoutAboutToBeChanged({}, VerticalSortHint);
    const QModelIndexList held = persistentIndexList();
    std::vector<int> heldIds;
    // The ids are noted while the rows still have their old places.
    for (const QModelIndex& cell : held)
        heldIds.push_back(idAt(cell.row()));
    std::ranges::stable_sort(records, [&](const Record& a, const Record& b) {
        // Downwards swaps the two records instead of reversing the result, so equal ones keep
        // their order both ways. Sorting by size and then by name thus leaves the sizes in order
        // within each name.
        return order == Qt::AscendingOrder ? comesBefore(a[column], b[column])
                                           : comesBefore(b[column], a[column]);
    });
    for (qsizetype i = 0; i < held.size(); i++)
        changePersistentIndex(held[i], index(rowOf(heldIds[i]), held[i].column()));
    Q_EMIT layoutChanged({}, VerticalSortHint);
}
