#include "partvault/catalogue/catalogue.h"
#include "partvault/conversion/conversion.h"
#include "partvault/conversion/old_files.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/spare_copy.h"

#include <QFileInfo>

#include <algorithm>

namespace {

// Every step gives false when the database refused something, and has said what.
class LibraryConversion {
public:
    explicit LibraryConversion(CDatabase& database) : database(database) {}

    bool copyEverything() {
        const CDBRecordset nodes(database, "SELECT tablename FROM HwMain ORDER BY Id");
        tables = tablesNamedIn(nodes);
        SqlTransaction whole(database);
        if (!nodes.IsOpen() || !whole.hasBegun())
            return false;
        for (const QString& table : metered("正在轉換五金件庫", tables)) {
            if (!convertTable(table))
                return false;
        }
        return WriteAssemblyTables() && whole.commit();
    }

    void deleteOldFiles() {
        filesRead.removeDuplicates();
        filesRead.removeIf([](const QString& path) { return QFile::remove(path); });
        if (!filesRead.isEmpty())
            messageBox("五金件庫已轉換,但無法刪除這些舊版庫文件,請自行刪除:\n" + filesRead.join('\n'));
    }

private:
    bool convertTable(const QString& table) {
        const HwKind* kind = findHardwareKind(table);
        if (!kind) {
            messageBox("忘記處理的部分");
            return true;
        }
        std::optional<OldLibrary> library = ReadLegacyLibFile(*kind);
        if (!library)
            return true;
        filesRead << library->path;
        return (kind->name == ClothesRodData::kind || emptyTable(table)) &&
               WriteHardwareTable(*kind, library->items);
    }

    bool emptyTable(const QString& table) {
        emptied << table;
        return database.execute("DELETE FROM " + sqlName(table)) &&
               database.execute("DELETE FROM Explode WHERE TableName = ? COLLATE NOCASE", {table}) &&
               database.execute("DELETE FROM Addition WHERE TableName = ? COLLATE NOCASE", {table});
    }

    bool WriteHardwareTable(const HwKind& kind, std::vector<SqlRow>& items) {
        for (const HwColumn& column : kind.columns) {
            if (column.coded)
                putCodesForNames(kind.name, column.name, items);
        }
        return database.insertRows(kind.name, items);
    }

    void putCodesForNames(const QString& table, const QString& column, std::vector<SqlRow>& items) {
        QHash<QString, QString> codes;
        for (SqlRow& item : items) {
            QVariant& value = std::ranges::find(item, column, &SqlRow::value_type::first)->second;
            const QString name = value.toString();
            if (!codes.contains(name))
                TranslateHwName(database, table, column, name, codes[name] = "");
            value = codes[name];
        }
    }

    bool WriteAssemblyTables() {
        return writeAssemblyTable("Explode", "HwDivide.dat") && writeAssemblyTable("Addition", "HwAsse.dat");
    }

    bool writeAssemblyTable(const QString& list, const QString& file) {
        std::vector<SqlRow> rows;
        for (auto& [table, mainItem, part] : ReadLegacyAssemblyList(file)) {
            const std::optional<int> id = FindMainItemId(table, mainItem);
            // The lists stay on the disk, so an item that wasn't replaced may have its parts from an earlier
            // time.
            if (!id || (!emptied.contains(table, Qt::CaseInsensitive) && hasPart(list, table, *id, part)))
                continue;
            part.emplace_back("TableName", table.toUpper());
            part.emplace_back("MainId", *id);
            rows.push_back(part);
        }
        return database.insertRows(list, rows);
    }

    std::optional<int> FindMainItemId(const QString& table, const tagHwLabel& label) {
        if (!tables.contains(table, Qt::CaseInsensitive))
            return {};
        return findItemId(database, table, BuildHwLabelWhere(label, false));
    }

    bool hasPart(const QString& list, const QString& table, int id, const SqlRow& part) {
        SqlCondition same = BuildHwLabelWhere(
            {part[0].second.toString(), part[1].second.toString(), part[2].second.toString()});
        const SqlCondition attached = attachedTo(table, id);
        same.text += " AND " + attached.text;
        same.values += attached.values;
        return findItemId(database, list, same).has_value();
    }

    CDatabase& database;
    QStringList tables, emptied, filesRead;
};

} // namespace

bool ConvertLegacyHardwareLibrary() {
    if (!QFileInfo(nativePath(GetDataFolder() + "BiasData.lib")).isFile())
        return true;
    const QString question =
        "您現在使用的是舊版的五金件庫，系統需要把它們轉換成新版的五金件庫并且刪除舊版庫文件。確定要轉換嗎？";
    CDatabase database;
    if (messageBox(question, Buttons::YesNo, Icon::None, "請確認") != Answer::Yes || !OpenHwDb(database))
        return false;
    // The old items take the place of what was entered since.
    QString copy;
    if (!keepSpareCopy(catalogueName(), copy)) {
        acedAlert("無法生成文件 " + copy);
        return false;
    }
    LibraryConversion conversion(database);
    if (!conversion.copyEverything()) {
        QFile::remove(copy);
        acedAlert("五金件庫轉換失敗。五金件庫和舊版庫文件都沒有改變。");
        return false;
    }
    conversion.deleteOldFiles();
    messageBox("原來的五金件庫已保留為 " + copy);
    return true;
}
