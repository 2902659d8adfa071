#include "platform/dialogs/dialog_window.h"
#include "platform/dialogs/driver.h"
#include "platform/dialogs/messages.h"
#include "platform/dialogs/screen_fit.h"
#include "platform/dialogs/scripted_dialogs.h"
#include "platform/dialogs/surroundings.h"

#include <QAbstractButton>
#include <QApplication>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QPushButton>
#include <QRegularExpression>
#include <QStackedWidget>
#include <QVBoxLayout>
#include <QWindow>

#include <cxxabi.h>
#include <ranges>

namespace {

std::vector<Dialog*> shown; // dialogs that wait for their end, the innermost last
std::function<void(const QString&)> helpHandler;
std::function<QPushButton*(const QString&)> makeHelpButton;
bool tipsShown = true;
std::map<QString, QPoint> placesOfUser; // where he has moved dialogs to, by their class

// Where a field and a button have the same letter, it would lead to each in turn.
void giveLettersToFields(const QWidget& body) {
    static const QRegularExpression letter("\\(&.\\)");
    for (const auto* label : body.findChildren<QLabel*>()) {
        const QKeySequence key = QKeySequence::mnemonic(label->text());
        for (auto* button : body.findChildren<QPushButton*>()) {
            if (!key.isEmpty() && label->buddy() && button->shortcut() == key)
                button->setText(button->text().remove(letter));
        }
    }
}

} // namespace

void ensureApplication() {
    static int count = 1;
    static char name[] = "kiv";
    static char* arguments[] = {name, nullptr};
    if (!QCoreApplication::instance())
        new QApplication(count, arguments);
    selectWholeNumbers();
    keepListsFromWheel();
    returnKeyboard();
    letEnterConfirm();
    dropLateClicks();
}

// A window that has just been minimised still counts as active, and would take the dialog down with it.
// Just after a dialog has opened or closed none is active yet: then it is the one that waits, or the
// program's own.
QWidget* windowInFront() {
    const auto showing = [](const QWidget* window) { return window->isVisible() && !window->isMinimized(); };
    if (QWidget* active = QApplication::activeWindow(); active && showing(active))
        return active;
    for (const Dialog* waiting : shown | std::views::reverse) {
        if (showing(waiting->window()))
            return waiting->window();
    }
    for (QWidget* window : QApplication::topLevelWidgets()) {
        if (window->inherits("QMainWindow") && showing(window))
            return window;
    }
    return nullptr;
}

DialogSurroundings& dialogSurroundings() {
    static DialogSurroundings surroundings;
    return surroundings;
}

QString titleOr(const QString& title) {
    if (!title.isEmpty())
        return title;
    for (const Dialog* above : shown | std::views::reverse)
        if (above->window() && !above->window()->windowTitle().isEmpty())
            return above->window()->windowTitle();
    const QString task = dialogSurroundings().task();
    return task.isEmpty() ? QStringLiteral("提示") : task;
}

int widthForTitle(const QWidget& window) {
    constexpr int kTitleButtons = 130;
    const int title = QFontMetrics(window.font()).horizontalAdvance(window.windowTitle());
    return std::min(title + kTitleButtons, roomOnScreen(window).width());
}

QPoint placeBesideDrawing(QWidget& window, std::optional<QPoint> wanted) {
    QWidget* above = windowInFront();
    QRegion hidden; // by the dialogs that it stands above
    for (const Dialog* dialog : shown) {
        if (dialog->window() == &window || !dialog->window()->isVisible())
            continue;
        above = dialog->window();
        hidden += above->frameGeometry();
    }
    std::vector<QRect> areas;
    for (const QRect& area : dialogSurroundings().inSight())
        std::ranges::copy(QRegion(area) - hidden, std::back_inserter(areas));
    return placeOnScreen(window, above, wanted, areas);
}

void pushAside(QWindow& dialog, QPoint place) {
    for (const Dialog* each : shown) {
        if (each->window()->windowHandle() == &dialog) {
            each->window()->move(place);
            return DialogWindow::of(*each).movedByProgram();
        }
    }
    dialog.setFramePosition(place);
}

DialogWindow::DialogWindow(Dialog* dialog, int number, const QString& title)
    : dialog(dialog), number(number), title(title), body(new QWidget) {}

DialogWindow::~DialogWindow() {
    noteOpenWindow(dialog, false);
    for (const auto& node : nodes)
        node->focusLost = {}; // the members that it would use are gone
    delete body;
}

