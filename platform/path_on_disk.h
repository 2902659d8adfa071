#pragma once

#include <QString>

// The path below the folder, each part with the capitals that it has on the disk. What doesn't exist stays as
// it was written.
QString pathOnDisk(QString folder, const QString& name);
inline QString pathOnDisk(const QString& path) { return pathOnDisk(path.startsWith(u'/') ? "/" : "", path); }
