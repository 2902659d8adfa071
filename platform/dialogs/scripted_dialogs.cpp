#include "platform/dialogs/scripted_dialogs.h"

#include "platform/dialogs/dialog_window.h"
#include "platform/dialogs/driver.h"
#include "platform/dialogs/labels.h"
#include "platform/dialogs/rows.h"

#include <QApplication>
#include <QComboBox>
#include <QDir>
#include <QHeaderView>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QRegularExpression>
#include <QScrollBar>
#include <QTableWidget>

#include <algorithm>

namespace {

DialogDriver* driver = nullptr;
int refused = 0;                  // answers that fitted nothing
std::vector<Dialog*> openWindows; // those that stay open, the latest last
std::optional<QString> linePutBack;
class Hand* hand = nullptr; // answers the innermost dialog

std::optional<QString> takeLine() {
    if (linePutBack)
        return std::exchange(linePutBack, {});
    return driver ? driver->nextAnswer() : std::nullopt;
}

struct Line {
    QString target;    // between the brackets
    QStringList steps; // empty texts are possible only within one: 1011=
};

std::optional<Line> parse(const QString& text) {
    static const QRegularExpression form(QStringLiteral("^\\s*\\[([^\\]]+)\\](.*)$"));
    const QRegularExpressionMatch match = form.match(text);
    if (!match.hasMatch())
        return {};
    Line line{match.captured(1).trimmed(), {}};
    const QString rest = match.captured(2);
    QString step;
    bool quoted = false, any = false;
    for (qsizetype i = 0; i < rest.size(); i++) {
        const QChar c = rest[i];
        if (c == QLatin1Char('"') && quoted && rest.mid(i + 1, 1) == QLatin1String("\"")) {
            step += rest[++i];
        } else if (c == QLatin1Char('"')) {
            quoted = !quoted;
            any = true;
        } else if (c.isSpace() && !quoted) {
            if (any)
                line.steps << step;
            step.clear();
            any = false;
        } else {
            step += c;
            any = true;
        }
    }
    if (any)
        line.steps << step;
    return line;
}

// `[message?] yes` is passed over when no question comes.
bool isForBoxIfAny(const Line& line) { return line.target.endsWith('?'); }

QString nameOf(const Dialog& dialog) {
    const QString number =
        dialog.dialogNumber() ? QStringLiteral("%1 ").arg(dialog.dialogNumber()) : QString();
    return QStringLiteral("對話框 %1%2「%3」")
        .arg(number, dialog.className(), DialogWindow::of(dialog).title);
}

QString addressOf(const Dialog& dialog) {
    return dialog.dialogNumber() ? QString::number(dialog.dialogNumber()) : dialog.className();
}

// For whoever tries Esc or a command.
QString wayOut(const QString& target, const QString& answer) {
    return QStringLiteral("要離開,請輸入 [%1] %2").arg(target, answer);
}

bool isMeant(const Dialog& dialog, const QString& target) {
    if (target == dialog.className() || target == DialogWindow::of(dialog).title.trimmed() ||
        (dialog.dialogNumber() && target == QString::number(dialog.dialogNumber())))
        return true;
    for (const auto& node : DialogWindow::of(dialog).nodes)
        if (!node->pages.empty() && isMeant(*node->pages[node->front()], target))
            return true;
    return false;
}

// What `name?` prints.
QString readingOf(const QString& name, const DialogNode* node) {
    const Rows rows(node);
    if (rows.isList()) {
        const std::vector<int> selected = rows.selected();
        QString text = QStringLiteral("%1: %2 行").arg(name, QString::number(rows.count()));
        for (int row = 0; row < rows.count(); row++)
            text += (std::ranges::binary_search(selected, row) ? "\n> " : "\n  ") +
                    rows.shownCells(row).join(" | ");
        return text;
    }
    if (auto* button = qobject_cast<QAbstractButton*>(node->widget); button && button->isCheckable())
        return name + (button->isChecked() ? "=on" : "=off");
    const bool isTabs = rows && !qobject_cast<QComboBox*>(node->widget);
    return name + '=' + (isTabs ? rows.text(rows.current()) : textOf(node->widget));
}

QString noColumn(const DialogNode* node, const QString& title) {
    return QStringLiteral("控件 %1 沒有「%2」這一欄").arg(node->names.value(0), title);
}

// "產品資料 [雙擊復制>>]" is called 產品資料.
QString entryName(const MenuItem& item) { return plainText(item.text).section(" [", 0, 0); }

// What `menu?` prints.
QString readingOf(const std::vector<MenuItem>& items) {
    QStringList entries;
    for (const MenuItem& item : items)
        if (item.id)
            entries << (item.enabled ? plainText(item.text) : '(' + plainText(item.text) + ')');
    return "menu: " + entries.join(" | ");
}

// To a position, or by a line or a page. False for anything else.
bool scroll(QScrollBar& bar, const QString& how) {
    static const std::map<QString, QScrollBar::SliderAction> kClicks = {
        {"line-", QScrollBar::SliderSingleStepSub},
        {"line+", QScrollBar::SliderSingleStepAdd},
        {"page-", QScrollBar::SliderPageStepSub},
        {"page+", QScrollBar::SliderPageStepAdd}};
    if (const auto click = kClicks.find(how); click != kClicks.end()) {
        bar.triggerAction(click->second);
        return true;
    }
    bool isPosition = false;
    const int position = how.toInt(&isPosition);
    if (isPosition)
        bar.setValue(position);
    return isPosition;
}

// What stands behind the rows that a step names: nothing, "!" or "@@", by its length.
enum class Mark { None, Twice, Right };

Mark takeMark(QString& rows) {
    const Mark mark = rows.endsWith(QLatin1Char('!'))      ? Mark::Twice
                      : rows.endsWith(QLatin1String("@@")) ? Mark::Right
                                                           : Mark::None;
    rows.chop(int(mark));
    return mark;
}

// What shows of a row. Without columns it may part them by tabs, and is known by the whole text, too.
QStringList cellsOf(const Rows& rows, int row) {
    const QString text = rows.text(row);
    return rows.columns() > 1 ? rows.shownCells(row) : QStringList(text) + text.split(QLatin1Char('\t'));
}

// Those with the text in their first column or, as many lists begin by counting, in their second.
// "白色飾面板|18" also asks for 18 in another column, unless that is a row's own text, and "#2" is the second
// row.
std::vector<int> rowsWith(const std::vector<QStringList>& rows, const QString& text) {
    for (const QStringList& texts : {QStringList(text), text.split(QLatin1Char('|'))})
        for (const int column : {0, 1})
            for (const auto capitals : {Qt::CaseSensitive, Qt::CaseInsensitive}) {
                std::vector<int> found;
                for (size_t row = 0; row < rows.size(); row++) {
                    const auto shows = [&](const QString& one) { return rows[row].contains(one, capitals); };
                    if (!rows[row].value(column).compare(texts[0], capitals) &&
                        std::ranges::all_of(texts, shows))
                        found.push_back(int(row));
                }
                if (!found.empty())
                    return found;
            }
    const int place = text.startsWith(QLatin1Char('#')) ? text.mid(1).toInt() : 0;
    return place > 0 && place <= int(rows.size()) ? std::vector{place - 1} : std::vector<int>();
}

// "材料" or, where several can be selected, all with that text, and "材料,圖層". None when a text is missing.
std::vector<int> rowsCalled(const DialogNode* node, const QString& names) {
    const Rows shown(node);
    std::vector<QStringList> rows;
    for (int row = 0; row < shown.count(); row++)
        rows.push_back(cellsOf(shown, row));
    const auto* view = qobject_cast<QAbstractItemView*>(node->widget);
    if (!view || view->selectionMode() != QAbstractItemView::ExtendedSelection) {
        std::vector<int> called = rowsWith(rows, names);
        called.resize(std::min<size_t>(called.size(), 1));
        return called;
    }
    std::vector<int> called;
    for (QStringList left = names.split(QLatin1Char(',')); !left.isEmpty();) {
        std::vector<int> more;
        qsizetype parts = left.size(); // of the next name, which may hold commas itself
        while (parts > 0 && (more = rowsWith(rows, left.first(parts).join(QLatin1Char(',')))).empty())
            --parts;
        if (more.empty())
            return {};
        called.insert(called.end(), more.begin(), more.end());
        left.remove(0, parts);
    }
    return called;
}

// Does what a person would do with mouse and keyboard, one step after the other.
class Hand {
public:
    explicit Hand(Dialog& dialog) : dialog(dialog), outer(std::exchange(hand, this)) {}
    ~Hand() { hand = outer; }

