#pragma once

// A connection to a database: a file or a server. Results are read with `CDBRecordset`.
//
// Values are never part of a statement's text: each stands there as "?". A statement that fails shows the
// database's complaint in a box and gives false, and the caller goes on.

#include <QStringList>
#include <QVariant>

#include <functional>
#include <memory>
#include <optional>
#include <source_location>
#include <vector>

using SqlRow = std::vector<std::pair<QString, QVariant>>; // column and value
using SqlCaller = std::source_location;                   // the error box tells where the statement came from

// The name of a table or a column as it may stand in a statement, whatever it holds.
QString sqlName(const QString& name);

// A text to be bound. An empty one is not NULL.
inline QVariant sqlText(const QString& text) { return text.isNull() ? QString("") : text; }

class CDatabase {
public:
    CDatabase();
    ~CDatabase();

    bool IsOpen() const;
    void Close();

    // These fail without a word when the connection isn't open.
    bool execute(const QString& sql, const QVariantList& values = {}, SqlCaller = SqlCaller::current());
    std::optional<int> insertRow(const QString& table, const SqlRow& row, // gives its Id
                                 SqlCaller = SqlCaller::current());
    bool insertRows(const QString& table, const std::vector<SqlRow>& rows, SqlCaller = SqlCaller::current());
    bool updateRow(const QString& table, int id, const SqlRow& changes, SqlCaller = SqlCaller::current());
    bool updateRows(const QString& table, const QString& column, const QVariant& value, // where it has this
                    const SqlRow& changes, SqlCaller = SqlCaller::current());
    bool deleteRow(const QString& table, int id, SqlCaller = SqlCaller::current());

    QStringList tables() const;

    // Stays the same only as long as nobody, here or in another program, has changed the data. While a
    // command works, what others do may show a moment later.
    qint64 revision();

    struct Link;

private:
    friend class CDBRecordset;
    friend class SqlTransaction;
    friend bool createDatabaseFile(const QString&, const std::function<bool(CDatabase&)>&);
    friend bool OpenOdbcDatabase(const QString&, CDatabase&);
    std::unique_ptr<Link> link;
};

// A name that ends in "mdb", or that of a file that ends in ".MDB", is a SQLite file. It has to exist and be
// sound. Any other is the ODBC data source of a server. Closes the database first; says why when it can't be
// opened.
bool OpenOdbcDatabase(const QString& name, CDatabase& database);

// Makes a new file, which is there only once it has been filled. It never replaces one.
bool createDatabaseFile(const QString& path, const std::function<bool(CDatabase&)>& fill);

// A line "key=value" of "user/Database.ini" in the install root. Servers are reached with "Driver" (Qt's name
// of it) and "User". Their password is kept in no file of ours: it is the environment's KIV_DB_PASSWORD.
QString connectionSetting(const QString& key, const QString& otherwise = {});

// What is written while it lives is taken back, unless it is committed.
class SqlTransaction {
public:
    explicit SqlTransaction(CDatabase& database);
    ~SqlTransaction();
    SqlTransaction(const SqlTransaction&) = delete;

    bool hasBegun() const { return pending; }
    bool commit();

private:
    CDatabase& database;
    bool pending;
};
