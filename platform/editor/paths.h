#pragma once

#include <QString>
#include <QStringList>

// The folder that the program is installed in: arx/ (modules), kivdat/ (data), user/ (settings), HwDwg/ and
// LIB/ (drawings), drive_c/ (what the drive C: means in stored names).
QString installRoot();
void setInstallRoot(const QString& folder);

// An ordinary path from a name as it may stand in stored data: drive letter, backslashes, other capitals
// than the file's. A name whose folder exists but whose file doesn't gives the path of the file to make.
QString nativePath(const QString& name);

// Looks for a file: as a full or relative path, then in the drawing's folder and the folders of the install
// root. False for an empty name and for folders.
bool acedFindFile(const QString& name, QString& path);
QStringList searchPath();

// What the user's desktop does with a file: opens workbooks and help pages. Written down in a script run.
bool openWithDesktop(const QString& path);
