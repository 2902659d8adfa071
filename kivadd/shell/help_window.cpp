#include "kivadd/shell/help_window.h"

#include "kivadd/shell/help_search.h"
#include "kivadd/shell/settings_store.h"
#include "platform/dialogs/dialog_window.h"
#include "platform/dialogs/screen_fit.h"
#include "platform/dialogs/scripted_dialogs.h"
#include "platform/editor/commands.h"
#include "platform/editor/input.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QScreen>
#include <QShortcut>
#include <QSplitter>
#include <QTextBlock>
#include <QTextBrowser>
#include <QToolBar>
#include <QVBoxLayout>
#include <QWindow>

#include <array>

namespace {

// Pages have addresses such as help:/pictures/x.png, so that no link leads out of the help file.
QUrl addressOf(const QString& page) { return QUrl("help:/" + QString(page).replace('\\', '/')); }
QString pageAt(const QUrl& address) { return address.path().mid(1); }

struct Link {
    QTextCursor text;
    QString page;
};

class PageView : public QTextBrowser {
public:
    explicit PageView(QWidget* parent) : QTextBrowser(parent) {
        setOpenLinks(false);
        setPalette(QPalette(Qt::white)); // the pages' own colours are made for paper
        setFrameShape(QFrame::NoFrame);
        document()->setDocumentMargin(12);
        document()->setIndentWidth(20);
    }

    void open(const QString& page) {
        const QUrl address = addressOf(page);
        if (source() == address) // but it may show something else, or be that of another help file
            reload();
        setSource(address);
    }

    std::vector<Link> links() const {
        std::vector<Link> found;
        for (QTextBlock block = document()->begin(); block.isValid(); block = block.next()) {
            for (auto part = block.begin(); !part.atEnd(); ++part) {
                const QTextFragment fragment = part.fragment();
                const QString target = fragment.charFormat().anchorHref();
                if (target.isEmpty())
                    continue;
                QTextCursor text(block);
                text.setPosition(fragment.position());
                text.setPosition(fragment.position() + fragment.length(), QTextCursor::KeepAnchor);
                found.push_back({text, pageAt(source().resolved(target))});
            }
        }
        return found;
    }

    std::vector<QTextCursor> places(const HelpSearch& search) const {
        std::vector<QTextCursor> found;
        for (QTextBlock block = document()->begin(); block.isValid(); block = block.next())
            for (const auto [begin, end] : search.places(block.text())) {
                found.emplace_back(block);
                found.back().setPosition(block.position() + begin);
                found.back().setPosition(block.position() + end, QTextCursor::KeepAnchor);
            }
        return found;
    }

    // The line with the place that the address names.
    std::vector<QTextCursor> place(const QUrl& address) const {
        for (QTextBlock block = document()->begin(); block.isValid(); block = block.next())
            for (auto part = block.begin(); !part.atEnd(); ++part)
                if (part.fragment().charFormat().anchorNames().contains(address.fragment())) {
                    QTextCursor line(block);
                    line.movePosition(QTextCursor::EndOfBlock, QTextCursor::KeepAnchor);
                    return {line};
                }
        return {};
    }

    // Lights them up and shows the first.
    void mark(const std::vector<QTextCursor>& places, unsigned colour) {
        QList<ExtraSelection> marks;
        for (const QTextCursor& place : places) {
            QTextCharFormat format;
            format.setBackground(QColor(colour));
            format.setForeground(Qt::black);
            marks.append({place, format});
        }
        setExtraSelections(marks);
        if (places.empty())
            return;
        QTextCursor first = places.front();
        first.clearSelection();
        setTextCursor(first);
    }