    // `asFarAsPossible`: the first step that doesn't fit ends the line without a word.
    void answer(const QStringList& line, bool asFarAsPossible = false) {
        steps = line;
        const int refusedBefore = refused;
        while (!steps.isEmpty() && refused == refusedBefore) {
            const QString step = steps.takeFirst();
            if (!dialog.isOpen())
                return refuseAnswer(QStringLiteral("%1在「%2」之前已經關閉").arg(nameOf(dialog), step));
            const QString problem = take(step);
            if (!problem.isEmpty() && asFarAsPossible)
                steps.clear();
            else if (!problem.isEmpty())
                return refuseAnswer(QStringLiteral("%1:%2").arg(nameOf(dialog), problem));
        }
        moveFocus(nullptr);
    }

    Dialog& dialog;
    QStringList steps; // still to do

private:
    QString take(const QString& step);
    QString set(DialogNode* node, const QString& value);
    QString press(DialogNode* node);
    QString selectRows(DialogNode* node, QString rows);
    void clickRows(DialogNode* node, std::vector<int> rows, Mark mark);
    QString typeIntoCell(DialogNode* node, const QString& title, const QString& text);
    QString clickHead(DialogNode* node, const QString& title);
    QString click(DialogNode* node, QString where);
    QString clickInList(DialogNode* node, QPoint at, const QString& how);
    QString find(QString name, DialogNode*& node) const;
    QString look(DialogNode* node, const QString& name);
    QString uncover(DialogNode* node);
    QString reach(DialogNode* node);
    void moveFocus(DialogNode* node);

