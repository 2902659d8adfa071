/*
 * Runs a SELECT and copies its result into memory, where values are then looked up by row and
 * column. OpenSql has the link run the statement, takes or builds the description of the columns,
 * and appends the values to one flat sequence, row after row. The lookups go through that
 * description, so they need no open query. The description is shared with the statement that the
 * link hands out, and one that lasts is taken again from there. A failure leaves neither rows nor
 * columns.
 */
#include "platform/sql/record_set.h"

#include "platform/editor/paths.h"
#include "platform/file_bytes.h"
#include "platform/sql/link.h"

#include <QRegularExpression>
#include <QSqlField>
#include <QSqlRecord>

namespace {

using FieldType = CDBField::Type;

// The first word found anywhere in the declaration decides: "BIGINT" holds "INT" and gives Long,
// "DATETIME" holds "DATE", and "VARCHAR(20)" holds none of them and gives Text, as does an empty
// declaration.
FieldType typeDeclaredAs(const QString& declaration) {
    static const std::pair<const char*, FieldType> words[] = {
        {"BIT", FieldType::Bool},     {"BOOL", FieldType::Bool},   {"INT", FieldType::Long},
        {"REAL", FieldType::Double},  {"FLOA", FieldType::Double}, {"DOUB", FieldType::Double},
        {"DATE", FieldType::Date},    {"TIME", FieldType::Date},   {"BLOB", FieldType::Binary},
        {"BINARY", FieldType::Binary}};
    for (const auto& [word, type] : words) {
        if (declaration.contains(word, Qt::CaseInsensitive))
            return type;
    }
    return FieldType::Text;
}

// What isn't listed becomes text, an unsigned 64-bit integer and a time without a date among them.
FieldType typeReportedAs(QMetaType type) {
    switch (type.id()) {
    case QMetaType::Bool:
        return FieldType::Bool;
    case QMetaType::Short:
    case QMetaType::UShort:
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::LongLong:
        return FieldType::Long;
    case QMetaType::Float:
    case QMetaType::Double:
        return FieldType::Double;
    case QMetaType::QDate:
    case QMetaType::QDateTime:
        return FieldType::Date;
    case QMetaType::QByteArray:
        return FieldType::Binary;
    default:
        return FieldType::Text;
    }
}

// The driver for files reports every type that it doesn't know as text, BIT among them.
QHash<QString, FieldType> declaredTypes(const CDatabase::Link& link, const QString& table) {
    // Stays empty for a link that isn't a file. Then describe() takes the types that the driver
    // reports, and the description isn't kept.
    QHash<QString, FieldType> types;
    QSqlQuery columns(link.database);
    if (link.isFile() && columns.exec("PRAGMA table_info(" + sqlName(table) + ')')) {
        // The keys are in capitals because describe() looks the columns up that way.
        while (columns.next())
            types[columns.value("name").toString().toUpper()] =
                typeDeclaredAs(columns.value("type").toString());
    }
    return types;
}

// A computed column has the type of its first value, so such a description isn't for keeps.
std::shared_ptr<const CDBRecordset::Columns> describe(const QSqlRecord& record,
                                                      QHash<QString, FieldType> declared, bool& lasting) {
    auto columns = std::make_shared<CDBRecordset::Columns>();
    lasting = true;
    for (int place = 0; place < record.count(); ++place) {
        const QString capitals = record.fieldName(place).toUpper();
        QString name = capitals;
        // Columns a, A and a become A, A2 and A3. The counter goes on until the name is free, so a
        // real column A2 that came earlier isn't hidden.
        for (int counter = 2; columns->places.contains(name); ++counter)
            name = capitals + QString::number(counter);
        // One column that the table doesn't declare under this name is enough to make the
        // description temporary. A second NAME is such a column too, being looked up as NAME2.
        lasting = lasting && declared.contains(name);
        columns->places[name] = place;
        columns->list.push_back({record.fieldName(place), name,
                                 declared.value(name, typeReportedAs(record.field(place).metaType()))});
    }
    return columns;
}

} // namespace

