/*
 * Finds the help page for a topic or a running command and shows it, or opens a whole book. In
 * debug mode the topic is displayed and no page is looked up.
 */
#include "kivadd/shell/help.h"

#include "kivadd/shell/help_window.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/input.h"
#include "platform/editor/output.h"

static bool debugging = false;

bool kiv_IsKivDebug() { return debugging; }
void setKivDebug(bool on) { debugging = on; }

static const QString kBook = "KivOnLine.chm", kUsersBook = "KivBook.chm";

static bool showTopic(QString topic) {
    if (debugging)
        kiv_ShowEditDlg("a", "a", topic);
    return debugging;
}

void kiv_KivOnlineHelp(const QString& topic) {
    if (showTopic(topic))
        return;
    const HelpPages pages(kBook);
    const QString page = pages.pageOf(topic);
    // The alert tells a topic that is listed but has no page file from one that isn't listed.
    if (!page.isEmpty())
        showHelp(pages, page);
    else
        acedAlert(pages.isTopic(topic) ? "找不到幫助文件" + kBook : "找不到對應幫助頁面!");
}

void helpOnWhatIsDone(QStringList topics) {
    // Added last, so the caller's topics win; it also makes sure that front() exists when the list
    // came empty.
    topics << runningCommand();
    if (showTopic(topics.front()))
        return;
    const HelpPages pages(kBook);
    for (const QString& topic : topics)
        if (const QString page = pages.pageOf(topic); !page.isEmpty())
            return showHelp(pages, page);
    kiv_ShowCHM(kUsersBook);
}

void kiv_ShowCHM(const QString& file) {
    HelpPages pages(file);
    // Only the user's book falls back on the other one; a different missing file leads to the
    // alert.
    if (pages.contents().isEmpty() && sameText(file, kUsersBook))
        pages = HelpPages(kBook); // one text serves both
    if (pages.contents().isEmpty())
        acedAlert("找不到文件 " + file);
    else
        showHelp(pages, pages.contents());
}
