#include "app/main_window.h"

#include "app/command_line.h"
#include "app/menus.h"
#include "app/object_snap.h"
#include "app/pointer_readout.h"
#include "app/spare_drawing.h"
#include "app/window_input.h"
#include "platform/dialogs/screen_fit.h"
#include "platform/dialogs/surroundings.h"
#include "platform/drawing/database.h"
#include "platform/editor/cancelled_dialogs.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/editor/selection.h"
#include "platform/editor/variables.h"

#include <Standard_Failure.hxx>

#include <QApplication>
#include <QCloseEvent>
#include <QLibraryInfo>
#include <QMainWindow>
#include <QMenuBar>
#include <QMessageBox>
#include <QPainter>
#include <QProgressBar>
#include <QProgressDialog>
#include <QPushButton>
#include <QSettings>
#include <QSplitter>
#include <QStatusBar>
#include <QTimer>
#include <QToolBar>
#include <QToolButton>
#include <QTranslator>

#include <csignal>
#include <cstdio>

// Of Xlib, whose header has macros for everyday words.
extern "C" {
using ScreenLoss = int (*)(struct _XDisplay*);
ScreenLoss XSetIOErrorHandler(ScreenLoss handler);
}

namespace {

volatile std::sig_atomic_t endingSignal = 0;

// Keeps the window's work when it is let go of. exit() does that too, which Qt calls when the screen is gone.
thread_local std::shared_ptr<void> workAtEnd;

class MainWindow : public QMainWindow {
public:
    MainWindow();
    ~MainWindow() override {
        AcDbDatabase::working().onChanged = {};
        dialogSurroundings() = {};
        workAtEnd.reset();
    }

