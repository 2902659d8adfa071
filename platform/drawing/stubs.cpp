#include "platform/drawing/database.h"

bool AcDbDatabase::save(const QString&, QString*) { return false; }
std::unique_ptr<AcDbDatabase> AcDbDatabase::read(const QString&, QString*) { return {}; }
