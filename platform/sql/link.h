#pragma once

// What connections and record sets know of each other. Only this folder sees Qt SQL.

#include "platform/editor/commands.h"
#include "platform/sql/record_set.h"

#include <QHash>
#include <QSqlDatabase>
#include <QSqlError>
#include <QSqlQuery>

#include <unordered_map>

struct CDBRecordset::Columns {
    struct Column {
        QString declared, name;
        CDBField::Type type;
    };
    std::vector<Column> list;
    QHash<QString, int> places; // by name
};

struct CDatabase::Link {
    struct Statement {
        QSqlQuery query;
        std::shared_ptr<const CDBRecordset::Columns> columns; // known after the first result
    };

    explicit Link(const QString& driver);
    ~Link();

    bool isFile() const;

    // Null after the error box. Preparing costs more than running, so a text is prepared only once.
    Statement* run(const QString& sql, const QVariantList& values, SqlCaller caller);
    void complain(const QSqlError& error, SqlCaller caller) const;

    void noteChange();
    // Opens the file anew when another has taken its place, as another window does when it restores a backup.
    void followFile();

    QSqlDatabase database;
    qint64 revision = 0;
    QVariant othersVersion; // the file's count of what other connections wrote
    FreshLook lookAtOthers, lookAtFile;
    quint64 fileNumber = 0; // of the file that is open, whatever has its name now
    bool inTransaction = false;
    std::unordered_map<QString, Statement> statements;
};
