#include "kivoffice/backup/backup.h"

#include "kivadd/shell/messages.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/file_bytes.h"
#include "platform/sql/connection.h"

#include <QDateTime>
#include <QDir>

namespace {

const QString kListFile = "KivBackUp.txt", kPathFile = "BackUpPath.txt", kBackupTimesFile = "Bk_timefile.txt";
// The user keeps his current materials in a file of any name and place. This one names it, and takes it along
// in a folder of its own.
const QString kNameFile = "CurMatFile.txt", kNamedFolder = "CurMatFile/";
constexpr size_t kMostCategories = 20;

// The fields of a line that has just so many, none of them empty.
QStringList fieldsOf(const QString& line, int count) {
    QStringList fields;
    kiv_StringDivide(line, ',', fields);
    return fields.size() == count && !fields.contains(QString()) ? fields : QStringList();
}

QString asFolder(const QString& name) {
    const QString path = QDir(nativePath(name)).absolutePath();
    return path.endsWith('/') ? path : path + '/';
}

bool copyFile(const QString& from, const QString& to) {
    const std::optional<QByteArray> bytes = bytesOfFile(nativePath(from));
    const QString target = nativePath(to);
    return bytes && QDir().mkpath(QFileInfo(target).path()) && writeDataFile(target, *bytes, false);
}

bool holdsRecords(const QString& file) {
    const QByteArray text = bytesOfFile(nativePath(file)).value_or(QByteArray()).trimmed();
    const bool isHeader = text.contains("DataVersion") && !text.contains('\n');
    return !text.isEmpty() && !isHeader;
}

// Some lists are empty when the program is new, and a stick that is pulled out too early empties its files.
bool wouldEmpty(const QString& file, const QString& copy) {
    return holdsRecords(file) && !holdsRecords(copy);
}

QString nameIn(const QString& folder) {
    QStringList lines;
    kiv_ReadStringFile(folder + kNameFile, lines);
    return lines.value(0).trimmed();
}

QString placeInBackup(const QString& name) { return kNamedFolder + QFileInfo(nativePath(name)).fileName(); }

} // namespace

Backup::Backup() {
    LoadBackupList();
    LoadBackupPath();
    LoadBackupTimes();
}

void Backup::LoadBackupList() {
    QString path;
    if (!findInstalledFile(kListFile, path)) // one beside a drawing would choose what is written, and where
        return kiv_CannotFindFile(kListFile);
    dataFolder = asFolder(QFileInfo(path).path());
    const RecordFile list{path, {}, [](const QString& line) { return !fieldsOf(line, 3).isEmpty(); }};
    for (const QString& line : list.read()) {
        const QStringList record = fieldsOf(line, 3);
        const BackupItem item{record[1], record[2]};
        const auto known = std::ranges::find(categories, record[0], &BackupCategory::name);
        if (!staysInFolder(item.file))
            acedAlert(kListFile + " 中的文件不在數據目錄內，不能備份或恢復: " + item.file);
        else if (known != categories.end())
            known->items.push_back(item);
        else if (categories.size() < kMostCategories)
            categories.push_back({record[0], {item}});
    }
}

void Backup::LoadBackupPath() {
    QStringList lines;
    kiv_ReadStringFile(dataFolder + kPathFile, lines);
    if (!lines.value(0).isEmpty())
        backupFolder = asFolder(lines[0]);
}

void Backup::setFolder(const QString& path) {
    backupFolder = asFolder(path);
    writeDataFile(dataFolder + kPathFile, backupFolder.toUtf8(), true);
    LoadBackupTimes();
}

bool Backup::isReachable() const { return QFileInfo(backupFolder).isDir(); }

void Backup::LoadBackupTimes() {
    timedFiles.clear();
    times.clear();
    if (backupFolder.isEmpty())
        return;
    QStringList lines;
    kiv_ReadStringFile(backupFolder + kBackupTimesFile, lines);
    for (const QString& line : lines) {
        if (const QStringList record = fieldsOf(line, 2); !record.isEmpty()) {
            timedFiles << record[0];
            times << record[1];
        }
    }
}

void Backup::RecordBackupTime(const QString& file) {
    if (!timedFiles.contains(file)) {
        timedFiles << file;
        times << QString();
    }
    times[timedFiles.indexOf(file)] = QDateTime::currentDateTime().toString("yyyy-MM-dd  HH:mm");
}

QStringList Backup::save(const std::vector<BackupItem>& items) {
    LoadBackupTimes(); // the disk may have been plugged in meanwhile
    QStringList failed;
    for (const BackupItem& item : items) {
        if (isReachable() && copyFile(dataFolder + item.file, pathOfCopy(item)) &&
            (item.file != kNameFile || saveNamedFile()))
            RecordBackupTime(item.file);
        else
            failed << item.file;
    }
    QStringList lines;
    for (int i = 0; i < times.size(); i++)
        lines << timedFiles[i] + ',' + times[i];
    if (failed.size() < std::ssize(items))
        kiv_WriteStringFile(backupFolder + kBackupTimesFile, lines, true);
    return failed;
}

bool Backup::saveNamedFile() const {
    const QString name = nameIn(dataFolder);
    QString path;
    return isListed(name) || !findInstalledFile(name, path) ||
           copyFile(path, backupFolder + placeInBackup(name));
}

// A backup from elsewhere writes only into the data folder, whatever path it names.
bool Backup::restoreNamedFile() const {
    const QString name = nameIn(backupFolder), file = placeInBackup(name);
    if (isListed(name) || !QFileInfo::exists(backupFolder + file))
        return copyFile(backupFolder + kNameFile, dataFolder + kNameFile);
    if (QString present;
        findInstalledFile(nameIn(dataFolder), present) && wouldEmpty(present, backupFolder + file))
        return false;
    if (name != file && name == nameIn(dataFolder) && copyFile(backupFolder + file, name))
        return true;
    return copyFile(backupFolder + file, dataFolder + file) &&
           writeDataFile(dataFolder + kNameFile, file.toUtf8() + '\n', false);
}

bool Backup::isListed(const QString& file) const {
    return std::ranges::any_of(categories, [&](const BackupCategory& category) {
        return std::ranges::find(category.items, file, &BackupItem::file) != category.items.end();
    });
}

bool Backup::wouldEmptyList(const BackupItem& item) const {
    // Without a line there, all parameters are the usual ones.
    const bool isList = item.file != "KivParaSet.dat";
    return isList && hasCopy(item) && wouldEmpty(dataFolder + item.file, pathOfCopy(item));
}

bool Backup::restore(const BackupItem& item) const {
    if (!hasCopy(item) || wouldEmptyList(item))
        return false;
    if (item.file == kNameFile)
        return restoreNamedFile();
    // The only ones that are of no use when the end is missing.
    if (CDatabase copy; item.file.endsWith(".mdb") && !OpenOdbcDatabase(pathOfCopy(item), copy))
        return false;
    if (!copyFile(pathOfCopy(item), dataFolder + item.file))
        return false;
    // A database's journal, left by a crash, would put pages of the replaced file into this one.
    QFile::remove(QFileInfo(nativePath(dataFolder + item.file)).canonicalFilePath() + "-journal");
    return true;
}

bool Backup::hasCopy(const BackupItem& item) const {
    QString found;
    return !backupFolder.isEmpty() && findInstalledFile(pathOfCopy(item), found);
}

QString Backup::timeOfCopy(const BackupItem& item) const {
    return hasCopy(item) ? times.value(timedFiles.indexOf(item.file)) : QString();
}