    Hand* outer;
    DialogNode* focused = nullptr;
};

QString Hand::find(QString name, DialogNode*& node) const {
    if (name == QLatin1String("OK"))
        name = QString::number(Dialog::OK);
    if (name == QLatin1String("Cancel"))
        name = QString::number(Dialog::CANCEL);
    node = DialogWindow::of(dialog).find(name);
    if (node && node->widget)
        return {};
    const std::vector<DialogNode*> fitting = controlsLabelled(dialog, name);
    if (fitting.empty())
        return QStringLiteral("沒有控件「%1」").arg(name);
    if (fitting.size() > 1) {
        QStringList numbers;
        for (const DialogNode* one : fitting)
            numbers << one->names.value(0);
        return QStringLiteral("有幾個控件叫「%1」,請用編號:%2").arg(name, numbers.join(QLatin1String(", ")));
    }
    node = fitting.front();
    return {};
}

// A person can't see what is hidden; the other pages of tabs are a click away.
QString Hand::uncover(DialogNode* node) {
    if (const Dialog* sheet = node->dialog->outer(); sheet && sheet->isVisible(kSheetTabs))
        Rows(DialogWindow::of(*sheet).find(kSheetTabs))
            .setCurrent(DialogWindow::of(*sheet).pageOf(node->dialog));
    if (!node->widget->isVisibleTo(dialog.window()))
        return QStringLiteral("控件 %1 沒有顯示").arg(node->names.value(0));
    return {};
}

QString Hand::reach(DialogNode* node) {
    if (const QString problem = uncover(node); !problem.isEmpty())
        return problem;
    if (!node->widget->isEnabled())
        return QStringLiteral("控件 %1 現在不能用").arg(node->names.value(0));
    moveFocus(node);
    return {};
}

QString Hand::look(DialogNode* node, const QString& name) {
    moveFocus(nullptr); // some values are worked out only when a field is left
    const QString problem = uncover(node);
    if (problem.isEmpty())
        printShown(dialog, readingOf(name, node));
    return problem;
}

void Hand::moveFocus(DialogNode* node) {
    DialogNode* before = std::exchange(focused, node);
    if (before && before != node && before->focusLost)
        before->focusLost();
}

QString Hand::take(const QString& step) {
    if (step == QLatin1String("OK") && !dialog.widget(Dialog::OK))
        return dialog.onOk(), QString();
    if (step == QLatin1String("Close"))
        return DialogWindow::of(dialog).closedByUser(), QString();
    if (step == QLatin1String("Cancel") && !dialog.widget(Dialog::CANCEL))
        return DialogWindow::of(dialog).cancelledByUser(), QString();
    if (step.startsWith(QLatin1String("menu:")) || step == QLatin1String("menu?"))
        return QStringLiteral("沒有打開菜單,不能選「%1」").arg(step);

    static const QRegularExpression mark(QStringLiteral("[=:@^]|\\?$"));
    static const QRegularExpression cellStep(QStringLiteral("^(\\d+)/([^=]+)=(.*)$"));
    const qsizetype at = step.indexOf(mark);
    const QString name = step.left(at);
    DialogNode* node = nullptr;
    if (const QString problem = find(name, node); !problem.isEmpty())
        return problem;
    if (at >= 0 && step[at] == QLatin1Char('?'))
        return look(node, name);
    if (const QString problem = reach(node); !problem.isEmpty())
        return problem;
    if (at < 0)
        return press(node);
    const QString rest = step.mid(at + 1);
    switch (step[at].toLatin1()) {
    case '=':
        return set(node, rest);
    case ':':
        if (const QRegularExpressionMatch cell = cellStep.match(rest); cell.hasMatch()) {
            const QString problem = selectRows(node, cell.captured(1));
            return problem.isEmpty() ? typeIntoCell(node, cell.captured(2), cell.captured(3)) : problem;
        }
        return selectRows(node, rest);
    case '@':
        return click(node, rest);
    default:
        return clickHead(node, rest);
    }
}

QString Hand::press(DialogNode* node) {
    auto* button = qobject_cast<QAbstractButton*>(node->widget);
    if (!button)
        return QStringLiteral("控件 %1 不是按鈕").arg(node->names.value(0));
    button->click();
    return {};
}

QString Hand::set(DialogNode* node, const QString& value) {
    const QString unfit = QStringLiteral("控件 %1 不接受「%2」").arg(node->names.value(0), value);
    if (auto* button = qobject_cast<QAbstractButton*>(node->widget)) {
        const bool on = value == QLatin1String("on");
        if (!button->isCheckable() || (!on && value != QLatin1String("off")))
            return unfit;
        if (button->isChecked() != on)
            button->click();
        return {};
    }
    if (auto* bar = qobject_cast<QScrollBar*>(node->widget))
        return scroll(*bar, value) ? QString() : unfit;
    auto* line = qobject_cast<QLineEdit*>(node->widget);
    auto* page = qobject_cast<QPlainTextEdit*>(node->widget);
    auto* box = qobject_cast<QComboBox*>(node->widget);
    if (line || page) {
        if (line ? line->isReadOnly() : page->isReadOnly())
            return unfit;
        const bool same = textOf(node->widget) == value;
        setTextOf(node->widget, value);
        if (same) // typing it again is a change too
            node->changed(true);
        return {};
    }
    const Rows rows(node);
    if (!rows)
        return unfit;
    QString names = value;
    Mark mark = Mark::None;
    std::vector<int> wanted = rowsCalled(node, names);
    if (wanted.empty() && rows.isList()) {
        mark = takeMark(names); // which may as well belong to a row's text
        wanted = rowsCalled(node, names);
    }
    if (!wanted.empty())
        clickRows(node, wanted, mark);
    else if (box && box->isEditable())
        box->setEditText(value);
    else
        return unfit + QStringLiteral(",可選的有:") +
               (rows.isList() ? readingOf(node->names.value(0), node)
                              : rows.texts().join(QLatin1String(", ")));
    return {};
}

// "3" selects the third row, "1,3-5" several, "3!" double-clicks it, "3@@" clicks it with the right button.
QString Hand::selectRows(DialogNode* node, QString text) {
    const Mark mark = takeMark(text);
    const Rows rows(node);
    std::vector<int> wanted;
    for (const QString& numbers : text.split(QLatin1Char(','), Qt::SkipEmptyParts)) {
        const int first = numbers.section(QLatin1Char('-'), 0, 0).toInt();
        const int last = numbers.section(QLatin1Char('-'), -1).toInt();
        if (first < 1 || last < first || last > rows.count())
            return QStringLiteral("控件 %1 沒有第 %2 行,共有 %3 行")
                .arg(node->names.value(0), numbers)
                .arg(rows.count());
        for (int number = first; number <= last; ++number)
            wanted.push_back(number - 1);
    }
    clickRows(node, wanted, mark);
    return {};
}

// None where the click goes beside them.
void Hand::clickRows(DialogNode* node, std::vector<int> wanted, Mark mark) {
    Rows rows(node);
    if (mark == Mark::Twice)
        wanted.resize(std::min<size_t>(wanted.size(), 1));
    rows.select(wanted);
    if (node->click && !wanted.empty())
        node->click();
    if (mark == Mark::Twice && !wanted.empty())
        node->doubleClicked();
    if (mark == Mark::Right && node->mouse) {
        auto* view = qobject_cast<QAbstractItemView*>(node->widget);
        node->mouse(Mouse::Right, view ? view->visualRect(rows.cell(rows.current())).center() : QPoint());
    }
}

// In the selected row, through the editor that a person would get.
QString Hand::typeIntoCell(DialogNode* node, const QString& title, const QString& text) {
    const Rows rows(node);
    const int column = rows.columnTitled(title);
    if (column < 0)
        return noColumn(node, title);
    auto* view = static_cast<QAbstractItemView*>(node->widget);
    const QModelIndex cell = rows.cell(rows.current(), column);
    if (!qobject_cast<QTableWidget*>(view) && cell.flags() & Qt::ItemIsEditable)
        view->edit(cell);
    QWidget* editor = view->indexWidget(cell);
    if (!editor)
        return QStringLiteral("控件 %1 的「%2」不能修改").arg(node->names.value(0), title);
    if (auto* box = qobject_cast<QComboBox*>(editor))
        box->setCurrentText(text);
    else
        setTextOf(editor, text);
    const auto* box = qobject_cast<QComboBox*>(editor);
    const bool fits = !box || box->isEditable() || box->currentText() == text;
    if (fits)
        Q_EMIT view->itemDelegate()->commitData(editor);
    Q_EMIT view->itemDelegate()->closeEditor(editor);
    return fits ? QString()
                : QStringLiteral("控件 %1 的「%2」不接受「%3」").arg(node->names.value(0), title, text);
}

// By its title or its number.
QString Hand::clickHead(DialogNode* node, const QString& title) {
    const Rows rows(node);
    int column = rows.columnTitled(title);
    if (column < 0)
        column = title.toInt() - 1;
    auto* table = qobject_cast<QTableView*>(node->widget);
    if (!table || column < 0 || column >= rows.columns())
        return noColumn(node, title);
    Q_EMIT table->horizontalHeader()->sectionClicked(column);
    return {};
}

// The point counts from the corner of the first row. Below the last one nothing is selected.
QString Hand::clickInList(DialogNode* node, QPoint at, const QString& how) {
    auto* view = static_cast<QAbstractItemView*>(node->widget);
    view->scrollToTop();
    const int row = Rows(node).rowOf(view->indexAt(at));
    return selectRows(node, (row < 0 ? QString() : QString::number(row + 1)) + how);
}

// "40,60" clicks there, "40,60!" twice, "@40,60" with the right button.
QString Hand::click(DialogNode* node, QString text) {
    const bool right = text.startsWith(QLatin1Char('@')), twice = text.endsWith(QLatin1Char('!'));
    const QStringList numbers =
        text.remove(QLatin1Char('@')).remove(QLatin1Char('!')).split(QLatin1Char(','));
    const QPoint at(numbers.value(0).toInt(), numbers.value(1).toInt());
    if (numbers.size() == 2 && Rows(node).isList())
        return clickInList(node, at, right ? "@@" : twice ? "!" : "");
    if (numbers.size() != 2 || !node->widget->rect().contains(at))
        return QStringLiteral("點 %1 不在控件 %2 之內").arg(text, node->names.value(0));
    const Qt::MouseButton button = right ? Qt::RightButton : Qt::LeftButton;
    const auto send = [&](QEvent::Type type) {
        QMouseEvent event(type, at, node->widget->mapToGlobal(at), button, button, Qt::NoModifier);
        QApplication::sendEvent(node->widget, &event);
    };
    send(QEvent::MouseButtonPress);
    send(QEvent::MouseButtonRelease);
    if (twice) {
        send(QEvent::MouseButtonDblClick);
        send(QEvent::MouseButtonRelease);
    }
    return {};
}

void cancel(Dialog& dialog) {
    // A loop that shows its dialog until it isn't cancelled would never end.
    constexpr int kMostCancelled = 10000;
    static int cancelled = 0;
    if (++cancelled > kMostCancelled)
        qFatal("%s is shown again and again, whatever it is answered", qUtf8Printable(nameOf(dialog)));
    dialog.onCancel();
    dialog.endDialog(Dialog::CANCEL);
}

} // namespace

