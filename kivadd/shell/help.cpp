#include "kivadd/shell/help.h"

#include "kivadd/shell/help_window.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/output.h"

// A map that the user has changed may still have lines of an earlier release, whose pages are gone.
static QStringList pagesOf(const QString& topic) {
    QStringList lines, parts, pages;
    kiv_ReadStringFile("HtmFile.dat", lines, false, true);
    for (const QString& line : lines) {
        kiv_StringDivide(line, ',', parts);
        if (parts.size() == 2 && sameText(parts[0], topic))
            pages << parts[1];
    }
    return pages;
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
    const QString file = "KivOnLine.chm";
    const QStringList mapped = pagesOf(topic);
    const HelpPages pages(file);
    for (const QString& page : mapped)
        if (!pages.find(page).isEmpty())
            return showHelp(pages, page);
    acedAlert(mapped.empty() ? "找不到對應幫助頁面!" : "找不到幫助文件" + file);
}

void kiv_ShowCHM(const QString& file) {
    HelpPages pages(file);
    if (pages.contents().isEmpty() && sameText(file, "KivBook.chm"))
        pages = HelpPages("KivOnLine.chm"); // one text serves both
    if (pages.contents().isEmpty())
        acedAlert("找不到文件 " + file);
    else
        showHelp(pages, pages.contents());
}
