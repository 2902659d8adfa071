/*
 * Opens the hardware catalogue and answers the questions that its users share: which table belongs
 * to which class, which row carries a label, and what a code is called. startCatalogue has to run
 * first, since it makes a missing catalogue and opens the shared connection that the class lookups
 * use. Code lists take two steps: a row of Hwdef gives a query, and readCodeList runs that query
 * as a subquery with the caller's condition around it.
 */
#include "partvault/catalogue/catalogue.h"

#include "kivadd/shell/text_files.h"
#include "partvault/catalogue/kinds.h"
#include "partvault/catalogue/schema.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/text_encoding.h"

#include <QFileInfo>
#include <QRegularExpression>

#include <span>

namespace {

constexpr auto kCatalogueFile = "hardwarev482.mdb";

// What a column of a code list holds in the row where the other has this value.
void lookUpCode(CDatabase& database, const QString& table, const QString& column, const QString& known,
                const QVariant& value, const QString& wanted, QString& text) {
    // Both steps may find nothing, and `text` then stays as the caller set it. The names in
    // `known` and `wanted` become part of the SQL or pick a field, so they have to be fixed words
    // from the code; only the value is bound.
    const CDBRecordset list(database,
                            "SELECT sSQL FROM Hwdef WHERE TableName = ? COLLATE NOCASE AND ColumnName = ?",
                            {table, column});
    if (list.IsEOF())
        return;
    const CDBRecordset entry = readCodeList(database, list, {known + " = ?", {value}});
    if (!entry.IsEOF())
        text = entry[wanted].GetAsString();
}

} // namespace

// The query is a text of the catalogue, wherever that comes from. In brackets it can only read, but for one
// function.
CDBRecordset readCodeList(CDatabase& database, const CDBRecordset& definition, const SqlCondition& where) {
    // A semicolon inside the brackets would be a syntax error, so those at the end go, along with
    // blanks.
    static const QRegularExpression end(R"([\s;]+$)");
    const QString query = definition["sSQL"].GetAsString().remove(end);
    if (query.isEmpty() || query.contains("fts3_tokenizer", Qt::CaseInsensitive))
        return CDBRecordset(database);
    const QString condition = where.text.isEmpty() ? QString() : " WHERE " + where.text;
    // The line break keeps the bracket alive when the query ends in a "--" comment. "SELECT Code,
    // Name FROM T;" with the condition "Name = ?" becomes "SELECT * FROM (SELECT Code, Name FROM
    // T", a new line, then ") AS codes WHERE Name = ?".
    return {database, "SELECT * FROM (" + query + "\n) AS codes" + condition, where.values};
}

QString GetModuleFolder() {
    QString root;
    return kiv_GetKivPath(root) ? root : QString();
}

QString GetDataFolder() { return GetModuleFolder() + "kivdat/"; }

QString catalogueName() {
    return nativePath(connectionSetting("Catalogue", GetDataFolder() + kCatalogueFile));
}

CDatabase& hwDatabase() {
    static CDatabase& shared = *new CDatabase; // never destroyed: at the exit Qt's drivers go first
    return shared;
}

bool OpenHwDb(CDatabase& database) {
    const QString name = catalogueName();
    // A database that opens may still be something else, so HwMain must be in it. Otherwise the
    // connection is closed again, and later lookups find no rows instead of failing on missing
    // tables.
    if (OpenOdbcDatabase(name, database) && database.tables().contains("HwMain", Qt::CaseInsensitive))
        return true;
    database.Close();
    acedAlert(QString("連接數據庫失敗,請確定 %1 是否存在!").arg(name));
    return false;
}

void startCatalogue() {
    // A catalogue that the settings name may only be out of reach, so none is made in its place.
    if (connectionSetting("Catalogue").isEmpty() && !QFileInfo::exists(catalogueName())) {
        // With the script a new catalogue is made. Without it, and with no installed copy to be
        // found either, the start ends here without a message.
        QStringList script;
        QString elsewhere;
        if (kiv_ReadStringFile(GetDataFolder() + "HwCatalogue.sql", script))
            makeCatalogue(catalogueName(), script);
        else if (!findInstalledFile(kCatalogueFile, elsewhere))
            return;
    }
    acutPrintf(OpenHwDb(hwDatabase()) ? "五金件庫管理程序加載成功!"
                                      : "五金件庫管理程序加載失敗，請檢查支持文件!");
}

