#include "platform/dialogs/dialog.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/host/drawing_preview.h"
#include "platform/host/host.h"

#include <QDir>
#include <QDirIterator>

namespace {

// Folders are named as ZQ_GetFolderId names them.
const QString kLibraries = "LIB/";

QStringList filesOfFolder(const QString& folderId, const QString& pattern) {
    return QDir(installRoot() + '/' + folderId).entryList({pattern}, QDir::Files, QDir::Name);
}

// The installed ones are called ".dwg", those that a user has saved ".dxf". They are known without that, so
// of two that differ in nothing else only the first can be had.
QStringList drawingsOfFolder(const QString& folderId) {
    QStringList names = filesOfFolder(folderId, "*.dwg");
    for (const QString& name : filesOfFolder(folderId, "*.dxf")) {
        if (!names.contains(QFileInfo(name).completeBaseName() + ".dwg", Qt::CaseInsensitive))
            names << name;
    }
    return names;
}

// Those with pictures come first: they hold furniture, and the others cutters and profiles.
QStringList foldersWithDrawings() {
    const QDir root(installRoot());
    QStringList folders;
    QDirIterator below(root.filePath(kLibraries), QDir::Dirs | QDir::NoDotAndDotDot,
                       QDirIterator::Subdirectories | QDirIterator::FollowSymlinks);
    while (below.hasNext()) {
        if (const QString folder = root.relativeFilePath(below.next()); !drawingsOfFolder(folder).isEmpty())
            folders << folder;
    }
    folders.sort();
    std::stable_partition(folders.begin(), folders.end(),
                          [](const QString& folder) { return !filesOfFolder(folder, "*.jpg").isEmpty(); });
    return folders;
}

class LibraryDialog : public Dialog {
public:
    // Begins at the proposed item, if that is in one of the folders.
    LibraryDialog(const QString& title, const QStringList& folders, const QString& proposal,
                  const QString& helpTopic = {})
        : Dialog(0, title), folders(folders), proposal(proposal) {
        QStringList titles;
        for (const QString& folder : folders)
            titles << folder.mid(kLibraries.size()).replace('/', '\\');
        if (folders.size() > 1)
            row(label("目錄(&F):"), choice(kFolders, folder, titles).onChange([this] { showFolder(); }));
        columns(list(kDrawings)
                    .name("圖形")
                    .lines(14)
                    .width(180)
                    .onChange([this] { showDrawing(); })
                    .onDoubleClick([this] { onOk(); }),
                picture(kPreview, 300, 300).onPaint([this](QPainter& painter, QSize size) {
                    preview.paint(painter, size);
                }));
        if (helpTopic.isEmpty())
            buttons(ok(), cancel());
        else
            buttons(ok(), cancel(), help(helpTopic));
        folder = std::max(0, int(folders.indexOf(proposal.section('/', 0, -2))));
    }

    bool pick(QString& item) {
        if (exec() != OK || chosen.isEmpty())
            return false;
        item = chosen;
        return true;
    }

    void onInit() override { showFolder(); }

private:
    enum { kDrawings = 1001, kPreview, kFolders };

    void showFolder() {
        updateData();
        const QStringList names = drawingsOfFolder(folders[folder]);
        setRows(kDrawings, names);
        setIndex(kDrawings, std::max(0, int(names.indexOf(proposal.section('/', -1)))));
        showDrawing();
    }

    void showDrawing() {
        chosen = index(kDrawings) < 0 ? QString() : folders[folder] + '/' + text(kDrawings);
        preview = DrawingPreview(installRoot() + '/' + chosen);
        repaint(kPreview);
    }

    const QStringList folders;
    const QString proposal;
    int folder = 0;
    QString chosen;
    DrawingPreview preview;
};

} // namespace

void reportNoDrawingsIn(const QString& folder) {
    reportFault(QString("\n圖庫「%1」裏沒有圖形。").arg(folder));
}

bool ZQ_SelectLibrary(const QString& folderId, QString& item, const QString& helpTopic) {
    const QString title = folderId.section('/', -1);
    if (drawingsOfFolder(folderId).isEmpty()) {
        reportNoDrawingsIn(title);
        return false;
    }
    return LibraryDialog(title, {folderId}, {}, helpTopic).pick(item);
}

bool selectFromAnyLibrary(QString& item) {
    static QString last;
    const QStringList folders = foldersWithDrawings();
    if (folders.isEmpty()) {
        reportNoDrawingsIn("LIB");
        return false;
    }
    if (!LibraryDialog("圖庫", folders, last).pick(item))
        return false;
    last = item;
    return true;
}
