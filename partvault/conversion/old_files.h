#pragma once

// The library files that held the catalogue before it was a database. They lie in "kivdat".

#include "partvault/catalogue/kinds.h"
#include "platform/sql/connection.h"

struct OldLibrary {
    QString path;
    std::vector<SqlRow> items; // as rows of the kind's table, but that coded columns hold names
};

// Nothing when the kind had no file, or it is missing, unreadable or of another format.
std::optional<OldLibrary> ReadLegacyLibFile(const HwKind& kind);

// A line of "HwDivide.dat" or "HwAsse.dat": the main item, and the part that belongs to it.
struct OldAttachment {
    QString table;
    tagHwLabel mainItem; // without a name
    SqlRow part;
};

std::vector<OldAttachment> ReadLegacyAssemblyList(const QString& name);
