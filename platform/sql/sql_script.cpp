/*
 * Joins the lines of an SQL text into statements and runs them in order in a new database file, up
 * to the first that fails.
 */
#include "platform/sql/sql_script.h"

#include "platform/sql/connection.h"

#include <QFileInfo>

#include <algorithm>

static QStringList statementsOf(const QStringList& script) {
    QStringList statements;
    QString statement;
    for (const QString& line : script) {
        if (line.startsWith("--"))
            continue;
        statement += ' ' + line.trimmed();
        if (statement.endsWith(';'))
            statements << std::exchange(statement, {});
    }
    // A last statement may lack its semicolon; blank lines at the end make none.
    if (!statement.trimmed().isEmpty())
        statements << statement;
    return statements;
}

bool createDatabaseFromScript(const QString& path, const QStringList& script) {
    createDatabaseFile(path, [&](CDatabase& database) {
        const auto run = [&](const QString& statement) { return database.execute(statement); };
        // all_of is also true for no statements at all, so the tables are asked for too.
        return std::ranges::all_of(statementsOf(script), run) && !database.tables().isEmpty();
    });
    return QFileInfo::exists(path); // another program that started with this one may have been faster
}
