#pragma once

#include <QStringList>

// Makes a database file from the lines of an SQL text. A statement ends with the line that ends with a
// semicolon; lines that begin with "--" are comments. True when the file is there afterwards: a text that
// fails leaves none, and one that exists is never replaced.
bool createDatabaseFromScript(const QString& path, const QStringList& script);