void setDialogDriver(DialogDriver* newDriver) {
    driver = newDriver;
    linePutBack.reset();
}

DialogDriver* dialogDriver() { return driver; }

bool isDialogAnswer(const QString& line) { return parse(line).has_value(); }

bool isBoxAnswer(const QString& text, const QString& box) {
    const std::optional<Line> line = parse(text);
    return line && (line->target == box || line->target == box + '?');
}

bool isBoxAwaited(const QString& box) {
    return linePutBack ? isBoxAnswer(*linePutBack, box) : !driver || driver->awaits(box);
}

bool answerOpenWindow(const QString& text) {
    const std::optional<Line> line = parse(text);
    if (!line)
        return false;
    const auto window = std::find_if(openWindows.rbegin(), openWindows.rend(),
                                     [&](const Dialog* dialog) { return isMeant(*dialog, line->target); });
    if (window == openWindows.rend())
        return isForBoxIfAny(*line);
    photograph(*(*window)->window(), (*window)->className());
    Hand(**window).answer(line->steps);
    return true;
}

void printShown(const Dialog& dialog, const QString& text) {
    const QString title = DialogWindow::of(dialog).title;
    if (driver && !text.isEmpty())
        driver->tell(QStringLiteral("[%1] %2").arg(title.isEmpty() ? dialog.className() : title, text));
}

