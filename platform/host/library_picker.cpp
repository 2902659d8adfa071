#include "platform/dialogs/dialog.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/host/drawing_preview.h"
#include "platform/host/host.h"

#include <QDir>
#include <QFileInfo>

namespace {

class LibraryDialog : public Dialog {
public:
    QString chosen;

    LibraryDialog(const QString& folder, const QStringList& names)
        : Dialog(0, QFileInfo(folder).fileName()), folder(folder) {
        row(list(1001, chosen, names)
                .lines(14)
                .width(180)
                .onChange([this] { showDrawing(); })
                .onDoubleClick([this] { onOk(); }),
            picture(1002, 300, 300).onPaint([this](QPainter& painter, QSize size) {
                preview.paint(painter, size);
            }));
        buttons(ok(), cancel());
        chosen = names.value(0);
    }

    void onInit() override { showDrawing(); }

private:
    void showDrawing() {
        preview = DrawingPreview(folder + QLatin1Char('/') + text(1001));
        repaint(1002);
    }

    QString folder;
    DrawingPreview preview;
};

} // namespace

void reportNoDrawingsIn(const QString& folder) {
    acutPrintf(QString("\n圖庫「%1」裏沒有圖形。").arg(folder));
}

bool ZQ_SelectLibrary(const QString& folderId, QString& item) {
    const QDir folder(installRoot() + QLatin1Char('/') + folderId);
    const QStringList names = folder.entryList({"*.dwg"}, QDir::Files, QDir::Name);
    if (names.isEmpty())
        reportNoDrawingsIn(folder.dirName());
    LibraryDialog dialog(folder.path(), names);
    if (names.isEmpty() || dialog.exec() != Dialog::OK || dialog.chosen.isEmpty())
        return false;
    item = folderId + QLatin1Char('/') + dialog.chosen;
    return true;
}
