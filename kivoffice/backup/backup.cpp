#include "kivoffice/backup/backup.h"

#include "kivadd/shell/messages.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/file_bytes.h"
#include "platform/spare_copy.h"
#include "platform/sql/record_set.h"

#include <QDateTime>
#include <QDir>
#include <QRegularExpression>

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

bool writeFile(const QString& file, const QByteArray& bytes) {
    const QString target = nativePath(file);
    return QDir().mkpath(QFileInfo(target).path()) && writeDataFile(target, bytes, false);
}

bool copyFile(const QString& from, const QString& to) {
    const std::optional<QByteArray> bytes = bytesOfFile(nativePath(from));
    return bytes && writeFile(to, *bytes);
}

// What is replaced stays beside it. Not as ".bak": that of the kitchens changes whenever they are saved.
bool replaceFile(const QString& file, const std::optional<QByteArray>& bytes, QStringList& kept) {
    QString present, copy;
    if (!bytes)
        return false;
    const std::optional<QByteArray> old =
        findInstalledFile(file, present) ? bytesOfFile(present) : std::nullopt;
    const bool isLost = old && !old->isEmpty() && *old != *bytes;
    if (isLost && !keepSpareCopy(present, copy, ".old"))
        return false;
    const bool isWritten = writeFile(file, *bytes);
    if (isLost && isWritten)
        kept << copy;
    else if (isLost)
        QFile::remove(copy);
    return isWritten;
}

// Settings, codes and the last product's number are in an empty database, too.
bool hasItems(const QString& file) {
    static const QRegularExpression others("^(Hw.*|Explode|Addition|MaxNum|sqlite_.*)$");
    CDatabase database;
    return QFileInfo(file).size() > 0 && OpenOdbcDatabase(file, database) &&
           std::ranges::any_of(database.tables(), [&](const QString& table) {
               return !table.contains(others) &&
                      !CDBRecordset(database, "SELECT 1 FROM " + sqlName(table) + " LIMIT 1").IsEOF();
           });
}

// A list without records may have a header and the counts of nothing.
bool holdsRecords(const QString& file) {
    if (file.endsWith(".mdb"))
        return hasItems(nativePath(file));
    const QByteArray content = bytesOfFile(nativePath(file)).value_or(QByteArray()).trimmed();
    // The archives that begin with a name hold kitchens and units: a single one takes more than this.
    constexpr int kLargestEmptyArchive = 256;
    if (content.startsWith("\xFF\xFE\xFF"))
        return content.size() > kLargestEmptyArchive;
    const bool isHeader = content.contains("DataVersion") && !content.contains('\n');
    const QByteArray nothing("0\0\r\n", 4);
    return !isHeader && std::ranges::any_of(content, [&](char sign) { return !nothing.contains(sign); });
}

// Some lists are empty when the program is new, and a stick that is pulled out too early empties its files.
bool wouldEmpty(const QString& file, const QString& copy) {
    return !holdsRecords(copy) && holdsRecords(file);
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
Restoring Backup::restoreNamedFile(QStringList& kept) const {
    const auto outcome = [](bool done) { return done ? Restoring::Done : Restoring::Failed; };
    const QString name = nameIn(backupFolder), file = placeInBackup(name);
    if (isListed(name) || !QFileInfo::exists(backupFolder + file))
        return outcome(replaceFile(dataFolder + kNameFile, bytesOfFile(backupFolder + kNameFile), kept));
    if (QString present;
        findInstalledFile(nameIn(dataFolder), present) && wouldEmpty(present, backupFolder + file))
        return Restoring::Useless;
    const std::optional<QByteArray> materials = bytesOfFile(backupFolder + file);
    if (name != file && name == nameIn(dataFolder) && replaceFile(name, materials, kept))
        return Restoring::Done;
    return outcome(replaceFile(dataFolder + file, materials, kept) &&
                   replaceFile(dataFolder + kNameFile, file.toUtf8() + '\n', kept));
}

bool Backup::isListed(const QString& file) const {
    return std::ranges::any_of(categories, [&](const BackupCategory& category) {
        return std::ranges::find(category.items, file, &BackupItem::file) != category.items.end();
    });
}

Restoring Backup::restore(const BackupItem& item, QStringList& kept) const {
    const QString file = dataFolder + item.file, backup = pathOfCopy(item);
    if (!hasCopy(item))
        return Restoring::Failed;
    // Without a line there, all parameters are the usual ones.
    if (item.file != "KivParaSet.dat" && wouldEmpty(file, backup))
        return Restoring::Useless;
    if (item.file == kNameFile)
        return restoreNamedFile(kept);
    // The only ones that are of no use when the end is missing.
    if (CDatabase copy; item.file.endsWith(".mdb") && !OpenOdbcDatabase(backup, copy))
        return Restoring::Failed;
    if (!replaceFile(file, bytesOfFile(nativePath(backup)), kept))
        return Restoring::Failed;
    // A database's journal, left by a crash, would put pages of the replaced file into this one.
    QFile::remove(QFileInfo(nativePath(file)).canonicalFilePath() + "-journal");
    return Restoring::Done;
}

bool Backup::hasCopy(const BackupItem& item) const {
    QString found;
    return !backupFolder.isEmpty() && findInstalledFile(pathOfCopy(item), found);
}

QString Backup::timeOfCopy(const BackupItem& item) const {
    return hasCopy(item) ? times.value(timedFiles.indexOf(item.file)) : QString();
}