void DialogWindow::openFrame(bool modal) {
    build();
    if (!frame) {
        giveLettersToFields(*body);
        frame = std::make_unique<Frame>(dialog);
        auto* layout = new QVBoxLayout(frame.get());
        layout->addWidget(body);
        layout->addItem(titleRoom = new QSpacerItem(0, 0));
        if (auto* ok = qobject_cast<QPushButton*>(dialog->widget(Dialog::OK)))
            ok->setDefault(true); // only now does the window hear of it
        const bool grows = body->sizePolicy().verticalPolicy() == QSizePolicy::Expanding;
        layout->setSizeConstraint(grows ? QLayout::SetMinimumSize : QLayout::SetFixedSize);
        if (aloneSize.isValid()) {
            frame->setWindowFlags(Qt::Window);
            frame->setAttribute(Qt::WA_QuitOnClose, false); // it doesn't keep the program alive
            frame->resize(aloneSize.boundedTo(roomOnScreen(*frame)));
        }
    }
    showTitle();
    frame->setWindowModality(modal ? Qt::ApplicationModal : Qt::NonModal);
    if (aloneSize.isValid())
        return; // desktops minimise an attached window only together with its parent
    frame->setAttribute(Qt::WA_ShowWithoutActivating, !modal); // the command line keeps the keyboard
    if (isScripted())
        return; // it is answered without ever being on a screen
    QWidget* above = shown.empty() ? nullptr : shown.back()->window();
    if (!above)
        above = windowInFront();
    if (above && above != frame.get() && above->windowHandle()) {
        frame->winId();
        frame->windowHandle()->setTransientParent(above->windowHandle());
        // GNOME would fix a dialog to the middle of that window, over what the user has picked. Each showing
        // makes the dialog's own window anew, and Qt tells it only what changes.
        const bool isFixed = modal && qEnvironmentVariable("XDG_CURRENT_DESKTOP").contains("GNOME");
        frame->setAttribute(Qt::WA_X11NetWmWindowTypeUtility, false);
        frame->setAttribute(Qt::WA_X11NetWmWindowTypeUtility, isFixed);
    }
}

void DialogWindow::showTitle() {
    frame->setWindowTitle(titleOr(title));
    titleRoom->changeSize(widthForTitle(*frame), 0);
    frame->layout()->invalidate();
}

void DialogWindow::putOnScreen() {
    for (QLayout* layout : {body->layout(), frame->layout()})
        layout->activate(); // what it shows may have changed since it was closed
    const std::vector<DialogNode*> rows = outermost();
    fitToScreen(*frame, *body, !rows.empty() && rows.back()->kind == DialogNode::Buttons);
    if (frame->isMaximized())
        return;
    if (!frame->isVisible())
        drawnAt.reset();
    const auto byUser = placesOfUser.find(dialog->className());
    place = byUser == placesOfUser.end() ? placeBesideDrawing(*frame, place)
                                         : placeOnScreen(*frame, windowInFront(), byUser->second, {});
    movedByProgram();
}

void DialogWindow::movedByProgram() {
    if (drawnAt)
        drawnAt = frame->geometry().topLeft();
}

void DialogWindow::notePlace() {
    const bool fills = frame->isMaximized() || frame->isMinimized();
    const QPoint now = frame->geometry().topLeft();
    if (frame->isVisible() && !fills && now != drawnAt.value_or(now))
        placesOfUser[dialog->className()] = now - borderOf(*frame);
}

void DialogWindow::bringToFront() {
    if (frame->isMinimized())
        printShown(*dialog, QStringLiteral("還原"));
    frame->setWindowState(frame->windowState() & ~Qt::WindowMinimized);
    if (isScripted())
        return;
    if (!frame->isVisible())
        putOnScreen();
    frame->show();
    frame->raise();
    if (aloneSize.isValid())
        frame->activateWindow();
}

std::vector<DialogNode*> DialogWindow::writeMembers() {
    std::vector<DialogNode*> different;
    programmatic++;
    for (DialogNode* node : inOrder())
        if (node->write && node->write())
            different.push_back(node);
    programmatic--;
    return different;
}

void DialogWindow::enter() {
    if (entered)
        return;
    entered = true;
    for (DialogNode* node : inOrder())
        if (!node->tip.isEmpty())
            node->widget->setToolTip(tipsShown ? node->tip : QString());
    writeMembers();
    for (DialogNode* node : inOrder())
        if (node->write)
            node->changed(false);
    dialog->onInit();
    for (const auto& node : nodes)
        if (const int page = node->front(); page >= 0 && !of(*node->pages[page]).entered)
            showPage(node.get(), page);
}

