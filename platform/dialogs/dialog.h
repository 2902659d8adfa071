#pragma once

#include <QPoint>
#include <QSize>
#include <QStringList>

#include <concepts>
#include <functional>
#include <memory>
#include <vector>

class QIcon;
class QPainter;
class QPixmap;
class QPushButton;
class QWidget;

// A dialog is one class in one file. Its constructor creates the controls with their numbers, binds them
// to the members and lays them out; positions come by themselves:
//
//     struct CModifyDimDlg : Dialog {
//         double L = 0;
//         int base = 0;
//
//         CModifyDimDlg() : Dialog(244, "修改尺寸") {
//             group("外形尺寸", row(label("長(&L):"), edit(1011, L).range(1, 10000)));
//             row(label("基准:"), choice(1151, base, {"第1邊", "第3邊", "中間"}));
//             row(button(1088, "點取長寬>>", [this] { pickSize(); }));
//             buttons(ok("確認"), cancel("取消"), help("CModifyDimDlg"));
//         }
//         void pickSize() {
//             if (updateData())
//                 endDialog(109);
//         }
//     };
//
//     CModifyDimDlg dialog;
//     dialog.L = 600;
//     while (dialog.exec() == 109) { ... pick in the drawing, then show the same object again ... }

// Names a control: its number, or a text (a parameter's key) where no number is given.
struct ControlId {
    ControlId(int number) : key(number ? QString::number(number) : QString()) {}
    ControlId(const char* name) : key(QString::fromUtf8(name)) {}
    ControlId(const QString& name) : key(name) {}

    QString key;
};

// A column of a report list. Width 0 hides it; its texts can still be read.
struct Column {
    enum Align { Left, Centre, Right };

    QString title;
    int width = 80;
    Align align = Left;
};

struct MenuItem {
    int id = 0; // 0 is a separator
    QString text;
    bool enabled = true;
    bool checked = false;
    QString picture; // the name of its file
};

enum class Mouse { Left, Right, Double };

struct DialogNode;

// One control, row or group while the dialog is being put together. What doesn't suit its kind is ignored.
class Control {
public:
    // A person, or a script, changed it.
    Control onChange(std::function<void()> handler);
    // Also when the dialog opens, when the program sets a value, even an equal one, and when
    // updateData(false) changes it.
    Control onAnyChange(std::function<void()> handler);
    Control onFocusLost(std::function<void()> handler);
    Control onClick(std::function<void()> handler);                 // a row of a list, also the selected one
    Control onDoubleClick(std::function<void()> handler);           // a row of a list
    Control onHeaderClick(std::function<void(int column)> handler); // a report list
    Control onMouse(std::function<void(Mouse, QPoint)> handler);    // a picture; a list: the right button
    Control onPaint(std::function<void(QPainter&, QSize)> handler); // a picture

    Control range(double lowest, double highest); // a number outside keeps the dialog open
    Control decimals(int count);                  // always so many; else the shortest text
    Control limit(int characters);                // longest text that can be typed
    Control readOnly();
    Control lines(int count);                  // an edit of several lines, the height of a list
    Control editable();                        // a choice that also takes typed text
    Control sorted();                          // a choice or list that keeps itself sorted, capitals ignored
    Control multi();                           // a list in which several rows can be selected
    Control tabStops(std::vector<int> pixels); // a list box whose rows hold tabs

    Control width(int pixels);
    Control height(int pixels);
    Control grows();           // a picture that takes the room that is left; its size is the least
    Control share(int weight); // of a splitter's room, for one of its panes
    Control tip(const QString& text);
    Control name(const QString& name); // a second name for scripts
    Control disabled();
    Control hidden();

    DialogNode* node = nullptr;
};

class Dialog {
public:
    enum Result { OK = 1, CANCEL = 2, FINISH = 12325 };

    explicit Dialog(int number = 0, const QString& title = {});
    virtual ~Dialog();
    Dialog(const Dialog&) = delete;
    Dialog& operator=(const Dialog&) = delete;

    // Showing it. The controls take the members' values first.
    int exec();  // until it is closed; gives the result code
    void show(); // a window that stays open beside the drawing
    void close();
    // Before it is shown: a window in its own right, which takes the keyboard and can be minimised and
    // maximised. show() brings it back from being minimised.
    void standAlone(QSize size);
    void minimise();
    void maximise();
    bool isOpen() const;
    // The members stay as they are: call updateData() before, to keep what was typed.
    void endDialog(int code);
    // Reads all members from the controls; false: a wrong entry was reported and has the focus.
    // updateData(false) writes them to the controls.
    bool updateData(bool read = true);

