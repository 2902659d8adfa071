/*
 * Turns names as drawings and users give them into paths on the disk and looks for the files
 * behind them. Each lookup passes through nativePath(), which resolves drive letters against the
 * shared install root, and ends in takeIfFile(), which writes the caller's path only for a real
 * file. acedFindFile() looks in the most places and falls back on findInstalledFile(), which keeps
 * to the installation unless the name is a full path.
 */
#include "platform/editor/paths.h"

#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/input.h"
#include "platform/path_on_disk.h"

#include <QDesktopServices>
#include <QDir>
#include <QFileInfo>
#include <QMimeDatabase>
#include <QProcess>
#include <QUrl>

#include <algorithm>

namespace {

QString root;

bool isDriveName(const QString& name) {
    // A letter and a colon are enough, so "C:plan.dwg" counts as well as "C:/plan.dwg".
    return name.size() >= 2 && name[1] == QLatin1Char(':') && name[0].isLetter() && name[0].unicode() < 128;
}

bool takeIfFile(const QString& candidate, QString& path) {
    const QFileInfo file(candidate);
    // On a miss path keeps its old value, so callers can try several candidates with the same
    // variable.
    if (file.isFile())
        path = file.absoluteFilePath();
    return file.isFile();
}

bool findIn(const QStringList& folders, const QString& name, QString& path) {
    // any_of stops at the first folder that has the file, so the order of the folders is their
    // precedence.
    return std::ranges::any_of(folders, [&](const QString& folder) {
        return takeIfFile(nativePath(folder + QLatin1Char('/') + name), path);
    });
}

} // namespace

QString installRoot() {
    if (root.isEmpty())
        root = QDir::homePath() + "/.local/share/kiv";
    return root;
}

// Made absolute once, so that a later change of the current folder doesn't move the installation.
void setInstallRoot(const QString& folder) { root = QDir::cleanPath(QDir(folder).absolutePath()); }

QString nativePath(const QString& name) {
    if (name.isEmpty() || QFileInfo::exists(name))
        return name;
    QString path = name;
    path.replace(QLatin1Char('\\'), QLatin1Char('/'));
    if (isDriveName(path)) {
        // For "C:\Plans\a.dwg" this gives "drive_c/" below the install root, where "/Plans/a.dwg"
        // is then looked for.
        const QString drive = installRoot() + "/drive_" + path[0].toLower() + QLatin1Char('/');
        return pathOnDisk(drive, path.mid(2));
    }
    return pathOnDisk(path);
}

QString fullPath(const QString& name) { return QFileInfo(nativePath(name)).absoluteFilePath(); }

bool isFullPath(const QString& name) { return isDriveName(name) || name.startsWith(QLatin1Char('/')); }

bool staysInFolder(const QString& name) {
    // Cleaning works off inner dots: "a/../b.dwg" becomes "b.dwg" and stays, "a/../../b.dwg"
    // becomes "../b.dwg" and leads out. What is left of ".." can only stand in front, so the first
    // section is enough.
    const QString path = QDir::cleanPath(QString(name).replace(QLatin1Char('\\'), QLatin1Char('/')));
    return !isFullPath(path) && path.section(QLatin1Char('/'), 0, 0) != QLatin1String("..");
}

QStringList installedFolders() {
    QStringList folders;
    for (const char* name : {"arx", "kivdat", "user", "HwDwg", "LIB"})
        folders << installRoot() + QLatin1Char('/') + QLatin1String(name);
    return folders;
}

bool findInstalledFile(const QString& name, QString& path) {
    if (isFullPath(name))
        return takeIfFile(nativePath(name), path);
    return !name.trimmed().isEmpty() && staysInFolder(name) && findIn(installedFolders(), name, path);
}

static bool findUsersFile(const QString& name, QString& path) {
    if (takeIfFile(nativePath(name), path)) // a full path, or in the current folder
        return true;
    const QString drawing = AcDbDatabase::working().fileName();
    // A drawing without a file name has no folder to look in, and a full path has been tried
    // already.
    const bool mayLieBeside = !drawing.isEmpty() && !isFullPath(name);
    return (mayLieBeside && findIn({QFileInfo(drawing).absolutePath()}, name, path)) ||
           findInstalledFile(name, path);
}

bool acedFindFile(const QString& name, QString& path) {
    static const QString stored = ".dwg";
    // The name as given is tried in all places before the .dxf is tried in any: a.dwg in the
    // installation wins over a.dxf beside the drawing.
    return !name.trimmed().isEmpty() &&
           (findUsersFile(name, path) || (name.endsWith(stored, Qt::CaseInsensitive) &&
                                          findUsersFile(name.chopped(stored.size()) + ".dxf", path)));
}

// The desktop takes every file and only then looks for a program, so it is asked before.
static bool desktopKnowsProgramFor(const QString& path) {
    QProcess query;
    query.start("xdg-mime", {"query", "default", QMimeDatabase().mimeTypeForFile(path).name()});
    // waitForFinished() also fails when the tool can't be started, which counts as no program
    // known.
    return query.waitForFinished() && !query.readAllStandardOutput().trimmed().isEmpty();
}

bool openWithDesktop(const QString& path) {
    // Recorded before the checks, so the record shows the attempt even when the file is missing.
    recordCall("open " + path);
    if (!QFileInfo::exists(path))
        return false;
    if (inputSource().isScript())
        return true;
    if (QFileInfo(path).suffix().startsWith("xls") && !desktopKnowsProgramFor(path))
        return QProcess::startDetached("libreoffice", {path}); // it may be there all the same
    return QDesktopServices::openUrl(QUrl::fromLocalFile(path));
}