    void standAsLastTime();
    void keepWorkAtEnd();
    bool load(const std::function<void()>& load, const std::function<bool()>& open);
    void offerLostWork();
    bool photograph(const QString& file);

protected:
    void closeEvent(QCloseEvent* event) override;
    bool event(QEvent* event) override;
    bool eventFilter(QObject* menu, QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override { line.type(event); }

private:
    void moveIntoScreen();
    void waitForLostWork();
    void showDrawing(); // another one than before
    void showName();
    void refresh(); // between commands
    std::vector<QRect> placesInSight() const;
    QString task() const;
    void makeTools();
    void addSwitch(const QString& text, const QString& tip, const QKeySequence& key, const QString& variable,
                   int whenOn);

    QSplitter& parts = *new QSplitter(Qt::Vertical, this);
    DrawingView& view = *new DrawingView(&parts);
    CommandLine& line = *new CommandLine(&parts);
    QProgressBar& progress = *new QProgressBar;
    PointerReadout& readout = *new PointerReadout;
    WindowInput input{view, line, progress};
    QMap<QString, QAction*> entries;             // of the menus, by command
    std::vector<std::function<void()>> switches; // each shows the state of its variable
    bool mayClose = false;
    SpareDrawing spare;
    bool isSpareOld = false; // the drawing has changed since
};

MainWindow::MainWindow() {
    setCentralWidget(&parts);
    parts.setStretchFactor(0, 1);
    parts.setChildrenCollapsible(false);
    progress.setFixedWidth(300);
    progress.hide();
    statusBar()->addWidget(&readout);
    statusBar()->addPermanentWidget(&progress);
    makeTools();
    line.setFocus();
    resize(QSize(1280, 820).boundedTo(roomOnScreen(*this)));
    parts.setSizes({height(), 0}); // the command line as low as it can be

    input.onIdle = [this] { refresh(); };
    input.onDrawingReplaced = [this] { showDrawing(); };
    input.onPointer = [this](const AcGePoint3d& place, const AcGePoint3d* from) {
        readout.showPlace(place, from);
    };
    input.onQuit = [this] {
        mayClose = true;
        QTimer::singleShot(0, this, &QWidget::close);
    };
    input.onMenuChange = [this](const QString& command, bool enabled) {
        if (QAction* entry = entries.value(command.toLower()))
            entry->setEnabled(enabled);
    };
    dialogSurroundings() = {[this] { return placesInSight(); }, [this] { return task(); }};
    input.onModuleMenus = [this](bool shown) { showModuleMenus(*menuBar(), shown); };

    constexpr std::chrono::minutes kBetweenSpares{3};
    auto clock = new QTimer(this);
    connect(clock, &QTimer::timeout, [this] { isSpareOld = isSpareOld && !spare.keep(); });
    clock->start(kBetweenSpares);
}

// A logout, a terminal that is closed and a screen that is gone leave no time for questions. The process that
// writes the copy only notes these signals, too, and so goes on.
void MainWindow::keepWorkAtEnd() {
    workAtEnd = {nullptr, [this](void*) { mayClose || spare.keep(true); }};
    connect(qApp, &QGuiApplication::commitDataRequest, this, [this] { spare.keep(true); });
    // GTK, which GNOME and Xfce bring along, doesn't call exit().
    static ScreenLoss end = XSetIOErrorHandler([](struct _XDisplay* screen) {
        workAtEnd.reset();
        return end(screen);
    });
    for (int signal : {SIGHUP, SIGINT, SIGTERM}) {
        if (std::signal(signal, [](int number) { endingSignal = number; }) == SIG_IGN)
            std::signal(signal, SIG_IGN); // as nohup wants it
    }
    auto look = new QTimer(this);
    look->callOnTimeout([] {
        if (const int signal = endingSignal) {
            workAtEnd.reset();
            std::signal(signal, SIG_DFL);
            std::raise(signal);
        }
    });
    look->start(std::chrono::milliseconds(200));
}

void MainWindow::makeTools() {
    static const struct {
        const char* text;
        DrawingView::Side side;
    } sides[] = {{"立體", DrawingView::Corner}, {"俯視", DrawingView::Top},  {"前視", DrawingView::Front},
                 {"後視", DrawingView::Back},   {"左視", DrawingView::Left}, {"右視", DrawingView::Right}};
    QToolBar* bar = addToolBar("視圖");
    bar->setMovable(false);
    for (const auto& side : sides)
        bar->addAction(side.text, this, [this, &side] { view.look(side.side); });
    bar->addAction("全部", this, [this] { view.change({.kind = ViewChange::Extents}); })
        ->setToolTip("縮放到顯示整個圖形");
    bar->addSeparator();
    QAction* wireframe = bar->addAction("線框");
    wireframe->setCheckable(true);
    wireframe->setToolTip("只顯示邊線,不顯示表面");
    connect(wireframe, &QAction::toggled, [this](bool on) { view.showSurfaces(!on); });

    addSwitch("群組", "點取一塊板時選中它所在的整個群組", Qt::CTRL | Qt::Key_H, "pickstyle", 1);
    addSwitch("鎖點", "點取時鎖定端點與中點", Qt::Key_F3, "osmode", SnapPoint::End | SnapPoint::Middle);
    addSwitch("正交", "只沿坐標軸方向取點", Qt::Key_F8, "orthomode", 1);
}

// A button of the status bar for a system variable that is 0 while it is off.
void MainWindow::addSwitch(const QString& text, const QString& tip, const QKeySequence& key,
                           const QString& variable, int whenOn) {
    auto button = new QToolButton;
    button->setText(text);
    button->setCheckable(true);
    button->setAutoRaise(true);
    button->setFocusPolicy(Qt::NoFocus);
    button->setShortcut(key);
    button->setToolTip(tip + " (" + key.toString() + ')');
    connect(button, &QToolButton::clicked,
            [variable, whenOn](bool on) { acedSetVar(variable, on ? whenOn : 0); });
    switches.push_back([button, variable] { button->setChecked(acedGetVar(variable).toInt() != 0); });
    statusBar()->addPermanentWidget(button);
}

static QSettings placeOnScreen() { return {installRoot() + "/user/Window.ini", QSettings::IniFormat}; }

// The screen may be another one than last time.
void MainWindow::moveIntoScreen() {
    constexpr QPoint kBelowTitle(0, 12);
    if (QScreen* there = QGuiApplication::screenAt(geometry().center()))
        setScreen(there);
    QRect room({}, roomOnScreen(*this)), place = geometry();
    room.moveCenter(screen()->availableGeometry().center() + kBelowTitle);
    place.setSize(place.size().boundedTo(room.size()));
    place.moveBottomRight({std::min(place.right(), room.right()), std::min(place.bottom(), room.bottom())});
    place.moveTopLeft({std::max(place.left(), room.left()), std::max(place.top(), room.top())});
    setGeometry(place);
}

void MainWindow::standAsLastTime() {
    const QSettings place = placeOnScreen();
    if (restoreGeometry(place.value("Window").toByteArray()))
        moveIntoScreen();
    const int lineHeight = std::min(place.value("CommandLine").toInt(), height() / 2);
    parts.setSizes({height() - lineHeight, lineHeight});
}

bool MainWindow::load(const std::function<void()>& load, const std::function<bool()>& open) {
    acedSetVar("osmode", SnapPoint::End | SnapPoint::Middle);
    showDrawing();
    load();
    entries = makeMenus(*menuBar(), [this](const QString& command) { input.start(command); });
    for (QMenu* menu : menuBar()->findChildren<QMenu*>(Qt::FindDirectChildrenOnly))
        menu->installEventFilter(this);
    refresh(); // the drawing may have something to tell, in a box before the window
    const bool isOpen = open();
    input.waitForCommand();
    refresh();
    return isOpen;
}

void MainWindow::showDrawing() {
    AcDbDatabase::working().onChanged = [this](const AcDbObjectIdArray& changed) {
        view.updateEntities(changed);
        isSpareOld |= !changed.empty();
        showName();
    };
    view.showAnotherDrawing();
    showName();
}

void MainWindow::showName() {
    setWindowTitle(acedGetVar("DWGNAME").toString() + "[*] - KIV");
    setWindowModified(AcDbDatabase::working().isModified());
}

// A window may have crashed while a copy of its work was being written.
void MainWindow::waitForLostWork() {
    if (!SpareDrawing::isLostWorkWritten())
        return;
    QProgressDialog waiting("程序上次沒有正常結束，正在寫完它的副本…", "下次再問", 0, 0, this);
    waiting.setWindowTitle("恢復圖形");
    QTimer look;
    look.callOnTimeout([&] {
        if (!SpareDrawing::isLostWorkWritten())
            waiting.accept();
    });
    look.start(std::chrono::milliseconds(200));
    waiting.exec();
}

// One of them can be open here; the others are offered at the next start.
void MainWindow::offerLostWork() {
    waitForLostWork();
    for (const SpareDrawing::Lost& lost : SpareDrawing::lost()) {
        const QString name = lost.file.isEmpty() ? "尚未命名的圖形" : "「" + lost.file + "」";
        QMessageBox box(QMessageBox::Question, "恢復圖形",
                        QString("程序上次沒有正常結束。\n%1 有 %2 自動保存的副本。")
                            .arg(name, lost.time.toString("yyyy-MM-dd HH:mm")),
                        QMessageBox::NoButton, this);
        QPushButton* restore = box.addButton("恢復(&R)", QMessageBox::AcceptRole);
        // No letter: it may be the first one of a command.
        const QPushButton* discard = box.addButton("刪除副本", QMessageBox::DestructiveRole);
        box.setDefaultButton(restore); // desktops put others first
        box.setEscapeButton(box.addButton("下次再問", QMessageBox::RejectRole));
        box.exec();
        if (box.clickedButton() == discard)
            SpareDrawing::remove(lost);
        else if (box.clickedButton() == restore && spare.restore(lost))
            break;
    }
    refresh();
}

void MainWindow::refresh() {
    for (const std::function<void()>& show : switches)
        show();
    showName();
    if (!isWindowModified())
        spare.discard();
}

// Dialogs leave free the command line and what was picked, with its marks: all of it together and, as long as
// that is a few boards, each of them.
std::vector<QRect> MainWindow::placesInSight() const {
    constexpr size_t kFew = 10;
    AcDbObjectIdArray entities = pickedEntities();
    for (const AcDbObjectIdArray& lit : {selectedEntities(), AcDbDatabase::working().highlightedEntities()})
        std::ranges::copy(lit, std::back_inserter(entities));
    std::vector<QRect> places = {view.placeOf(entities) | view.placeOf(temporaryVectors())};
    if (entities.size() <= kFew) {
        for (AcDbObjectId entity : entities)
            places.push_back(view.placeOf({entity}));
    }
    for (QRect& place : places)
        place.moveTopLeft(view.mapToGlobal(place.topLeft()));
    places.emplace_back(line.mapToGlobal(QPoint()), line.size());
    places.emplace_back(mapToGlobal(QPoint()), QSize(width(), parts.y())); // menus and tools
    return places;
}

// As the menu calls it.
QString MainWindow::task() const {
    const QAction* entry = entries.value(runningCommand().toLower());
    return entry ? entry->text().section('\t', 0, 0).remove("…") : QString();
}

// A dialog opens: behind it stands what the command has done so far.
bool MainWindow::event(QEvent* event) {
    if (event->type() == QEvent::WindowBlocked)
        AcDbDatabase::working().reportChanges();
    return QMainWindow::event(event);
}

// Whoever leaves a menu, with Esc or F1, types a command next. The letters would choose from the menus
// otherwise.
bool MainWindow::eventFilter(QObject* menu, QEvent* event) {
    if (event->type() == QEvent::Hide)
        QTimer::singleShot(0, &line, [this] {
            if (!QApplication::activePopupWidget())
                line.setFocus();
        });
    return QMainWindow::eventFilter(menu, event);
}

void MainWindow::closeEvent(QCloseEvent* event) {
    if (mayClose) {
        QSettings place = placeOnScreen();
        place.setValue("Window", saveGeometry());
        place.setValue("CommandLine", line.height());
        spare.discard();
        return;
    }
    event->ignore();
    input.start("QUIT"); // which asks about unsaved work
}

bool MainWindow::photograph(const QString& file) {
    QImage picture = grab().toImage();
    QPainter(&picture).drawImage(view.mapTo(this, QPoint()), view.picture());
    return picture.save(file);
}

// What a file is called has moved within Qt, but not yet in its translation.
class QtTexts : public QTranslator {
    QString translate(const char* place, const char* text, const char* note, int count) const override {
        const bool hasMoved = !qstrcmp(place, "QAbstractFileIconProvider");
        return QTranslator::translate(hasMoved ? "QFileDialog" : place, text, note, count);
    }
};

} // namespace

int runWindow(const std::function<void()>& load, const std::function<bool()>& open, const QString& photo) {
    QApplication::setAttribute(Qt::AA_DontCreateNativeWidgetSiblings);
    // A panel of the desktop would offer the menus behind open dialogs, too.
    QApplication::setAttribute(Qt::AA_DontUseNativeMenuBar);
    QtTexts texts; // of Qt's own windows
    if (texts.load("qtbase_zh_TW", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        QApplication::installTranslator(&texts);
    try {
        MainWindow window;
        if (photo.isEmpty())
            window.standAsLastTime();
        window.show();
        if (photo.isEmpty()) {
            window.load(load, open);
            window.keepWorkAtEnd();
            window.offerLostWork();
            return QApplication::exec();
        }
        const CancelledDialogs unattended;
        const bool isOpen = window.load(load, open);
        QApplication::processEvents();
        return isOpen && window.photograph(photo) ? 0 : 1;
    } catch (const Standard_Failure& failure) {
        std::fprintf(stderr, "The drawing can't be shown here: %s\n", failure.GetMessageString());
        return 1;
    }
}
