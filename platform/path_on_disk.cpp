/*
 * Matches a path to the disk regardless of capitals, walking down it part by part and comparing
 * each with the entries of the folder reached so far.
 */
#include "platform/path_on_disk.h"

#include "platform/text_encoding.h"

#include <QDir>
#include <QFileInfo>

// The entry of the folder with this name, whatever its capitals. Empty when there is none.
static QString findEntry(const QString& folder, const QString& name) {
    // The exact spelling wins over entries that differ only in capitals, and spares listing the
    // folder.
    if (QFileInfo::exists(folder + name))
        return name;
    const QStringList entries =
        QDir(folder).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
    for (const QString& entry : entries) {
        if (sameText(entry, name))
            return entry;
    }
    return {};
}

// The folder must be empty or end with a slash, since the parts are appended to it directly.
QString pathOnDisk(QString folder, const QString& name) {
    const QStringList parts = name.split(QLatin1Char('/'), Qt::SkipEmptyParts);
    bool exists = true;
    for (qsizetype i = 0; i < parts.size(); ++i) {
        // Below a missing part nothing is looked up any more.
        const QString found = exists ? findEntry(folder, parts[i]) : QString();
        exists = !found.isEmpty();
        folder += exists ? found : parts[i];
        if (i + 1 < parts.size())
            folder += QLatin1Char('/');
    }
    return folder;
}
