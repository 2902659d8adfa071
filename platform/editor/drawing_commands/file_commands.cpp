#include "platform/dialogs/messages.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"
#include "platform/drawing/foreign_entity.h"
#include "platform/drawing/part_hooks.h"
#include "platform/editor/answers.h"
#include "platform/editor/drawing_commands/drawing_commands.h"
#include "platform/editor/input.h"
#include "platform/editor/modules.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/editor/ucs.h"
#include "platform/editor/variables.h"
#include "platform/editor/warnings.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

#include <unordered_set>

namespace {

const char kFilter[] = "圖形 (*.dxf *.dwg);;所有文件 (*)";

bool mayLoseChanges() { return !AcDbDatabase::working().isModified() || inputSource().mayLoseChanges(); }

struct NotShown {
    QStringList kinds, hollowKinds, drawings; // an entry for each foreign entity and external drawing
    bool hasThickLines = false;
};

// Of model space and of the blocks that it shows.
NotShown notShownOf(const AcDbDatabase& drawing) {
    NotShown found;
    AcDbObjectIdArray entities = drawing.entities();
    std::unordered_set<AcDbObjectId> blocks;
    for (size_t i = 0; i < entities.size(); ++i) {
        if (const AcDbObjectPointer<AcDbForeignEntity> foreign(entities[i]); foreign)
            (foreign->isHollow() ? found.hollowKinds : found.kinds) << foreign->type;
        if (const AcDbObjectPointer<AcDbPolyline> line(entities[i]); line)
            found.hasThickLines |= line->width > 0;
        const AcDbObjectPointer<AcDbBlockReference> reference(entities[i]);
        if (!reference || !blocks.insert(reference->block).second)
            continue;
        if (const AcDbObjectPointer<AcDbBlockTableRecord> block(reference->block); block) {
            if (block->external.isAttached())
                found.drawings << block->external.file;
            std::ranges::copy(block->entities(), std::back_inserter(entities));
        }
    }
    return found;
}

void tellNotShown(const char* things, QStringList names, const char* fate = "仍會保留") {
    const qsizetype count = names.size();
    names.removeDuplicates();
    if (count > 0)
        acutPrintf(QString("\n圖中有 %1 個%2不能顯示 (%3),保存時%4。")
                       .arg(count)
                       .arg(things, names.join(", "), fate));
}

void tellThickLines(const AcDbDatabase& drawing) {
    int count = 0;
    double thickest = 0;
    const auto look = [&](const AcDbEntity& shown, const AcGeMatrix3d& place, const AcDbObjectIdArray&) {
        if (!shown.isKindOf(AcDbPolyline::GetThisClass()))
            return;
        const double width = static_cast<const AcDbPolyline&>(shown).widthAt(place);
        count += width > 0;
        thickest = std::max(thickest, width);
    };
    for (AcDbObjectId id : drawing.entities())
        forEachShown(*AcDbObjectPointer<AcDbEntity>(id), look);
    if (count > 0)
        acutPrintf(QString("\n圖中有 %1 條粗線只顯示中線 (最粗 %2)。").arg(count).arg(thickest));
}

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
    if (isAnsweredByHand() ? chooseDrawingToOpen(path) : acedGetString("\n圖形文件名稱:", path) == RTNORM)
        openDrawing(path);
}

void saveAsCommand() {
    QString path;
    if (isAnsweredByHand() ? !chooseDrawingToSave(path) : acedGetString("\n圖形文件名稱:", path) != RTNORM)
        return;
    saveDrawing(drawing(), withExtension(path));
}

void saveCommand() {
    const QString path = AcDbDatabase::working().fileName();
    if (path.isEmpty())
        saveAsCommand();
    else
        saveDrawing(drawing(), path);
}

void quitCommand() {
    if (mayLoseChanges())
        inputSource().quit();
}

} // namespace

// A line in the history is easily missed, and nobody reads along while a script runs.
bool failWithFile(const QString& message) {
    reportFault("\n" + message);
    if (isAnsweredByHand())
        messageBox(message, Buttons::Ok, Icon::Stop);
    return false;
}

bool chooseDrawingToOpen(QString& path, const QString& title) {
    return chooseFileToOpen(path, kFilter, title);
}

// Other programs tell the format by ".dxf". What a library knows by its name keeps that.
bool chooseDrawingToSave(QString& path, const QString& title) {
    static const QRegularExpression extension("\\.(dwg|dxf)$", QRegularExpression::CaseInsensitiveOption);
    const QString folder = acedGetVar("DWGPREFIX").toString();
    QString name = path.isEmpty() ? acedGetVar("DWGNAME").toString() : path;
    if (!folder.startsWith(installRoot() + '/'))
        name = name.remove(extension) + ".dxf";
    QString chosen = QDir(folder).filePath(name);
    if (!chooseFileToSave(chosen, kFilter, "dxf", title))
        return false;
    path = chosen;
    return true;
}

QString withExtension(const QString& name) {
    return QFileInfo(name).suffix().isEmpty() ? name + ".dwg" : name;
}

bool findDrawingFile(const QString& name, QString& path) {
    return acedFindFile(name, path) || acedFindFile(name + ".dwg", path);
}

bool openDrawing(const QString& name) {
    QString path, message;
    if (!findDrawingFile(name, path))
        return failWithFile("找不到文件 " + name);
    std::optional<ProgressMeter> meter(std::in_place, "正在開啟圖形，請稍候", 2);
    std::unique_ptr<AcDbDatabase> drawing = AcDbDatabase::read(path, &message);
    if (!drawing) {
        meter.reset();
        return failWithFile(message);
    }
    meter->step();
    replaceDrawing(std::move(drawing));
    meter.reset();
    tellAboutFile(AcDbDatabase::working(), message);
    return true;
}

bool saveDrawing(AcDbDatabase& drawing, const QString& name) {
    const QString path = fullPath(name);
    if (drawing.isFileChangedElsewhere() && QFileInfo(path) == QFileInfo(drawing.fileName()) &&
        !askYesNo("「" + path + "」開啟後在別處保存過。\n仍要保存嗎?現有的文件會保留為 .bak。"))
        return false;
    QString message;
    std::optional<ProgressMeter> meter(std::in_place, "正在保存圖形，請稍候", 1);
    const bool isSaved = drawing.save(path, &message);
    meter.reset();
    if (!isSaved)
        return failWithFile(message);
    if (!message.isEmpty())
        tell("\n" + message);
    if (drawing.onChanged)
        drawing.onChanged({}); // its name and whether it is saved, in the middle of a command too
    return true;
}

void tellAboutFile(const AcDbDatabase& read, const QString& warning) {
    if (!warning.isEmpty())
        tell("\n" + warning);
    const auto [kinds, hollowKinds, drawings, hasThickLines] = notShownOf(read);
    tellNotShown("物體", kinds);
    tellNotShown("實體", hollowKinds, "會丟失其內容,請保留原文件");
    tellNotShown("外部參照", drawings);
    if (hasThickLines)
        tellThickLines(read);
    const auto check = partHooks().findings;
    if (const QString findings = check ? check(read) : QString(); !findings.isEmpty()) {
        warnOnce(findings); // a file that is inserted may be read again and again
        inputSource().workFailed();
    }
}

std::vector<Command> fileCommands() {
    return {{{}, "NEW", newDrawing},
            {{}, "OPEN", openCommand},
            {{}, "SAVE", saveCommand},
            {{}, "SAVEAS", saveAsCommand},
            {{}, "QUIT", quitCommand}};
}