QString heldToLabelWidth(const QString& column, const QString& text) {
    // Relies on the order in commonColumns(): its first three are 名稱, 代號 and 規格, with 59, 29 and
    // 29 as their limits. A column put before them there would shift the limits here.
    for (const HwColumn& part : std::span(commonColumns()).first(3)) {
        if (part.name == column)
            return cutText(text, part.longest);
    }
    return text;
}

// COALESCE makes NULL equal to an empty text. SQLite uses an index on an expression only if the
// query repeats that expression, so a change here must go into the indexes as well. The order is
// that of the values in BuildHwLabelWhere, with the name last so that it can be left off.
const QStringList& labelTerms() {
    static const QStringList terms = {"COALESCE([代號], '') COLLATE NOCASE",
                                      "COALESCE([規格], '') COLLATE NOCASE",
                                      "COALESCE([名稱], '') COLLATE NOCASE"};
    return terms;
}

SqlCondition BuildHwLabelWhere(const tagHwLabel& label, bool withName) {
    const int count = withName ? 3 : 2;
    QVariantList values;
    for (const QString& text : {label.m_partno, label.m_styleno, label.m_partname})
        values << sqlText(text);
    // The join puts " = ? AND " between the terms and the last " = ?" closes the final one, so two
    // terms give two placeholders for two values.
    return {labelTerms().first(count).join(" = ? AND ") + " = ?", values.first(count)};
}

// Another program's tables may tell capitals apart, and the rows have the table's name in other ones.
SqlCondition attachedTo(const QString& table, int id) {
    return {"MainId = ? AND TableName = ? COLLATE NOCASE", {id, table}};
}

// Several rows may carry one label. The lowest Id wins, so that repeated lookups agree.
std::optional<int> findItemId(CDatabase& database, const QString& table, const SqlCondition& label) {
    const CDBRecordset row(
        database, "SELECT Id FROM " + sqlName(table) + " WHERE " + label.text + " ORDER BY Id LIMIT 1",
        label.values);
    return row.IsEOF() ? std::nullopt : std::optional(row.GetField(0).GetAsInt());
}

// Keeps the order and the first spelling: "Dowel", an empty text and "DOWEL" give just "Dowel".
QStringList tablesNamedIn(const CDBRecordset& rows) {
    QStringList tables;
    for (int row = 0; row < rows.GetRecordCount(); ++row) {
        const QString table = rows.at(row, 0).GetAsString();
        if (!table.isEmpty() && !tables.contains(table, Qt::CaseInsensitive))
            tables << table;
    }
    return tables;
}

QStringList GetClassTables(const QString& kind) {
    return tablesNamedIn(
        {hwDatabase(), "SELECT tablename FROM HwMain WHERE classname = ? ORDER BY Id", {kind}});
}

// With no such table the result is false and `kind` keeps its value.
bool GetClassOfTable(const QString& table, QString& kind) {
    const CDBRecordset row(hwDatabase(), "SELECT classname FROM HwMain WHERE tablename = ? ORDER BY Id",
                           {table});
    if (!row.IsEOF())
        kind = row["classname"].GetAsString();
    return !row.IsEOF();
}

void addModelToKind(const QString& kind, const QString& drawing) {
    const CDBRecordset known(hwDatabase(), "SELECT DwgName FROM HwDwg WHERE ClassName = ? AND DwgName = ?",
                             {kind, drawing});
    // A query that failed has no rows either. IsOpen tells it from one that found none, so a
    // failure doesn't lead to a second entry.
    if (known.IsOpen() && known.IsEOF())
        hwDatabase().insertRow("HwDwg", {{"ClassName", kind}, {"DwgName", drawing}, {"Default", 0}});
}

void TranslateHwCode(CDatabase& database, const QString& table, const QString& column, const QString& code,
                     QString& text) {
    bool isNumber = false;
    // The code is looked up as a number, so "3" and "3.0" find the same entry. A text that is no
    // number, the empty one included, is not looked up at all.
    if (const double number = code.toDouble(&isNumber); isNumber)
        lookUpCode(database, table, column, "Code", number, "Name", text);
}

void TranslateHwName(CDatabase& database, const QString& table, const QString& column, const QString& name,
                     QString& text) {
    lookUpCode(database, table, column, "Name", name, "Code", text);
}
