#pragma once

// Takes over the catalogues of older releases, once. Each is copied whole or not at all, and its files go
// only after that.

#include "partvault/export.h"
#include "platform/sql/connection.h"

// Sizes that no fitting can have are taken over too, and named when all is done.
class OddSizes {
public:
    void note(const QString& kind, const std::vector<SqlRow>& items);
    void tell() const;

private:
    QStringList found;
};

// The library files in "kivdat", if the user agrees. False when there are some and they weren't converted.
PARTVAULT_API bool ConvertLegacyHardwareLibrary();

// Adds the items of each older database on the search path, and gives it its backup name.
PARTVAULT_API void MigrateHardwareDatabases();