    HelpPages pages{"KivOnLine.chm"};

protected:
    QVariant loadResource(int type, const QUrl& address) override {
        const QString page = pageAt(address);
        if (type == QTextDocument::HtmlResource || type == QTextDocument::StyleSheetResource)
            return ' ' + pages.text(page); // an empty one is a page too
        return pages.bytes(page);
    }
};

QString titleOf(const QTextDocument& page) {
    const QString title = page.metaInformation(QTextDocument::DocumentTitle);
    return title.isEmpty() ? page.firstBlock().text() : title;
}

struct Chapter {
    struct Entry {
        QString page, text; // with the place on it; the command and its text in the menu
    };
    QString page, title;
    QString text; // all that it can be found by
    std::vector<Entry> commands;
};

constexpr int kListWidth = 240, kMargin = 40, kFrame = 4;
constexpr unsigned kFoundColour = 0xffe27a, kCurrentColour = 0xcfe3f1;

class HelpWindow : public QWidget {
public:
    HelpWindow();
    void open(const HelpPages& pages, const QString& page);
    void bringToFront();

protected:
    void changeEvent(QEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    Remembered remembered() {
        return {"CHelpWindow", {{"m_W", pageSize.rwidth()}, {"m_H", pageSize.rheight()}}};
    }
    void follow(const QUrl& link);
    void showList(bool on);
    void fillList(); // with the table of contents, or with what is looked for
    void readBook();
    QString linksToFound();
    void mark(const QUrl& shown);
    void belongTo(QWindow* other);
    void standOn(QScreen& there);
    void standBeside(QWindow& dialog);
    bool isAside() const { return aside && std::abs(pos().x() - *aside) <= kFrame; } // not moved by the user

    QToolBar& tools = *new QToolBar(this);
    QLineEdit& wanted = *new QLineEdit(this);
    QSplitter& parts = *new QSplitter(this);
    PageView& list = *new PageView(&parts);
    PageView& view = *new PageView(&parts);
    QAction* listShown = nullptr;
    HelpSearch phrase, words; // what is looked for, as it was typed and in its single words
    std::vector<Chapter> book;
    QSize pageSize{440, 660};         // of the window without the list
    std::optional<QRect> unmaximised; // where it will stand again, when the list has changed that
    int place = 0;                    // its left side
    std::optional<int> aside;         // where it has made way for a dialog; then it returns to its place
};

HelpWindow::HelpWindow() {
    setWindowFlags(Qt::Dialog); // or the desktop puts it behind the program's
    setAttribute(Qt::WA_QuitOnClose, false);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(&tools);
    layout->addWidget(&parts);
    parts.setStretchFactor(1, 1);
    list.hide();
    list.setObjectName("list");
    view.setObjectName("page");

    QAction* back = tools.addAction("上一頁", &view, &QTextBrowser::backward);
    QAction* forward = tools.addAction("下一頁", &view, &QTextBrowser::forward);
    back->setShortcut(QKeySequence::Back);
    forward->setShortcut(QKeySequence::Forward);
    tools.addAction("首頁", [this] {
        if (!book.empty())
            view.open(book.front().page);
    });
    listShown = tools.addAction("目錄");
    listShown->setCheckable(true);
    wanted.setPlaceholderText("查找");
    wanted.setClearButtonEnabled(true);
    tools.addWidget(&wanted);
    for (QAction* way : {back, forward})
        way->setEnabled(false);

    connect(&view, &QTextBrowser::backwardAvailable, back, &QAction::setEnabled);
    connect(&view, &QTextBrowser::forwardAvailable, forward, &QAction::setEnabled);
    connect(&view, &QTextBrowser::sourceChanged, [this](const QUrl& now) { mark(now); });
    for (PageView* each : {&list, &view})
        connect(each, &QTextBrowser::anchorClicked, [this](const QUrl& link) { follow(link); });
    connect(listShown, &QAction::toggled, [this](bool on) { showList(on); });
    connect(&wanted, &QLineEdit::textChanged, [this](const QString& typed) {
        listShown->setChecked(listShown->isChecked() || !typed.isEmpty());
        fillList();
        mark(view.source());
    });
    connect(&wanted, &QLineEdit::returnPressed, [this] {
        if (const std::vector<Link> found = list.links(); !words.isEmpty() && !found.empty())
            follow(addressOf(found.front().page));
    });
    connect(new QShortcut(Qt::Key_Escape, this), &QShortcut::activated, this, &QWidget::close);
    connect(new QShortcut(QKeySequence::Find, this), &QShortcut::activated, [this] { wanted.setFocus(); });
    connect(qApp, &QCoreApplication::aboutToQuit, this, &QWidget::close);
    connect(qApp, &QGuiApplication::focusWindowChanged, this, [this](QWindow* now) { belongTo(now); });

    const int widest = screen()->availableGeometry().width() * 2 / 5; // the drawing is worked on beside it
    pageSize.setWidth(std::min(pageSize.width(), widest));
    remembered().read();
    resize(pageSize);
    standOn(*screen());
}

void HelpWindow::standOn(QScreen& there) {
    setScreen(&there);
    const QRect room = there.availableGeometry();
    resize(size().boundedTo(roomOnScreen(*this)));
    move(room.right() - width() - kFrame, room.top() + kMargin);
}

void HelpWindow::closeEvent(QCloseEvent* event) {
    pageSize =
        unmaximised.value_or(normalGeometry()).size() - QSize(listShown->isChecked() ? kListWidth : 0, 0);
    remembered().write();
    QWidget::closeEvent(event);
}

// Whoever has read enough types on, for the command or dialog that waits. A page has no use for letters;
// Enter is the command's answer, but doesn't confirm a dialog. What is looked for belongs to the help.
void HelpWindow::keyPressEvent(QKeyEvent* event) {
    const QWindow* other = windowHandle()->transientParent();
    QWidget* const waiting = other ? QWidget::find(other->winId()) : nullptr;
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    const bool isText = !event->text().isEmpty() && event->text().front().isPrint();
    if (focusWidget() == &wanted || !waiting || !waiting->focusWidget() ||
        !(isText || (isEnter && !waiting->isModal())))
        return QWidget::keyPressEvent(event);
    waiting->activateWindow();
    QApplication::sendEvent(waiting->focusWidget(), event);
}

// The page keeps its width, as far as the screen allows.
void HelpWindow::showList(bool on) {
    const int change = on ? kListWidth : -kListWidth;
    QRect now = unmaximised.value_or(normalGeometry());
    now.moveLeft(std::max(now.left() - change, screen()->availableGeometry().left()));
    now.setWidth(std::min(now.width() + change, roomOnScreen(*this).width()));
    list.setVisible(on);
    if (isMaximized())
        unmaximised = now;
    else
        setGeometry(now);
    parts.setSizes({kListWidth, width() - kListWidth});
}

void HelpWindow::changeEvent(QEvent* event) {
    if (event->type() == QEvent::WindowStateChange && unmaximised && !isMaximized())
        setGeometry(*std::exchange(unmaximised, {}));
    QWidget::changeEvent(event);
}

void HelpWindow::open(const HelpPages& pages, const QString& page) {
    view.pages = list.pages = pages;
    wanted.clear();
    fillList();
    book.clear();
    for (const Link& link : list.links())
        book.push_back({link.page});
    view.open(page == pages.contents() && !book.empty() ? book.front().page : page);
}

// On the desktop it belongs to the program's window, over which it stays.
void HelpWindow::bringToFront() {
    const QWidget* front = windowInFront();
    QWindow* const inUse = front ? front->windowHandle() : nullptr;
    if (!isVisible()) {
        if (front && front->screen() != screen())
            standOn(*front->screen());
        winId(); // makes the window that the next line needs
        QWindow* program = inUse;
        while (program && program->transientParent())
            program = program->transientParent();
        windowHandle()->setTransientParent(program);
    }
    show();
    belongTo(inUse);
    raise();
    activateWindow();
    view.setFocus();
}

// A dialog that waits blocks all windows but those that belong to it. So this one belongs to whichever the
// user works in.
void HelpWindow::belongTo(QWindow* other) {
    QWindow* own = windowHandle();
    const bool isList = other && other->type() == Qt::Popup; // that a control or menu has opened
    if (!own || !other || isList || other == own || other == own->transientParent() ||
        own->isAncestorOf(other, QWindow::IncludeTransients))
        return;
    own->setTransientParent(other);
    if (isVisible() && other->isModal())
        standBeside(*other);
    else if (isAside())
        move(place, pos().y());
}

// Both are to be seen. The dialog gives way only where there is no other room.
void HelpWindow::standBeside(QWindow& dialog) {
    const QRect room = dialog.screen()->availableGeometry(), taken = dialog.frameGeometry();
    const int wide = frameGeometry().width();
    // An older dialog may hide this one, and this one may hide what it has no room beside. Some desktops give
    // the keyboard to what is raised, so this one is only raised when it has to be.
    const auto mayHideThis = [&](const QWindow* other) {
        return other != &dialog && other->isModal() && other->isVisible();
    };
    if (taken.width() + wide > room.width())
        dialog.raise();
    else if (std::ranges::any_of(QGuiApplication::topLevelWindows(), mayHideThis))
        raise();
    if (isMaximized() || !frameGeometry().intersects(taken))
        return;
    int left = taken.right() + 1;
    if (left + wide > room.right())
        left = taken.left() - wide;
    if (left < room.left()) {
        left = room.right() - wide;
        pushAside(dialog, {std::max(left - taken.width(), room.left()), taken.top()});
    }
    if (!isAside())
        place = pos().x();
    aside = left;
    move(left, pos().y());
}

void HelpWindow::follow(const QUrl& link) {
    if (!view.pages.find(pageAt(link)).isEmpty())
        view.setSource(link);
}

// What the pages and the menus say, when somebody looks for it.
void HelpWindow::readBook() {
    if (book.empty() || !book.front().title.isEmpty())
        return;
    for (Chapter& chapter : book) {
        QTextDocument page;
        page.setHtml(list.pages.text(chapter.page));
        chapter.title = titleOf(page);
        chapter.text = chapter.title + '\n' + page.toPlainText();
    }
    for (const Command& command : registeredCommands()) {
        const QString page = list.pages.pageOf(command.name);
        const auto chapter = std::ranges::find(book, pageAt(addressOf(page)), &Chapter::page);
        if (chapter == book.end())
            continue;
        chapter->commands.push_back({page, command.name + ' ' + command.menu.text});
        chapter->text += '\n' + chapter->commands.back().text;
    }
}

// The pages that have the most of what is looked for: first those whose title or command has it, then those
// that speak of little else.
QString HelpWindow::linksToFound() {
    QStringList texts;
    for (const Chapter& chapter : book)
        texts << chapter.text;
    words.weigh(texts);

    struct Found {
        std::array<int, 3> rank;
        QString link;
    };
    std::vector<Found> found;
    int most = 1;
    for (const Chapter& chapter : book) {
        const int weight = words.weightIn(chapter.text);
        if (weight < most)
            continue;
        if (weight > most)
            found.clear();
        most = weight;
        QString page = chapter.page;
        const int inTitle = words.weightIn(chapter.title);
        int inName = inTitle;
        for (const Chapter::Entry& command : chapter.commands)
            if (const int here = words.weightIn(command.text); here > inName) {
                inName = here;
                page = command.page;
            }
        const auto density = 10000 * words.places(chapter.text).size() / (chapter.text.size() + 1);
        found.push_back({{inName, inTitle, int(density)},
                         "<p><a href=\"" + addressOf(page).toString() + "\">" +
                             chapter.title.toHtmlEscaped() + "</a></p>"});
    }
    std::ranges::stable_sort(found, std::greater(), &Found::rank);
    QString links;
    for (const Found& each : found)
        links += each.link;
    return links;
}

void HelpWindow::fillList() {
    phrase = HelpSearch(wanted.text());
    words = HelpSearch(withBlanks(wanted.text()));
    if (words.isEmpty())
        return list.open(list.pages.contents());
    readBook();
    const QString found = linksToFound();
    list.setHtml(found.isEmpty() ? "沒有找到。" : found);
}

// In the page what is looked for, or the place that it was opened at; in the table of contents the page.
void HelpWindow::mark(const QUrl& shown) {
    setWindowTitle(titleOf(*view.document()) + " - 幫助");
    std::vector<QTextCursor> found = view.places(phrase);
    if (found.empty())
        found = view.places(words);
    view.mark(found.empty() ? view.place(shown) : found, kFoundColour);
    std::vector<QTextCursor> current;
    for (const Link& link : list.links())
        if (link.page == pageAt(shown))
            current.push_back(link.text);
    list.mark(current, kCurrentColour);
}

} // namespace

void showHelp(const HelpPages& pages, const QString& page) {
    recordCall("open " + pages.find(page));
    static HelpWindow& window = *new HelpWindow; // never destroyed: it outlives the application object
    window.open(pages, page);
    photograph(window, "help");
    if (!inputSource().isScript())
        window.bringToFront();
}