QWidget* DialogWindow::firstControl() const {
    for (const DialogNode* node : inOrder()) {
        QWidget* control =
            node->pages.empty() ? node->widget : of(*node->pages[node->front()]).firstControl();
        if (control && control->isEnabled() && control->isVisibleTo(dialog->window()) &&
            control->focusPolicy() & Qt::TabFocus)
            return control;
    }
    return nullptr;
}

// The keyboard begins on the first control, and what is typed takes the place of the text that is there.
void DialogWindow::giveKeyboard() {
    QWidget* control = frame->focusWidget() ? frame->focusWidget() : firstControl();
    if (control)
        control->setFocus();
    if (auto* line = qobject_cast<QLineEdit*>(control))
        line->selectAll();
}

void DialogWindow::leaveButton() {
    if (auto* pressedLast = qobject_cast<QPushButton*>(frame->focusWidget()))
        pressedLast->clearFocus();
}

// Left to itself, Qt would hand it to the control that was made first, which may be any button. Whoever has
// changed a row goes on in the list.
void DialogWindow::takeKeyboardBack() {
    leaveButton();
    QWidget* const before = frame->beforeButton;
    QWidget* control = before && before->isEnabled() && before->isVisible() ? before : firstControl();
    if (control && !frame->focusWidget())
        control->setFocus();
}

void DialogWindow::forget() {
    entered = hasInput = false;
    for (const auto& node : nodes)
        for (Dialog* page : node->pages)
            of(*page).forget();
}

void DialogWindow::addPage(DialogNode* pages, Dialog& page) {
    pages->pages.push_back(&page);
    of(page).outer = dialog;
    static_cast<QStackedWidget*>(pages->widget)->addWidget(of(page).body);
    constexpr int kMargin = 9;
    of(page).body->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
}

int DialogWindow::pageOf(const Dialog* page) const {
    for (const auto& node : nodes)
        if (const auto at = std::find(node->pages.begin(), node->pages.end(), page); at != node->pages.end())
            return int(at - node->pages.begin());
    return -1;
}

void DialogWindow::cancelledByUser() {
    if (dialog->mayLoseInput())
        dialog->onCancel();
}

void DialogWindow::closedByUser() {
    if (dialog->mayLoseInput())
        dialog->onClose();
}

int DialogNode::front() const {
    return pages.empty() ? -1 : static_cast<QStackedWidget*>(widget)->currentIndex();
}

void DialogWindow::showPage(DialogNode* pages, int index) {
    if (index < 0 || index >= int(pages->pages.size()))
        return;
    static_cast<QStackedWidget*>(pages->widget)->setCurrentIndex(index);
    if (!entered)
        return;
    Dialog* page = pages->pages[index];
    of(*page).enter();
    page->onEnter();
}

Frame::Frame(Dialog* dialog) : dialog(dialog) {
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget* before, QWidget* now) {
        if (qobject_cast<QPushButton*>(now) && isAncestorOf(now) && isAncestorOf(before))
            beforeButton = qobject_cast<QPushButton*>(before) ? beforeButton.data() : before;
    });
}

void Frame::keyPressEvent(QKeyEvent* event) {
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    auto* button = qobject_cast<QAbstractButton*>(dialog->widget(Dialog::OK));
    if (isEnter && !button)
        dialog->onOk();
    else
        QDialog::keyPressEvent(event);
}

void Frame::paintEvent(QPaintEvent* event) {
    if (std::optional<QPoint>& at = DialogWindow::of(*dialog).drawnAt; !at)
        at = geometry().topLeft();
    QDialog::paintEvent(event);
}

// One that the user can't resize has got other controls. It may reach beyond the screen now, or over what was
// picked.
void Frame::resizeEvent(QResizeEvent* event) {
    QDialog::resizeEvent(event);
    DialogWindow& window = DialogWindow::of(*dialog);
    const bool grows = event->size().expandedTo(event->oldSize()) != event->oldSize();
    if (!window.drawnAt || !grows || layout()->sizeConstraint() != QLayout::SetFixedSize)
        return;
    window.notePlace();
    QMetaObject::invokeMethod(
        this, [&window] { window.putOnScreen(); }, Qt::QueuedConnection);
}

void Frame::reject() { DialogWindow::of(*dialog).cancelledByUser(); }

void Frame::closeEvent(QCloseEvent* event) {
    if (dialog->isOpen())
        DialogWindow::of(*dialog).closedByUser();
    event->setAccepted(!dialog->isOpen());
}

Dialog::Dialog(int number, const QString& title) {
    ensureApplication();
    d = std::make_unique<DialogWindow>(this, number, title);
}

Dialog::~Dialog() = default;

