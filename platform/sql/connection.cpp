#include "platform/sql/connection.h"

#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/sql/link.h"

#include <QLockFile>
#include <QSettings>
#include <QTemporaryDir>

#include <sys/stat.h>

#include <algorithm>

namespace {

constexpr auto kFileDriver = "QSQLITE";
constexpr auto kNoFileDriver = "沒有ODBC的ACCESS驅動程序！系統無法連接資料庫！";
constexpr auto kNoServerDriver = "沒有ODBC的SQL SERVER驅動程序！系統無法連接資料庫！";
constexpr size_t kMostPreparedStatements = 300;

bool hasDriver(const QString& driver, const QString& complaint) {
    if (QSqlDatabase::isDriverAvailable(driver))
        return true;
    acedAlert(complaint);
    return false;
}

quint64 numberOfFile(const QString& path) {
    struct stat found {};
    return ::stat(QFile::encodeName(path), &found) == 0 ? found.st_ino : 0;
}

std::unique_ptr<CDatabase::Link> connected(std::unique_ptr<CDatabase::Link> link, const QString& name) {
    link->database.setDatabaseName(name);
    link->fileNumber = numberOfFile(name);
    if (link->database.open())
        return link;
    link->complain(link->database.lastError(), SqlCaller::current());
    return nullptr;
}

// The driver opens anything. It takes an empty file for an empty database, and meets damage only when a
// statement happens to touch it.
QSqlError damageOf(const QSqlDatabase& database) {
    QSqlQuery check(database);
    if (!check.exec("PRAGMA quick_check(1)") || !check.next())
        return check.lastError();
    const QString finding = check.value(0).toString();
    if (finding != "ok")
        return {finding, {}, QSqlError::ConnectionError};
    return {};
}

std::unique_ptr<CDatabase::Link> linkToFile(const QString& name) {
    if (!hasDriver(kFileDriver, kNoFileDriver))
        return nullptr;
    auto link = std::make_unique<CDatabase::Link>(kFileDriver);
    const QFileInfo file(nativePath(name));
    QSqlError error("文件不存在或是空的", {}, QSqlError::ConnectionError);
    if (file.isFile() && file.size() > 0) {
        link = connected(std::move(link), file.absoluteFilePath());
        if (!link)
            return nullptr;
        error = damageOf(link->database);
    }
    if (!error.isValid())
        return link;
    link->complain({error.text(), name, error.type(), error.nativeErrorCode()}, SqlCaller::current());
    return nullptr;
}

std::unique_ptr<CDatabase::Link> linkToServer(const QString& name) {
    const QString driver = connectionSetting("Driver", "QODBC");
    if (!hasDriver(driver, kNoServerDriver))
        return nullptr;
    auto link = std::make_unique<CDatabase::Link>(driver);
    link->database.setUserName(connectionSetting("User"));
    link->database.setPassword(qEnvironmentVariable("KIV_DB_PASSWORD"));
    return connected(std::move(link), name);
}

// Files that come from other systems often have their names in capitals.
bool namesFile(const QString& name) {
    return name.endsWith("mdb") || (name.endsWith(".mdb", Qt::CaseInsensitive) && QFileInfo(name).isFile());
}

QStringList namesOf(const SqlRow& row) {
    QStringList names;
    for (const auto& [name, value] : row)
        names << sqlName(name);
    return names;
}

QVariantList valuesOf(const SqlRow& row) {
    QVariantList values;
    values.reserve(qsizetype(row.size()));
    for (const auto& [name, value] : row)
        values << value;
    return values;
}

QString insertionOf(const QString& table, const SqlRow& row) {
    const QString start = "INSERT INTO " + sqlName(table);
    if (row.empty())
        return start + " DEFAULT VALUES";
    return start + " (" + namesOf(row).join(',') + ") VALUES (" +
           QStringList(qsizetype(row.size()), "?").join(',') + ')';
}

} // namespace

CDatabase::Link::Link(const QString& driver) {
    static int made = 0;
    database = QSqlDatabase::addDatabase(driver, QString("kiv%1").arg(++made));
    noteChange();
}

CDatabase::Link::~Link() {
    const QString name = database.connectionName();
    statements.clear();
    database = {};
    QSqlDatabase::removeDatabase(name);
}

void CDatabase::Link::noteChange() {
    static qint64 changes = 0; // of all links, so that none goes on with the numbers of an earlier one
    revision = ++changes;
}

void CDatabase::Link::followFile() {
    if (!isFile() || inTransaction || !lookAtFile.isDue())
        return;
    const quint64 now = numberOfFile(database.databaseName());
    if (now == 0 || now == fileNumber)
        return;
    statements.clear();
    database.close();
    if (database.open())
        fileNumber = now;
    noteChange();
}

bool CDatabase::Link::isFile() const { return database.driverName() == kFileDriver; }

CDatabase::Link::Statement* CDatabase::Link::run(const QString& sql, const QVariantList& values,
                                                 SqlCaller caller) {
    followFile();
    auto found = statements.find(sql);
    bool prepared = found != statements.end();
    if (!prepared) {
        if (statements.size() >= kMostPreparedStatements)
            statements.clear();
        found = statements.emplace(sql, Statement{QSqlQuery(database)}).first;
        found->second.query.setForwardOnly(true);
        prepared = found->second.query.prepare(sql);
    }
    QSqlQuery& query = found->second.query;
    for (int place = 0; prepared && place < values.size(); ++place)
        query.bindValue(place, values[place]);
    if (prepared && query.exec()) {
        if (!query.isSelect())
            noteChange();
        return &found->second;
    }
    const QSqlError error = query.lastError();
    statements.erase(found);
    complain(error, caller);
    return nullptr;
}

