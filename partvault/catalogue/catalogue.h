#pragma once

// The catalogue's database, and the lookups that its readers, the manager and the conversion share.
// data/HwCatalogue.sql shows its tables.

#include "kivadd/shell/hw_label.h"
#include "partvault/export.h"
#include "platform/sql/record_set.h"

PARTVAULT_API QString GetModuleFolder(); // the install root, with a slash at its end
QString GetDataFolder();                 // "kivdat/" there
PARTVAULT_API QString catalogueName();   // "hardwarev482.mdb" in that, or the setting "Catalogue"

// The connection that everybody shares. While it isn't open it has no rows, and takes none.
PARTVAULT_API CDatabase& hwDatabase();

PARTVAULT_API bool OpenHwDb(CDatabase& database); // says so when it fails

// Opens the shared connection. A new installation gets its catalogue first.
void startCatalogue();

// Longer labels would be cut in the records and never found again, so whoever writes a text passes it through
// here. Only 名稱, 代號 and 規格 are changed.
PARTVAULT_API QString heldToLabelWidth(const QString& column, const QString& text);

// What selects the rows that carry a label. An empty text also matches NULL.
struct SqlCondition {
    QString text;
    QVariantList values;
};
PARTVAULT_API SqlCondition BuildHwLabelWhere(const tagHwLabel& label, bool withName = true);

SqlCondition attachedTo(const QString& table, int id); // the rows of Explode and Addition of that item

const QStringList& labelTerms(); // what it compares, and so what the item tables are indexed by

std::optional<int> findItemId(CDatabase& database, const QString& table,
                              const SqlCondition& label); // the first

// Those in the first column, each once; a node may have none.
QStringList tablesNamedIn(const CDBRecordset& nodes);
PARTVAULT_API QStringList GetClassTables(const QString& kind);
PARTVAULT_API bool GetClassOfTable(const QString& table, QString& kind);

// The codes of a column and their names, by its row of Hwdef.
CDBRecordset readCodeList(CDatabase& database, const CDBRecordset& definition,
                          const SqlCondition& where = {});

void addModelToKind(const QString& kind, const QString& drawing); // unless it is one of its drawings

// Between the code that a coded column stores and the name that is shown for it. What isn't in the column's
// code list leaves the text as it is.
PARTVAULT_API void TranslateHwCode(CDatabase& database, const QString& table, const QString& column,
                                   const QString& code, QString& text);
PARTVAULT_API void TranslateHwName(CDatabase& database, const QString& table, const QString& column,
                                   const QString& name, QString& text);
