#pragma once

#include <QStringList>

#include <vector>

struct BackupItem {
    QString name; // as it is shown
    QString file; // below the data folder, and likewise below the backup folder
};
struct BackupCategory {
    QString name;
    std::vector<BackupItem> items;
};

// The data files that "KivBackUp.txt" lists, and their copies in a folder of the user's choice. A copy, in
// either direction, takes the place of the old file only once it is whole.
class Backup {
public:
    Backup();

    QString folder() const { return backupFolder; } // with a slash at its end; empty until one is chosen
    void setFolder(const QString& path);
    bool isReachable() const; // a folder that is gone isn't made again: its disk may not be plugged in

    QStringList save(const std::vector<BackupItem>& items); // gives the files that failed
    bool restore(const BackupItem& item) const;
    bool wouldEmptyList(const BackupItem& item) const; // so it isn't restored

    bool hasCopy(const BackupItem& item) const;
    QString pathOfCopy(const BackupItem& item) const { return backupFolder + item.file; }
    QString timeOfCopy(const BackupItem& item) const; // empty when it isn't known

    std::vector<BackupCategory> categories;

private:
    void LoadBackupList();
    void LoadBackupPath();
    void LoadBackupTimes();
    void RecordBackupTime(const QString& file);
    bool saveNamedFile() const;
    bool restoreNamedFile() const;
    bool isListed(const QString& file) const;

    QString dataFolder; // where the list lies
    QString backupFolder;
    QStringList timedFiles, times; // pairwise
};
