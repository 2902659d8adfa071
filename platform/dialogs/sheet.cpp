/*
 * Shows several dialogs as pages of one window, either under a tab bar with OK and Cancel or in
 * sequence with Back, Next and Finish. The tab bar and the page stack each have an index; the
 * stack's counts as the active page, and setActivePage brings both into line. A page can refuse to
 * be left by a tab, Next, Finish or OK, but Back does not ask it.
 */
#include "platform/dialogs/dialog_window.h"
#include "platform/dialogs/scripted_dialogs.h"

#include <QPushButton>
#include <QStackedWidget>

#include <algorithm>

namespace {

constexpr const char* kPages = "pages";
constexpr int kBack = 12323, kNext = 12324;

// The keyboard begins on the page, not on its tab or on Next.
void focusOn(const Dialog& page) {
    if (QWidget* control = DialogWindow::of(page).firstControl())
        control->setFocus(Qt::TabFocusReason);
}

} // namespace

Sheet::Sheet(const QString& title, Kind kind) : Dialog(0, title), kind(kind) {
    const Control bar = tabs(kSheetTabs, {}).onChange([this] {
        // The tab bar already stands on the new tab here, while the stack still shows the old
        // page. If that page refuses, setActivePage(before) puts the tab back.
        const int wanted = index(kSheetTabs), before = activePage();
        if (wanted != before)
            setActivePage(leave(before) ? wanted : before);
    });
    const Control stack = pages(kPages, {});
    static_cast<QStackedWidget*>(stack.node->widget)->setFrameShape(QFrame::StyledPanel);
    column(bar, stack);
    if (kind == Tabs) {
        buttons(ok("確定"), cancel("取消"));
        return;
    }
    setVisible(kSheetTabs, false);
    buttons(button(kBack, "< 上一步(&B)", [this] { setActivePage(activePage() - 1); }).name("Back"),
            button(kNext, "下一步(&N) >",
                   [this] {
                       const int page = activePage();
                       if (leave(page) && page == activePage()) // unless the page chose another one itself
                           setActivePage(page + 1);
                   })
                .name("Next"),
            button(FINISH, "完成",
                   [this] {
                       if (leave(activePage()))
                           endDialog(FINISH);
                   })
                .name("Finish"),
            cancel("取消"));
}

void Sheet::addPage(Dialog& page) {
    const Quiet quiet(d->find(kSheetTabs));
    addRow(kSheetTabs, DialogWindow::of(page).title);
    d->addPage(d->find(kPages), page);
}

int Sheet::activePage() const { return index(kPages); }

void Sheet::setActivePage(int page) {
    // Until the sheet is open the page is also remembered, so that onInit can begin with it.
    if (!isOpen())
        first = page;
    const int before = activePage();
    setIndex(kSheetTabs, page);
    setIndex(kPages, page);
    showButtons();
    if (!isOpen() || activePage() == before)
        return;
    const Dialog& front = *d->find(kPages)->pages[activePage()];
    if (kind == Wizard)
        focusOn(front);
    photograph(*window(), front.className());
}

void Sheet::onInit() {
    setActivePage(first);
    // Needed here because setActivePage moves the focus only in an open wizard whose page has
    // changed.
    focusOn(*d->find(kPages)->pages[first]);
}

void Sheet::onOk() {
    if (kind == Wizard) // Enter goes on or finishes, whichever comes next
        return static_cast<QPushButton*>(widget(isVisible(FINISH) ? int(FINISH) : kNext))->click();
    const std::vector<Dialog*>& all = d->find(kPages)->pages;
    // Pages that were never entered are not asked. The first one that refuses comes to the front,
    // and the sheet stays open.
    for (int page = 0; page < int(all.size()); page++)
        if (DialogWindow::of(*all[page]).entered && !leave(page))
            return setActivePage(page);
    endDialog(OK);
}

bool Sheet::hasUnsaved() const {
    const auto hasInput = [](const Dialog* page) { return DialogWindow::of(*page).hasInput; };
    return std::ranges::any_of(d->find(kPages)->pages, hasInput);
}

bool Sheet::leave(int page) { return d->find(kPages)->pages[page]->onLeave(); }

void Sheet::showButtons() {
    if (kind == Tabs)
        return;
    const std::vector<Dialog*>& all = d->find(kPages)->pages;
    const int page = activePage();
    // With three pages, page 2 gives 2 + 1 == 3, so Finish takes the place of Next and becomes the
    // default button.
    const bool last = page + 1 == int(all.size());
    enable(kBack, page > 0);
    setVisible(kNext, !last);
    setVisible(FINISH, last);
    static_cast<QPushButton*>(widget(last ? int(FINISH) : kNext))->setDefault(true);
    setTitle(DialogWindow::of(*all[page]).title);
}