    virtual void onInit() {}                       // the controls hold the members' values
    virtual void onOk();                           // the OK button, Enter: reads the members and closes
    virtual void onCancel() { endDialog(CANCEL); } // the cancel button, Esc
    virtual void onClose() { onCancel(); }         // the window's close button
    // Would either of them lose what the user has entered? Then he is asked before.
    virtual bool hasUnsaved() const { return false; }
    bool mayLoseInput() const; // the same question, for what else would lose it

    // As a page of a sheet or of pages(). A page takes its members' values when it first comes to the front.
    virtual void onEnter() {}                       // it comes to the front
    virtual bool onLeave() { return updateData(); } // Next, Finish or OK; false stays on the page
    Dialog* outer() const;                          // the dialog that it is a page of

    // Controls. An edit on a number refuses a text that is none.
    Control label(const QString& text);
    Control label(ControlId id, const QString& text);
    Control edit(ControlId id);
    Control edit(ControlId id, QString& value);
    Control edit(ControlId id, double& value);
    Control edit(ControlId id, int& value);
    Control check(ControlId id, const QString& text);
    Control check(ControlId id, const QString& text, bool& value);
    Control check(ControlId id, const QString& text, int& value); // 0 or 1
    // The buttons of one value count from 0, in the order in which they are laid out.
    Control radio(ControlId id, const QString& text, int& value);
    Control choice(ControlId id, const QStringList& entries = {});
    Control choice(ControlId id, int& index, const QStringList& entries = {}); // -1 is none
    Control choice(ControlId id, QString& text, const QStringList& entries = {});
    Control choice(ControlId id, double& value, const QStringList& entries); // or any number that is typed
    Control list(ControlId id, const QStringList& rows = {});
    Control list(ControlId id, QString& selected, const QStringList& rows = {});
    Control report(ControlId id, const std::vector<Column>& columns);
    Control picture(ControlId id, int width, int height);
    Control picture(ControlId id, const QPixmap& pixmap);  // at its own size
    Control scrollBar(ControlId id, int& position);        // lying; the member follows it at once
    Control tabs(ControlId id, const QStringList& titles); // the tabs alone; their handler swaps the contents
    // One of them shows at a time, as part of this dialog.
    Control pages(ControlId id, const std::vector<Dialog*>& dialogs);
    // Any other widget; the dialog owns it. A QTreeWidget or a QTableView is a list whose rows can be read
    // and selected here; filling it is left to its maker. A tree's rows are all its nodes from top to bottom.
    Control custom(ControlId id, QWidget* widget);
    Control button(ControlId id, const QString& text, std::function<void()> handler);
    Control ok(const QString& text = "確定");     // 1, the default button
    Control cancel(const QString& text = "取消"); // 2
    Control help(const QString& topic, const QString& text = "幫助(&H)", ControlId id = 809);

    // Layout, from top to bottom in the order of the calls; what is given to another one moves into it.
    // The rows of a dialog or group share their columns.
    template <std::same_as<Control>... C> Control row(C... controls) { return layRow({controls...}); }
    template <std::same_as<Control>... C> Control column(C... rows) { return layColumn({rows...}); }
    template <std::same_as<Control>... C> Control columns(C... parts) { return layColumns({parts...}); }
    template <std::same_as<Control>... C> Control buttons(C... buttons) { return layButtons({buttons...}); }
    // Panes with bars between them that the user can drag. No pane can be dragged shut.
    template <std::same_as<Control>... C> Control splitColumns(C... panes) {
        return laySplitter(Qt::Horizontal, {panes...});
    }
    template <std::same_as<Control>... C> Control splitRows(C... panes) {
        return laySplitter(Qt::Vertical, {panes...});
    }
    template <std::same_as<Control>... C> Control group(const QString& title, C... rows) {
        return layGroup(0, title, {rows...});
    }
    template <std::same_as<Control>... C> Control group(ControlId id, const QString& title, C... rows) {
        return layGroup(id, title, {rows...});
    }

