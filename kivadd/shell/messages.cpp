#include "kivadd/shell/messages.h"

#include "platform/dialogs/messages.h"
#include "platform/editor/input.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/editor/prompts.h"
#include "platform/host/workbook.h"

void kiv_PressKeyToGoon() {
    QString answer;
    acedGetString("\n按<Return>鍵繼續...", answer);
}

bool askToDelete(const QString& loss) {
    return askYesNo((loss.isEmpty() ? QString() : loss + '\n') + "是否真要刪除?");
}

bool kiv_ToDeleteIt() { return askToDelete(); }

void kiv_CannotFindFile(const QString& file) { acedAlert("找不到文件 " + file); }

bool kiv_GetDwgFileName(const QString&, bool save, QString& path, const QString&) {
    return save ? chooseDrawingToSave(path) : chooseDrawingToOpen(path);
}

bool kiv_InvokeExcel(const QString& file, bool officeMessage) {
    QString path;
    const TemplateStandIn* standIn = standInFor(file);
    if (standIn)
        path = runStandIn(*standIn);
    else if (!findInstalledFile(file, path))
        return false;
    if (!path.isEmpty() && !openWithDesktop(path)) {
        const QString missing = officeMessage ? "請先安裝Office97以上版本Excel!" : "請先安裝Excel!";
        if (standIn)
            messageBox("報表已經存好：\n" + path + "\n\n要在這台電腦上打開它，" + missing, Buttons::Ok,
                       Icon::Information);
        else
            messageBox(missing + "\n文件在 " + path);
    }
    return !path.isEmpty();
}