void CDatabase::Link::complain(const QSqlError& error, SqlCaller caller) const {
    QString text = error.text();
    if (const QString password = database.password(); !password.isEmpty())
        text.replace(password, "***");
    acedAlert(QString("State:%1(%2) in file[%3][Line %4]")
                  .arg(error.nativeErrorCode(), text, QFileInfo(caller.file_name()).fileName(),
                       QString::number(caller.line())));
}

QString sqlName(const QString& name) {
    // Brackets are preferred: SQLite takes a misspelt name in double quotes for a text.
    if (!name.contains(']'))
        return '[' + name + ']';
    return '"' + QString(name).replace('"', "\"\"") + '"';
}

CDatabase::CDatabase() = default;
CDatabase::~CDatabase() = default;

bool CDatabase::IsOpen() const { return link != nullptr; }

void CDatabase::Close() { link.reset(); }

bool CDatabase::execute(const QString& sql, const QVariantList& values, SqlCaller caller) {
    Link::Statement* statement = link ? link->run(sql, values, caller) : nullptr;
    if (statement)
        statement->query.finish();
    return statement != nullptr;
}

std::optional<int> CDatabase::insertRow(const QString& table, const SqlRow& row, SqlCaller caller) {
    Link::Statement* statement = link ? link->run(insertionOf(table, row), valuesOf(row), caller) : nullptr;
    if (!statement)
        return {};
    return statement->query.lastInsertId().toInt();
}

bool CDatabase::insertRows(const QString& table, const std::vector<SqlRow>& rows, SqlCaller caller) {
    constexpr auto column = &SqlRow::value_type::first;
    QString sql;
    for (size_t place = 0; place < rows.size(); ++place) {
        if (place == 0 || !std::ranges::equal(rows[place], rows[place - 1], {}, column, column))
            sql = insertionOf(table, rows[place]);
        if (!execute(sql, valuesOf(rows[place]), caller))
            return false;
    }
    return true;
}

bool CDatabase::updateRow(const QString& table, int id, const SqlRow& changes, SqlCaller caller) {
    return updateRows(table, "Id", id, changes, caller);
}

bool CDatabase::updateRows(const QString& table, const QString& column, const QVariant& value,
                           const SqlRow& changes, SqlCaller caller) {
    return execute("UPDATE " + sqlName(table) + " SET " + namesOf(changes).join(" = ?, ") + " = ? WHERE " +
                       sqlName(column) + " = ?",
                   valuesOf(changes) << value, caller);
}

bool CDatabase::deleteRow(const QString& table, int id, SqlCaller caller) {
    return execute("DELETE FROM " + sqlName(table) + " WHERE Id = ?", {id}, caller);
}

QStringList CDatabase::tables() const { return link ? link->database.tables() : QStringList(); }

qint64 CDatabase::revision() {
    if (!link)
        return 0;
    if (!link->lookAtOthers.isDue())
        return link->revision;
    static const QString question = "PRAGMA data_version";
    QVariant version;
    if (Link::Statement* answer = link->isFile() ? link->run(question, {}, SqlCaller::current()) : nullptr) {
        if (answer->query.next())
            version = answer->query.value(0);
        answer->query.finish();
    }
    if (version.isNull() || version != link->othersVersion)
        link->noteChange();
    link->othersVersion = version;
    return link->revision;
}

bool OpenOdbcDatabase(const QString& name, CDatabase& database) {
    database.Close();
    database.link = namesFile(name) ? linkToFile(name) : linkToServer(name);
    return database.IsOpen();
}

bool createDatabaseFile(const QString& path, const std::function<bool(CDatabase&)>& fill) {
    // Programs that start together take turns: a rename that finds the file just made would copy into it.
    QLockFile turn(path + ".lock");
    if (!turn.lock() || QFileInfo::exists(path))
        return false;
    const QTemporaryDir beside(path + ".XXXXXX");
    if (!beside.isValid() || !hasDriver(kFileDriver, kNoFileDriver))
        return false;
    const QString draft = beside.filePath("draft");
    CDatabase database;
    database.link = connected(std::make_unique<CDatabase::Link>(kFileDriver), draft);
    if (SqlTransaction whole(database); !whole.hasBegun() || !fill(database) || !whole.commit())
        return false;
    database.Close();
    return QFile::rename(draft, path); // which replaces nothing
}

QString connectionSetting(const QString& key, const QString& otherwise) {
    const QSettings settings(installRoot() + "/user/Database.ini", QSettings::IniFormat);
    return settings.value(key, otherwise).toString();
}

SqlTransaction::SqlTransaction(CDatabase& database) : database(database) {
    if (database.IsOpen())
        database.link->followFile();
    pending = database.IsOpen() && database.link->database.transaction();
    if (pending)
        database.link->inTransaction = true;
}

SqlTransaction::~SqlTransaction() {
    if (pending && database.IsOpen()) {
        database.link->database.rollback();
        database.link->inTransaction = false;
        database.link->noteChange();
    }
}

bool SqlTransaction::commit() {
    if (!pending || !database.IsOpen())
        return false;
    QSqlDatabase& connection = database.link->database;
    pending = !connection.commit();
    database.link->inTransaction = pending;
    if (pending)
        database.link->complain(connection.lastError(), SqlCaller::current());
    return !pending;
}
