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

QByteArray withNewLines(QByteArray users, const QByteArray& before, const QByteArray& now,
                        LineKey keyOfRecord) {
    const auto keyOf = [&](const QByteArray& line) {
        const QByteArray text = line.trimmed().toLower();
        return keyOfRecord ? keyOfRecord(text) : text;
    };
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
                        const QByteArray& now, LineKey keyOfRecord) {
    const bool hasRecords = keyOfRecord && isInFormOf(now, users);
    if (before ? users == *before : isOfFirstRelease(users))
        return hasRecords ? withNewLines(now, {}, users, keyOfRecord) : now;
    if (kGrowingLists.contains(name) || (hasRecords && before))
        return withNewLines(users, before.value_or(QByteArray()), now, keyOfRecord);
    return users;
}

// What fails is tried again at the next start.
void installFile(const QString& root, const QString& name, const QFileInfo& source,
                 LineKey keyOfRecord = {}) {
    const bool isBeside = kFoldersBesideData.contains(name.section('/', 0, 0));
    const QString place = nativePath(root + (isBeside ? "/" : "/kivdat/") + name);
    const QFileInfo kept(root + "/.installed/" + name);
    const QDateTime date = source.lastModified();
    if (kept.lastModified() == date && kept.size() == source.size() && QFileInfo::exists(place))
        return;
    const std::optional<QByteArray> before = bytesOfFile(kept.filePath()),
                                    now = bytesOfFile(source.filePath()), users = bytesOfFile(place);
    if (!now || (!users && QFileInfo::exists(place)))
        return;
    const QByteArray wanted = users ? updatedBytes(name, *users, before, *now, keyOfRecord) : *now;
    if (users != wanted && !install(place, wanted))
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

bool prepareRoot(const QString& root, const QString& data, const QString& modules,
                 const RecordLists& records) {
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
        const QString name = sources.relativeFilePath(source.filePath());
        installFile(root, name, source, records.value(name));
    }
    installFile(root, "UserArx.dat", QFileInfo(modules + "/UserArx.dat"));
    return QFileInfo(link).isDir();
}
