#include "partvault/catalogue/catalogue.h"
#include "partvault/conversion/conversion.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"

#include <QFileInfo>

#include <algorithm>
#include <set>

namespace {

QString presentName(const QString& column) {
    return column == "槽深" ? "槽深度" : column == "孔深" ? "孔深度" : column;
}

QVariant migratedValue(const CDBField& old, CDBField present, const QString& column) {
    if (old.isNull() || present.type() == CDBField::Type::Binary)
        return old.value();
    const QString text = old.GetAsString();
    if (text == "是" || text == "否")
        present.SetFromInt(text == "是");
    else
        present.SetFromString(heldToLabelWidth(column, text));
    return present.value();
}

// Every step gives false when a database refused something, and has said what.
class Migration {
public:
    Migration(CDatabase& old, CDatabase& catalogue) : old(old), catalogue(catalogue) {}

    bool copyTables() {
        const CDBRecordset nodes(old, "SELECT tablename FROM HwMain");
        const QStringList tables = tablesNamedIn(nodes), oldTables = old.tables(), known = catalogue.tables();
        for (const QString& table : metered("正在轉換五金件庫", tables)) {
            if (!known.contains(table, Qt::CaseInsensitive))
                leftOut << table;
            else if (oldTables.contains(table, Qt::CaseInsensitive) && !copyTable(table))
                return false;
        }
        return nodes.IsOpen();
    }

    QStringList leftOut; // tables and columns that the catalogue doesn't have

private:
    bool copyTable(const QString& table) {
        const CDBRecordset from(old, "SELECT * FROM " + sqlName(table));
        const CDBRecordset to(catalogue, "SELECT * FROM " + sqlName(table) + " WHERE 0");
        if (!from.IsOpen() || !to.IsOpen())
            return false;
        // Only tables of items. Others hold statements that are run, or point at items by their numbers.
        if (to.GetFieldIndex("模型名") < 0) {
            leftOut << table;
            return true;
        }
        std::vector<SqlRow> rows(from.GetRecordCount());
        for (int column = 0; column < from.GetFieldCount(); ++column) {
            if (from.GetFieldName(column) == "ID")
                continue;
            const QString name = presentName(from.declaredName(column));
            const int target = to.GetFieldIndex(name);
            if (target < 0 && !rows.empty())
                leftOut << table + '.' + name;
            for (int row = 0; target >= 0 && row < from.GetRecordCount(); ++row)
                rows[row].emplace_back(name,
                                       migratedValue(from.at(row, column), to.blankField(target), name));
        }
        keepFreeNumbers(table, from, rows);
        return catalogue.insertRows(table, rows);
    }

    // A number is free when the counter has never given it: a deleted item may have left attached rows. The
    // rows that keep theirs come first, or the counter would give those numbers away.
    void keepFreeNumbers(const QString& table, const CDBRecordset& from, std::vector<SqlRow>& rows) {
        constexpr int kHighestKept = 1'000'000'000; // the counter goes on from there, and has to stay an int
        const int column = from.GetFieldIndex("Id");
        if (column < 0 || from.declaredName(column) == "ID")
            return;
        const CDBRecordset counter(catalogue, "SELECT seq FROM sqlite_sequence WHERE name = ? COLLATE NOCASE",
                                   {table});
        const int lastGiven = counter["seq"].GetAsInt();
        std::set<int> kept;
        for (int row = 0; row < from.GetRecordCount(); ++row) {
            const int id = from.at(row, column).GetAsInt();
            if (id > lastGiven && id <= kHighestKept && kept.insert(id).second)
                rows[row].emplace_back("Id", id);
        }
        std::ranges::stable_partition(
            rows, [](const SqlRow& row) { return !row.empty() && row.back().first == "Id"; });
    }

    CDatabase &old, &catalogue;
};

void MigrateHardwareDatabase(const QString& oldName, const QString& backupName) {
    QString path;
    CDatabase old, catalogue;
    if (!findInstalledFile(oldName, path) || !OpenOdbcDatabase(path, old) || !OpenHwDb(catalogue))
        return;
    Migration migration(old, catalogue);
    const QString backup = QFileInfo(path).path() + '/' + backupName;
    QString failure;
    // The rename stands inside the transaction: an old file that keeps its name would be copied again.
    if (SqlTransaction whole(catalogue); !whole.hasBegun() || !migration.copyTables()) {
        failure = "無法復制 " + path;
    } else if (old.Close(); !QFile::rename(path, backup)) {
        failure = "無法把 " + path + " 改名為 " + backupName;
    } else if (!whole.commit()) {
        QFile::rename(backup, path);
        failure = "無法復制 " + path;
    }
    if (!failure.isEmpty())
        acedAlert(failure + "。五金件庫沒有改變。");
    else if (!migration.leftOut.isEmpty())
        messageBox("五金件庫沒有這些表或欄,它們只保留在 " + backup + " 中:\n" + migration.leftOut.join('\n'));
}

} // namespace

void MigrateHardwareDatabases() {
    for (const QString name : {"Hardware", "HardwareV48", "HardwareV481"})
        MigrateHardwareDatabase(name + ".mdb", name + "_Bak.mdb");
}