bool isScripted() { return driver; }

void refuseAnswer(const QString& reason) {
    refused++;
    if (driver)
        driver->fail(reason);
}

void answerDialog(Dialog& dialog) {
    Hand fingers(dialog);
    while (dialog.isOpen()) {
        const std::optional<QString> text = takeLine();
        if (!text)
            return cancel(dialog);
        const std::optional<Line> line = parse(*text);
        if (line && isMeant(dialog, line->target))
            fingers.answer(line->steps);
        else if (line && line->target.endsWith('?') && isMeant(dialog, line->target.chopped(1)))
            fingers.answer(line->steps, true);
        else if (!answerOpenWindow(*text))
            refuseAnswer(QStringLiteral("%1在等待回答,不能用:%2。%3")
                             .arg(nameOf(dialog), *text, wayOut(addressOf(dialog), "Cancel")));
    }
}

int answerMenu(const std::vector<MenuItem>& items) {
    const QString prefix = QStringLiteral("menu:");
    if (!hand)
        return 0;
    if (hand->steps.value(0) == QLatin1String("menu?")) {
        hand->steps.removeFirst();
        printShown(hand->dialog, readingOf(items));
    }
    // The choice may stand on the next line, unless that may as well be a command.
    if (hand->steps.isEmpty() && !std::ranges::count(openWindows, &hand->dialog)) {
        const std::optional<QString> text = takeLine();
        const std::optional<Line> line = text ? parse(*text) : std::nullopt;
        if (line && isMeant(hand->dialog, line->target) && line->steps.value(0).startsWith(prefix))
            hand->steps = line->steps;
        else
            linePutBack = text;
    }
    if (!hand->steps.value(0).startsWith(prefix))
        return 0;
    const QString entry = hand->steps.takeFirst().mid(prefix.size());
    for (const MenuItem& item : items)
        if (item.id && item.enabled && (entry == QString::number(item.id) || entry == entryName(item)))
            return item.id;
    refuseAnswer(QStringLiteral("菜單裏沒有可以選的 %1").arg(entry));
    return 0;
}

std::optional<QString> answerBox(const QString& box, const QString& asked, const QString& cancelled) {
    while (const std::optional<QString> text = takeLine()) {
        const std::optional<Line> line = parse(*text);
        if (isBoxAnswer(*text, box))
            return line->steps.join(QLatin1Char(' '));
        if (!line || !isForBoxIfAny(*line))
            refuseAnswer(QStringLiteral("「%1」在等待 [%2],不能用:%3。%4")
                             .arg(asked, box, *text, wayOut(box, cancelled)));
    }
    return {};
}

void noteOpenWindow(Dialog* dialog, bool open) {
    std::erase(openWindows, dialog);
    if (open)
        openWindows.push_back(dialog);
}

void photograph(QWidget& window, const QString& name) {
    static const QString folder = qEnvironmentVariable("KIV_PHOTOS");
    static std::map<QString, int> taken;
    if (folder.isEmpty() || !QDir().mkpath(folder))
        return;
    const QSize needed = window.sizeHint(); // Qt would take two thirds of the screen at most
    window.resize(window.testAttribute(Qt::WA_Resized) ? window.size().expandedTo(needed) : needed);
    window.grab().save(QStringLiteral("%1/%2-%3.png").arg(folder, name).arg(++taken[name]));
}