    // While it is shown, by the controls' ids
    void enable(ControlId id, bool on = true);
    void setVisible(ControlId id, bool on = true);
    void focus(ControlId id);
    bool isEnabled(ControlId id) const;
    bool isVisible(ControlId id) const;
    // Of an edit, label, button or group, of the chosen entry or the selected row.
    QString text(ControlId id) const;
    void setText(ControlId id, const QString& text);
    double number(ControlId id) const; // the text up to where it stops being a number, or 0
    void setNumber(ControlId id, double value, int decimals = -1);
    bool isChecked(ControlId id) const;
    void setChecked(ControlId id, bool on = true);
    void setTitle(const QString& title);
    void setPixmap(ControlId id, const QPixmap& pixmap); // of a picture or button
    void repaint(ControlId id);
    void describe(ControlId id, const QString& text); // a picture in words, for scripts and screen readers
    void setScrollRange(ControlId id, int last, int lineStep, int pageStep); // from 0; greyed without room
    QSize size(ControlId id) const;
    void moveTo(QPoint screen);

    // Choices, lists, report lists, tabs and pages. Rows count from 0; -1 is none.
    int index(ControlId id) const;
    void setIndex(ControlId id, int row);
    std::vector<int> selectedRows(ControlId id) const;
    void selectRows(ControlId id, const std::vector<int>& rows);
    int rowCount(ControlId id) const;
    QString rowText(ControlId id, int row, int column = 0) const;
    void setRowText(ControlId id, int row, const QString& text, int column = 0);
    QStringList rows(ControlId id) const;
    void setRows(ControlId id, const QStringList& rows);
    int addRow(ControlId id, const QString& text); // gives its place, which sorting decides
    int addRow(ControlId id, const QStringList& cells);
    int insertRow(ControlId id, int row, const QStringList& cells);
    void removeRow(ControlId id, int row);
    void clearRows(ControlId id);
    int findRow(ControlId id, const QString& text) const; // capitals ignored
    int findRowBeginning(ControlId id, const QString& text) const;
    int rowData(ControlId id, int row) const;
    void setRowData(ControlId id, int row, int data);
    void setRowIcon(ControlId id, int row, const QIcon& icon);
    QStringList rowCells(ControlId id, int row) const; // the hidden columns too
    void setRowCells(ControlId id, int row, const QStringList& cells);

    // Rows of a list or report list take their data, icon and selection along. `before` is given places from
    // before the sorting; equal rows keep their order.
    void sortRows(ControlId id, const std::function<bool(int a, int b)>& before);
    void swapRows(ControlId id, int a, int b);
    void showSortArrow(ControlId id, int column, bool ascending);

    // Opens a menu at the pointer; gives the chosen id, or 0.
    int popupMenu(const std::vector<MenuItem>& items);

    QWidget* widget(ControlId id) const;
    QWidget* window() const;
    QString className() const;
    int dialogNumber() const;

    // The core module opens the help pages, makes their buttons, and says whether the user wants tips.
    static void setHelpHandler(std::function<void(const QString& topic)> handler);
    static void setHelpButton(std::function<QPushButton*(const QString& caption)> make);
    static void setTipsShown(bool on);

private:
    friend struct DialogWindow;
    Control layRow(std::vector<Control> controls);
    Control layColumn(std::vector<Control> rows);
    Control layColumns(std::vector<Control> parts);
    Control layButtons(std::vector<Control> buttons);
    Control laySplitter(Qt::Orientation orientation, std::vector<Control> panes);
    Control layGroup(ControlId id, const QString& title, std::vector<Control> rows);

protected:
    std::unique_ptr<struct DialogWindow> d;
};

// A window of several pages, each a Dialog without buttons: tabs with OK and cancel, or a wizard that ends
// with FINISH. Its class declares the pages as members and adds them in its constructor.
class Sheet : public Dialog {
public:
    enum Kind { Tabs, Wizard };

    explicit Sheet(const QString& title, Kind kind = Tabs);
    void addPage(Dialog& page);
    int activePage() const;
    void setActivePage(int page); // also before it is shown

    void onInit() override;
    void onOk() override;             // every page that was shown must let go of its values
    bool hasUnsaved() const override; // once the user has done something on a page

private:
    bool leave(int page); // false: it keeps the user
    void showButtons();

    Kind kind;
    int first = 0;
};
