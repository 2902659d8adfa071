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

bool mayLoseChanges() { return !AcDbDatabase::working().isModified() || inputSource().mayLoseChanges(); }

void replaceDrawing(std::unique_ptr<AcDbDatabase> next) {
    announceDrawing(false);
    clearTemporaryVectors();
    resetUcs();
    const std::unique_ptr<AcDbDatabase> old = AcDbDatabase::replaceWorking(std::move(next));
    if (old)
        AcDbDatabase::working().onChanged = old->onChanged;
    inputSource().drawingReplaced();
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
    QString message;
    if (!AcDbDatabase::working().save(QFileInfo(nativePath(name)).absoluteFilePath(), &message))
        failCommand("\n" + message);
}

void saveAsCommand() {
    QString path = AcDbDatabase::working().fileName();
    if (isAnsweredByHand() ? !chooseFileToSave(path, kFilter, "dwg")
                           : acedGetString("\n圖形文件名稱:", path) != RTNORM)
        return;
    saveTo(withExtension(path));
}

void saveCommand() {
    const QString path = AcDbDatabase::working().fileName();
    path.isEmpty() ? saveAsCommand() : saveTo(path);
}

void quitCommand() {
    if (mayLoseChanges())
        inputSource().quit();
}

} // namespace

QString withExtension(const QString& name) {
    return QFileInfo(name).suffix().isEmpty() ? name + ".dwg" : name;
}

bool findDrawingFile(const QString& name, QString& path) {
    return acedFindFile(name, path) || acedFindFile(name + ".dwg", path) || acedFindFile(name + ".dxf", path);
}

bool openDrawing(const QString& name) {
    QString path, message;
    if (!findDrawingFile(name, path)) {
        failCommand("\n找不到文件 " + name);
        return false;
    }
    std::unique_ptr<AcDbDatabase> drawing = AcDbDatabase::read(path, &message);
    if (!drawing) {
        failCommand("\n" + message);
        return false;
    }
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
