#pragma once

#include <QString>

// Makes the catalogue of a new installation: a table for each kind, the two for attached items, and then what
// the statements of a script add. False when there is none at `path` afterwards.
bool makeCatalogue(const QString& path, const QStringList& script);