int Dialog::exec() {
    if (!d->ended)
        return CANCEL; // it waits already: a handler asked for it again
    if (d->frame && dialogDriver())
        dialogDriver()->comesBack(hasUnsaved());
    d->ended = false;
    d->result = CANCEL;
    d->openFrame(true);
    shown.push_back(this);
    d->forget();
    d->leaveButton();
    d->enter();
    if (!d->ended) {
        photograph(*d->frame, className());
        if (isScripted()) {
            answerDialog(*this);
            photograph(*d->frame, className()); // with what was filled in
        } else {
            d->putOnScreen();
            d->giveKeyboard();
            d->frame->exec();
        }
    }
    d->frame->hide();
    d->ended = true;
    std::erase(shown, this);
    if (!shown.empty())
        DialogWindow::of(*shown.back()).takeKeyboardBack();
    return d->result;
}

void Dialog::show() {
    if (!d->ended)
        return d->bringToFront();
    d->ended = false;
    d->openFrame(false);
    d->forget();
    d->enter();
    if (d->ended)
        return;
    noteOpenWindow(this, true);
    photograph(*d->frame, className());
    d->bringToFront();
}

void Dialog::standAlone(QSize size) { d->aloneSize = size; }

void Dialog::minimise() {
    if (!isOpen())
        return;
    printShown(*this, QStringLiteral("最小化"));
    d->frame->setWindowState(d->frame->windowState() | Qt::WindowMinimized);
}

void Dialog::maximise() {
    if (!d->frame)
        d->openFrame(false);
    d->frame->setWindowState(Qt::WindowMaximized);
}

void Dialog::close() { endDialog(CANCEL); }

bool Dialog::isOpen() const { return !d->ended; }

void Dialog::endDialog(int code) {
    if (d->outer)
        return d->outer->endDialog(code);
    if (d->ended)
        return;
    d->ended = true;
    d->result = code;
    noteOpenWindow(this, false);
    if (!d->frame)
        return;
    d->notePlace();
    d->frame->done(code);
}

void Dialog::onOk() {
    if (updateData())
        endDialog(OK);
}

bool Dialog::mayLoseInput() const {
    return !hasUnsaved() || askBeforeLoss(QStringLiteral("所做的修改還沒有保存,是否真要放棄?"));
}

bool Dialog::updateData(bool read) {
    d->build();
    if (read) {
        for (DialogNode* node : d->inOrder())
            if (node->read && !node->read())
                return false;
        return true;
    }
    for (DialogNode* node : d->writeMembers())
        node->changed(false);
    return true;
}

Dialog* Dialog::outer() const { return d->outer; }

void Dialog::setTitle(const QString& title) {
    d->title = title;
    if (d->frame)
        d->showTitle();
}

void Dialog::moveTo(QPoint screen) {
    d->place = screen;
    if (d->frame && d->frame->isVisible())
        d->putOnScreen();
}

int Dialog::popupMenu(const std::vector<MenuItem>& items) {
    if (isScripted())
        return answerMenu(items);
    QMenu menu;
    for (const MenuItem& item : items) {
        if (!item.id) {
            menu.addSeparator();
            continue;
        }
        QAction* action = menu.addAction(item.text);
        action->setData(item.id);
        if (!item.picture.isEmpty())
            action->setIcon(QIcon(item.picture));
        action->setEnabled(item.enabled);
        action->setCheckable(item.checked);
        action->setChecked(item.checked);
    }
    const QAction* chosen = menu.exec(QCursor::pos());
    return chosen ? chosen->data().toInt() : 0;
}

QWidget* Dialog::window() const { return d->outer ? d->outer->window() : d->frame.get(); }

QString Dialog::className() const {
    int status = 0;
    char* readable = abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, &status);
    const QString name = QString::fromLatin1(readable).section(QStringLiteral("::"), -1);
    std::free(readable);
    return name;
}

int Dialog::dialogNumber() const { return d->number; }

void Dialog::setHelpHandler(std::function<void(const QString&)> handler) { helpHandler = std::move(handler); }

void Dialog::setTipsShown(bool on) { tipsShown = on; }

void Dialog::setHelpButton(std::function<QPushButton*(const QString&)> make) {
    makeHelpButton = std::move(make);
}

Control Dialog::help(const QString& topic, const QString& text, ControlId id) {
    const auto open = [topic] {
        if (helpHandler)
            helpHandler(topic);
    };
    QPushButton* made = makeHelpButton ? makeHelpButton(text) : new QPushButton(text);
    QObject::connect(made, &QPushButton::clicked, open);
    const Control control = custom(id, made);
    control.node->helpTopic = topic;
    return control;
}
