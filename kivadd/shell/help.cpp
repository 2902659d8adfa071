#include "kivadd/shell/help.h"

#include "kivadd/shell/messages.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"

#include <QFileInfo>

// A help file is a folder of pages that carries its name without the extension. The desktop runs whatever it
// is given, so nothing that came with a drawing may get there.
static bool showPage(const QString& file, const QString& page) {
    for (const QString& folder : installedFolders()) {
        const QString book =
            QFileInfo(nativePath(folder + '/' + file.section('.', 0, 0))).canonicalFilePath();
        const QFileInfo found(nativePath(book + '/' + page));
        if (!book.isEmpty() && found.isFile() && found.canonicalFilePath().startsWith(book + '/'))
            return openWithDesktop(found.canonicalFilePath());
    }
    return false;
}

static QString pageOf(const QString& topic) {
    QStringList lines, parts;
    kiv_ReadStringFile("HtmFile.dat", lines, false, true);
    for (const QString& line : lines) {
        kiv_StringDivide(line, ',', parts);
        if (parts.size() == 2 && sameText(parts[0], topic))
            return parts[1];
    }
    return {};
}

static bool debugging = false;

bool kiv_IsKivDebug() { return debugging; }
void setKivDebug(bool on) { debugging = on; }

void kiv_KivOnlineHelp(const QString& topic) {
    if (debugging) {
        QString shown = topic;
        kiv_ShowEditDlg("a", "a", shown);
        return;
    }
    const QString file = "KivOnLine.chm", page = pageOf(topic);
    if (page.isEmpty())
        acedAlert("找不到對應幫助頁面!");
    else if (!showPage(file, page))
        acedAlert("找不到幫助文件" + file);
}

void kiv_ShowCHM(const QString& file) {
    if (!showPage(file, "index.htm") && !showPage(file, "index.html"))
        acedAlert("找不到文件 " + file);
}
