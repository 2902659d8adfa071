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

enum class Restoring {
    Done,
    Failed,
    Useless, // the copy is empty or can't be read, and the present list holds something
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
    // What it replaces stays beside it, unless both are the same; `kept` gets the name of that file.
    Restoring restore(const BackupItem& item, QStringList& kept) const;

    bool hasCopy(const BackupItem& item) const;
    QString pathOfCopy(const BackupItem& item) const { return backupFolder + item.file; }
    QString timeOfCopy(const BackupItem& item) const; // empty when it isn't known

    std::vector<BackupCategory> categories;
    QString dataFolder; // where the list lies

private:
    void LoadBackupList();
    void LoadBackupPath();
    void LoadBackupTimes();
    void RecordBackupTime(const QString& file);
    bool saveNamedFile() const;
    Restoring restoreNamedFile(QStringList& kept) const;
    bool isListed(const QString& file) const;

    QString backupFolder;
    QStringList timedFiles, times; // pairwise
};
