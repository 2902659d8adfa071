#include "kivadd/model/board/board_api.h"

#include "kivadd/shell/drawing/drawing_settings.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/text_files.h"
#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/editor/input.h"
#include "platform/editor/paths.h"
#include "platform/editor/variables.h"

namespace {

const RecordFile kRegister{.name = "KivDocument.dat", .mayBeEmpty = true};

// A drawing without a name gets one first: the register finds documents by it. Empty when the user gives
// none.
QString nameOfDrawing() {
    QString name, folder, path;
    bool saved = false;
    kiv_GetCurrentDwgName(name, folder, saved);
    if (saved)
        return folder + acedGetVar("DWGNAME").toString(); // with the extension that the file has
    messageBox("當前圖形還未存盤命名,請存盤! 否則無法進行文檔管理");
    return kiv_GetDwgFileName("選擇當前圖形存盤的位置", true, path) &&
                   saveDrawing(AcDbDatabase::working(), path)
               ? path
               : QString();
}

} // namespace

bool kiv_WriteDocument(const QString& kind, bool ask, const QString& title, const QString& extension,
                       QString& path) {
    QString document = path;
    if (ask) { // beside the drawing
        QString name;
        bool saved = false;
        kiv_GetCurrentDwgName(name, document, saved);
    }
    if (ask && !chooseFileToSave(document, QStringLiteral("(*.%1)").arg(extension), extension, title))
        return false;
    if (document.isEmpty())
        return false;
    path = ask ? fullPath(document) : document;
    const QString drawing = nameOfDrawing();
    if (drawing.isEmpty())
        return false;

    const WritingTurn turn;
    QStringList lines = kRegister.read();
    lines << QStringList{drawing.toUpper(), kind, path}.join(',');
    kRegister.write(lines); // a failure is said, and keeps no document from its place
    return true;
}

void unregisterDocument(const QString& path) {
    const WritingTurn turn;
    QStringList lines = kRegister.read();
    for (qsizetype line = lines.size() - 1; line >= 0; --line) {
        if (lines[line].endsWith(',' + path)) {
            lines.removeAt(line);
            kRegister.write(lines);
            return;
        }
    }
}

bool kiv_AddLineToFile(const QString& file, const QString& line) {
    QStringList lines;
    QString path;
    if (!kiv_ReadStringFile(file, lines, false, true) && findInstalledFile(file, path))
        return false; // it is there, and not to be written over
    lines.prepend(line);
    return kiv_WriteStringFile(file, lines, true, LineEnd::CrLf);
}
