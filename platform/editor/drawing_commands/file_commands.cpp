#include "platform/dialogs/messages.h"
#include "platform/drawing/database.h"
#include "platform/editor/answers.h"
#include "platform/editor/drawing_commands/drawing_commands.h"
#include "platform/editor/modules.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/editor/ucs.h"

#include <QFileInfo>

namespace {

const char kFilter[] = "圖形 (*.dwg *.dxf);;所有文件 (*)";

bool mayLoseChanges() {
    return !inputSource() || !AcDbDatabase::working().isModified() || inputSource()->mayLoseChanges();
}

void replaceDrawing(std::unique_ptr<AcDbDatabase> next) {
    announceDrawing(false);
    clearTemporaryVectors();
    resetUcs();
    const std::unique_ptr<AcDbDatabase> old = AcDbDatabase::replaceWorking(std::move(next));
    if (old)
        AcDbDatabase::working().onChanged = old->onChanged;
    if (inputSource())
        inputSource()->drawingReplaced();
    announceDrawing(true);
}

void newDrawing() {
    if (mayLoseChanges())
        replaceDrawing(std::make_unique<AcDbDatabase>());
}

void openCommand() {
    QString path;
    if (!mayLoseChanges())
        return;
    if (isAnsweredByHand() ? chooseFileToOpen(path, kFilter)
                           : acedGetString("\n圖形文件名稱:", path) == RTNORM)
        openDrawing(path);
}

void saveTo(const QString& name) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    const QString path = QFileInfo(nativePath(name)).absoluteFilePath();
    QString message;
    if (drawing.save(path, &message))
        drawing.setFileName(path);
    else
        failCommand("\n無法儲存 " + name + ":" + message);
}

void saveAsCommand() {
    QString path = AcDbDatabase::working().fileName();
    if (isAnsweredByHand() ? !chooseFileToSave(path, kFilter, "dwg")
                           : acedGetString("\n圖形文件名稱:", path) != RTNORM)
        return;
    saveTo(QFileInfo(path).suffix().isEmpty() ? path + ".dwg" : path);
}

void saveCommand() {
    const QString path = AcDbDatabase::working().fileName();
    path.isEmpty() ? saveAsCommand() : saveTo(path);
}

void quitCommand() {
    if (inputSource() && mayLoseChanges())
        inputSource()->quit();
}

} // namespace

bool openDrawing(const QString& name) {
    QString path, message;
    if (!acedFindFile(name, path)) {
        failCommand("\n找不到文件 " + name);
        return false;
    }
    std::unique_ptr<AcDbDatabase> drawing = AcDbDatabase::read(path, &message);
    if (!drawing) {
        failCommand("\n無法讀取 " + name + ":" + message);
        return false;
    }
    drawing->setFileName(path);
    replaceDrawing(std::move(drawing));
    return true;
}

std::vector<Command> fileCommands() {
    return {{{}, "NEW", newDrawing},
            {{}, "OPEN", openCommand},
            {{}, "SAVE", saveCommand},
            {{}, "SAVEAS", saveAsCommand},
            {{}, "QUIT", quitCommand}};
}