CDBRecordset::CDBRecordset(CDatabase& database) : database(&database) {}

CDBRecordset::CDBRecordset(CDatabase& database, const QString& sql, const QVariantList& values,
                           SqlCaller caller)
    : database(&database) {
    OpenSql(sql, values, caller);
}

bool CDBRecordset::OpenSql(const QString& sql, const QVariantList& values, SqlCaller caller) {
    Close();
    CDatabase::Link* link = database->link.get();
    CDatabase::Link::Statement* statement = link ? link->run(sql, values, caller) : nullptr;
    if (!statement)
        return false;
    QSqlQuery& query = statement->query;
    columns = statement->columns;
    // GetFieldCount() reads the description just taken over, and a missing one counts as 0
    // columns. So a new one is built when there is none yet or when the number of columns differs.
    if (const QSqlRecord record = query.record(); record.count() != GetFieldCount()) {
        bool lasting = false;
        columns = describe(record, declaredTypes(*link, GetTableNameFromSql(sql)), lasting);
        statement->columns = lasting ? columns : nullptr;
    }
    const int count = GetFieldCount();
    for (; query.next(); ++rowCount) {
        for (int column = 0; column < count; ++column)
            fields.emplace_back(columns->list[column].type, query.value(column));
    }
    // next() returns false at the end as well as after a failure, and only the error tells them
    // apart. It is read before finish(), which clears it.
    const QSqlError error = query.lastError();
    query.finish();
    if (!error.isValid())
        return true;
    // Drops the rows that were read before the failure.
    Close();
    link->complain(error, caller);
    return false;
}

void CDBRecordset::Close() {
    columns.reset();
    fields.clear();
    rowCount = current = 0;
}

int CDBRecordset::GetFieldCount() const { return columns ? int(columns->list.size()) : 0; }

// The -1 can be passed on: at() and blankField() answer it with a NULL field.
int CDBRecordset::GetFieldIndex(const QString& name) const {
    return columns ? columns->places.value(name.toUpper(), -1) : -1;
}

bool CDBRecordset::hasColumn(int column) const { return column >= 0 && column < GetFieldCount(); }

QString CDBRecordset::GetFieldName(int column) const {
    return hasColumn(column) ? columns->list[column].name : QString();
}

QString CDBRecordset::declaredName(int column) const {
    return hasColumn(column) ? columns->list[column].declared : QString();
}

CDBField CDBRecordset::blankField(int column) const {
    return CDBField(hasColumn(column) ? columns->list[column].type : FieldType::Unbound);
}

bool CDBRecordset::IsTextField(const QString& name) const {
    return blankField(GetFieldIndex(name)).type() == FieldType::Text;
}

bool CDBRecordset::IsBitField(const QString& name) const {
    return blankField(GetFieldIndex(name)).type() == FieldType::Bool;
}

const CDBField& CDBRecordset::at(int row, int column) const {
    // Shared by all calls, so that a reference can be returned also for a place outside the
    // result.
    static const CDBField none;
    return row >= 0 && row < rowCount && hasColumn(column) ? fields[size_t(row) * GetFieldCount() + column]
                                                           : none;
}

bool CDBRecordset::SaveLongBinaryToFile(const QString& name, const QString& path) const {
    if (IsEOF() || GetFieldIndex(name) < 0)
        return false;
    return replaceBytesOfFile(nativePath(path), (*this)[name].GetLongBinary());
}

QString GetTableNameFromSql(const QString& sql) {
    // The branch reset (?|...) gives the three ways of writing a name the same group 1. `FROM
    // [Hinge] WHERE` gives HINGE and `FROM "a""b"` gives A"B; without a FROM the result is empty.
    static const QRegularExpression from(R"re(\bFROM\s+(?|\[([^\]]*)\]|"((?:[^"]|"")*)"|(\S+)))re");
    return from.match(sql.toUpper()).captured(1).replace("\"\"", "\"");
}
