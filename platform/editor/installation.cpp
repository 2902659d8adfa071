#include "platform/editor/installation.h"

#include "platform/editor/paths.h"
#include "platform/file_bytes.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QDir>
#include <QDirIterator>
#include <QRegularExpression>

#include <unistd.h>

#include <optional>

// The folder .installed keeps each file as it was last installed, with the date of the program's own. That
// tells what the user has changed, and a start at which nothing is new opens no file.

namespace {

const QStringList kFoldersBesideData = {"LIB", "HwBmp", "HwDwg", "KivOnLine"};
const QStringList kGrowingLists = {"UserArx.dat", "HtmFile.dat"};
// A material is offered when both of these name it, and the user may have changed only one. So no release
// takes any out of them, and those that it brings come into both.
const QStringList kMaterialLists = {"material.pri", "CurMat.lib"};

bool install(const QString& path, const QByteArray& bytes) {
    return QDir().mkpath(QFileInfo(path).path()) && replaceBytesOfFile(path, bytes);
}

// The first release kept no copies, so its files are known by how their checksums begin.
bool isOfFirstRelease(const QByteArray& bytes) {
    static const QByteArrayList checksums = {
        "48441246399e", "bc7b0ab66aa5", "8bdcbe296c6e", "66691d3c0c7f", "b55f611b8818", "60ff6b2fe9b7",
        "b5f56e74b6ad", "06e97aafdb33", "dba4e77fb3dd", "9dd4f2f0bd51", "547396646d4f", "3feb2b6c83f2",
        "b520e6200e70", "2190685bf49e", "da39a3ee5e6b", "0ce1ba38ed91", "6eedd407b25b"};
    return checksums.contains(QCryptographicHash::hash(bytes, QCryptographicHash::Sha1).toHex().left(12));
}

// What a line is known by: name, code, type and thickness of a material, else all of it. One release wrote 銹
// for 鏽 in a name.
QByteArray keyOf(const QByteArray& line) {
    const QByteArrayList fields = line.trimmed().toLower().split('^');
    return fields.size() == 1 ? fields.first() : fields.mid(1, 4).join('^').replace("銹", "鏽");
}

QByteArray withNewLines(QByteArray users, const QByteArray& before, const QByteArray& now) {
    QSet<QByteArray> known = {""};
    for (const QByteArray& line : (users + '\n' + before).split('\n'))
        known << keyOf(line);
    for (const QByteArray& line : now.split('\n')) {
        if (known.contains(keyOf(line)))
            continue;
        if (!users.isEmpty() && !users.endsWith('\n'))
            users += '\n';
        users += line + '\n';
    }
    return users;
}

// The user's may be older than this form of the list, or than UTF-8.
bool isInFormOf(const QByteArray& now, const QByteArray& users) {
    return users.isValidUtf8() && users.startsWith(now.left(now.indexOf('\n')).trimmed());
}

QByteArray updatedBytes(const QString& name, const QByteArray& users, const std::optional<QByteArray>& before,
                        const QByteArray& now) {
    const bool isOfMaterials = kMaterialLists.contains(name) && isInFormOf(now, users);
    if (before ? users == *before : isOfFirstRelease(users))
        return isOfMaterials ? withNewLines(now, {}, users) : now;
    if (kGrowingLists.contains(name) || (isOfMaterials && before))
        return withNewLines(users, before.value_or(QByteArray()), now);
    return users;
}

// False when it has to be tried again at the next start.
bool updateInstalledFile(const QString& name, const QString& place, const std::optional<QByteArray>& before,
                         const QByteArray& now) {
    if (!QFileInfo::exists(place))
        return install(place, now);
    const std::optional<QByteArray> users = bytesOfFile(place);
    if (!users)
        return false;
    const QByteArray wanted = updatedBytes(name, *users, before, now);
    return wanted == *users || replaceBytesOfFile(place, wanted);
}

void installFile(const QString& root, const QString& name, const QFileInfo& source) {
    const bool isBeside = kFoldersBesideData.contains(name.section('/', 0, 0));
    const QString place = nativePath(root + (isBeside ? "/" : "/kivdat/") + name);
    const QFileInfo kept(root + "/.installed/" + name);
    const QDateTime date = source.lastModified();
    if (kept.lastModified() == date && kept.size() == source.size() && QFileInfo::exists(place))
        return;
    const std::optional<QByteArray> before = bytesOfFile(kept.filePath()),
                                    now = bytesOfFile(source.filePath());
    if (!now || !updateInstalledFile(name, place, before, *now))
        return;
    if (before != now && !install(kept.filePath(), *now))
        return;
    if (QFile copy(kept.filePath()); copy.open(QIODevice::Append))
        copy.setFileTime(date, QFile::FileModificationTime);
}

// Another program that starts at the same time never finds the link missing.
void pointTo(const QString& modules, const QString& link) {
    const QString draft = link + '.' + QString::number(getpid());
    if (QFile::symLinkTarget(link) != modules && QFile::link(modules, draft) &&
        ::rename(QFile::encodeName(draft), QFile::encodeName(link)) != 0)
        QFile::remove(draft);
}

// What was being written when a program was killed ends in six random letters. What the user has added is
// a word or two, as in "BackUp"; the few letters that look like that stay too.
void removeAbandoned(const QString& folder, const QString& pattern) {
    static const QRegularExpression randomEnding(
        "[.-](?=[A-Za-z]{6}$)(?=.*[a-z])(?![A-Z]?[a-z]+[A-Z][a-z]+$).+[A-Z]");
    const QDateTime yesterday = QDateTime::currentDateTime().addDays(-1);
    for (const QFileInfo& found :
         QDir(folder).entryInfoList({pattern}, QDir::Files | QDir::Dirs | QDir::Hidden | QDir::NoSymLinks)) {
        if (!found.fileName().contains(randomEnding) || found.ownerId() != getuid() ||
            found.lastModified() > yesterday)
            continue;
        if (found.isDir())
            QDir(found.filePath()).removeRecursively();
        else
            QFile::remove(found.filePath());
    }
}

} // namespace

bool prepareRoot(const QString& root, const QString& data, const QString& modules) {
    setInstallRoot(root);
    for (const QString& folder : kFoldersBesideData + QStringList{"kivdat", "user", "drive_c"})
        QDir().mkpath(root + '/' + folder);
    const QString link = root + "/arx";
    pointTo(modules, link);
    for (const char* folder : {"/kivdat", "/user", "/drive_c", "/.installed"})
        removeAbandoned(root + folder, "*.??????");
    removeAbandoned(QDir::tempPath(), "kiv-??????");
    const QDir sources(data);
    for (QDirIterator files(data, QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
        const QFileInfo source = files.nextFileInfo();
        installFile(root, sources.relativeFilePath(source.filePath()), source);
    }
    installFile(root, "UserArx.dat", QFileInfo(modules + "/UserArx.dat"));
    return QFileInfo(link).isDir();
}
