#pragma once

#include "platform/dialogs/dialog.h"

#include <QCoreApplication>
#include <QDialog>
#include <QPixmap>
#include <QPointer>
#include <QTableWidget>

#include <map>
#include <optional>

class QButtonGroup;
class QSpacerItem;

// The parts behind Dialog: its controls as a tree, and the window that shows them.

const QString kSheetTabs = QStringLiteral("tabs"); // the name of a sheet's tabs for scripts
constexpr int kFrameWidth = 2;                     // of lists
int rowHeight(const QWidget& list);                // as its letters need it

// Tests and small tools have no application object of their own.
void ensureApplication();
// Lets a filter see what happens in all windows, for as long as there is an application.
template <class Filter> void watchAllWindows() {
    static QPointer<Filter> filter;
    if (!filter)
        qApp->installEventFilter(filter = new Filter(qApp));
}
void selectWholeNumbers(); // by a double click, in every line that can be typed into
void keepListsFromWheel(); // which brings the drawing closer all day: a closed list doesn't turn with it
void returnKeyboard();     // when a dialog or box closes, to the window that it stood above
void letEnterConfirm();    // a dialog in which a box or a closed list has the keyboard
void dropLateClicks();     // halves of a double click whose first one has opened or closed a window
// What a new dialog or box stands above; null when there is none.
QWidget* windowInFront();
// For a box or dialog without a title: that of the dialog that it stands above, or what the user is doing.
QString titleOr(const QString& title);
int widthForTitle(const QWidget& window); // in a narrower one, desktops cut the title down to dots
// Not by the user, so that it opens at its usual place next time.
void pushAside(QWindow& dialog, QPoint place);
// Before it is shown: beside what the user has picked.
QPoint placeBesideDrawing(QWidget& window, std::optional<QPoint> wanted = {});

struct DialogNode {
    enum Kind { Single, Row, Column, Columns, Buttons, Group, Splitter };

    Kind kind = Single;
    Dialog* dialog = nullptr;
    QStringList names; // its number or key first
    QWidget* widget = nullptr;
    std::vector<DialogNode*> children;
    bool placed = false; // inside another one

    std::function<bool()> read;  // from the control to the member; false: a wrong entry
    std::function<bool()> write; // from the member to the control; true: it changed
    std::vector<Dialog*> pages;
    QString tip;
    QString helpTopic; // of a help button

    struct Handler {
        std::function<void()> run;
        bool always;
    };
    std::vector<Handler> changeHandlers;
    std::function<void()> click, doubleClick, focusLost;
    std::function<void(int)> headerClick;
    std::function<void(Mouse, QPoint)> mouse;
    double lowest = -1e9, highest = 1e9; // a number without limits of its own; nothing is built further away
    int decimals = -1;
    bool isNumber = false;
    bool sorted = false;
    int share = 1;

    void changed(bool byUser);
    void used(); // by the user, perhaps to enter something
    void doubleClicked();
    int front() const; // the page that shows, or -1
};

// A drawn or pictured rectangle.
class Picture : public QWidget {
public:
    explicit Picture(QSize size) { setFixedSize(size); }
    void setPixmap(const QPixmap& picture);

    DialogNode* node = nullptr;
    std::function<void(QPainter&, QSize)> paint;

protected:
    void paintEvent(QPaintEvent*) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;

private:
    QPixmap pixmap;
};

// A list opens as high as it was asked to be, and takes more in a larger window.
class Table : public QTableWidget {
public:
    using QTableWidget::QTableWidget;
    QSize sizeHint() const override { return wanted; }

    QSize wanted = QTableWidget::sizeHint();
};

// The window itself: its keys and its close button do what the dialog's class says.
class Frame : public QDialog {
public:
    explicit Frame(Dialog* dialog);
    void reject() override;

    Dialog* const dialog;

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    friend struct DialogWindow;
    QPointer<QWidget> beforeButton; // the control that had the keyboard when a button was clicked
};

struct DialogWindow {
    DialogWindow(Dialog* dialog, int number, const QString& title);
    ~DialogWindow();

    Dialog* dialog;
    int number;
    QString title;
    std::vector<std::unique_ptr<DialogNode>> nodes;
    std::map<const int*, QButtonGroup*> radios; // by the member that they set
    QPointer<QWidget> body;       // the controls; inside the frame, or inside the dialog that it is a page of
    std::unique_ptr<Frame> frame; // as a window of its own
    QSpacerItem* titleRoom = nullptr; // keeps it wide enough for its title
    Dialog* outer = nullptr;
    int programmatic = 0; // the program is setting values
    bool built = false;
    bool entered = false; // the controls hold the members' values
    bool ended = true;
    bool hasInput = false; // since it was shown
    int result = 0;
    QSize aloneSize;             // valid for a window that stands alone
    std::optional<QPoint> place; // that the program has given it
    // Where its inside stood when it was first drawn. By then the desktop has put it into its borders, which
    // it may tell later; whatever moves it from there is the user.
    std::optional<QPoint> drawnAt;

    void programSets(DialogNode* node, const std::function<void()>& set);
    DialogNode* add(ControlId id, QWidget* widget);
    DialogNode* addLayout(DialogNode::Kind kind, const std::vector<Control>& children);
    DialogNode* find(const QString& name) const; // also on its pages, the one in front first
    std::vector<DialogNode*> outermost() const;  // the rows and groups that stand in no other
    std::vector<DialogNode*> inOrder() const;    // as they are laid out
    void build();
    void openFrame(bool modal);
    void showTitle();
    void putOnScreen();
    void movedByProgram();
    void notePlace(); // before it is hidden
    void bringToFront();
    std::vector<DialogNode*> writeMembers(); // gives the controls that changed
    void enter();                            // members to controls, once a showing
    QWidget* firstControl() const;           // that can take the keyboard, also on the page in front
    void giveKeyboard();
    void takeKeyboardBack(); // from a dialog that stood above it
    void leaveButton();      // that was pressed: Enter means the default one again
    void forget();           // the next showing takes the members' values again
    void addPage(DialogNode* pages, Dialog& page);
    int pageOf(const Dialog* page) const;
    void showPage(DialogNode* pages, int index);
    void cancelledByUser();
    void closedByUser();

    static DialogWindow& of(const Dialog& dialog) { return *dialog.d; }
};

// While it lives, changes of the control aren't taken for the user's.
class Quiet {
public:
    explicit Quiet(const DialogNode* node) : window(node ? &DialogWindow::of(*node->dialog) : nullptr) {
        count(1);
    }
    ~Quiet() { count(-1); }
    Quiet(const Quiet&) = delete;

private:
    void count(int step) {
        if (window)
            window->programmatic += step;
    }
    DialogWindow* window;
};

QString plainText(QString text); // without the mark of its key: "長(&L)" gives "長(L)"
QString textOf(const QWidget* widget);
void setTextOf(QWidget* widget, const QString& text);
QString shortestText(double value, int decimals = -1);
