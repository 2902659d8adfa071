#include "partvault/catalogue/schema.h"

#include "partvault/catalogue/catalogue.h"
#include "partvault/catalogue/kinds.h"
#include "platform/sql/sql_script.h"

namespace {

QStringList declarationsOf(const std::vector<HwColumn>& columns) {
    static const char* const types[] = {" DOUBLE", " INTEGER", " BIT",
                                        " TEXT COLLATE NOCASE"}; // as in `Member`
    QStringList declarations;
    for (const HwColumn& column : columns)
        declarations << sqlName(column.name) + types[column.member.index()];
    return declarations;
}

// Attached rows outlive their item, so the counter must never give a number twice.
QStringList indexedTable(const QString& name, const QStringList& columns, const QString& key) {
    return {"CREATE TABLE " + sqlName(name) + " (Id INTEGER PRIMARY KEY AUTOINCREMENT, " +
                columns.join(", ") + ");",
            "CREATE INDEX " + sqlName(name + "_Key") + " ON " + sqlName(name) + " (" + key + ");"};
}

QStringList itemTables() {
    const QStringList common = declarationsOf(commonColumns()) << "[圖片] TEXT COLLATE NOCASE";
    QStringList statements;
    for (const HwKind& kind : hardwareKinds()) {
        statements << indexedTable(
            kind.name, common + QStringList{"[模型名] TEXT COLLATE NOCASE"} + declarationsOf(kind.columns),
            labelTerms().join(", "));
    }
    const QStringList attached = QStringList{"MainId INTEGER", "TableName TEXT COLLATE NOCASE"}
                                 << common << "[數量] INTEGER";
    for (const char* table : {"Explode", "Addition"})
        statements << indexedTable(table, attached, "MainId, TableName");
    return statements;
}

} // namespace

bool makeCatalogue(const QString& path, const QStringList& script) {
    return createDatabaseFromScript(path, itemTables() + script);
}
