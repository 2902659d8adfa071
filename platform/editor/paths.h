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
QString fullPath(const QString& name); // the same from the root on: a script may answer with a bare name

bool isFullPath(const QString& name);    // as it may stand in stored data
bool staysInFolder(const QString& name); // neither that nor one that leads out

// What the system itself needs, its data, templates and databases, comes only from the installation: beside a
// drawing may lie anything. A full path is taken as it stands, any other name leads to no other folder. False
// for an empty name and for folders.
bool findInstalledFile(const QString& name, QString& path);
QStringList installedFolders();

// What belongs to a drawing, other drawings and pictures, and what the user has named. Looks for it as a full
// or relative path, then in the drawing's folder and in the installation; a.dwg also as a.dxf.
bool acedFindFile(const QString& name, QString& path);

// What the user's desktop does with a file: opens workbooks. Written down in a script run.
bool openWithDesktop(const QString& path);
