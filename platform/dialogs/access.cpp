#include "platform/dialogs/dialog_window.h"
#include "platform/dialogs/rows.h"
#include "platform/dialogs/sort_arrow.h"
#include "platform/leading_number.h"
#include "platform/one_line.h"
#include "platform/plain_number.h"

#include <QComboBox>
#include <QGroupBox>
#include <QIcon>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QRegularExpression>
#include <QScrollBar>
#include <QTableView>

#include <numeric>

// Reading and setting controls by their ids while the dialog is shown.

QString plainText(QString text) {
    static const QRegularExpression mark(QStringLiteral("&(.)"));
    return text.replace(mark, QStringLiteral("\\1"));
}

QString shortestText(double value, int decimals) {
    constexpr int kSureDigits = 15;
    if (decimals >= 0)
        return fixedText(value, decimals);
    return QString::number(value == 0 ? 0 : value, 'g', kSureDigits); // no "-0"
}

// An edit keeps the line ends of a pasted text without showing them, also that of a choice.
QString textOf(const QWidget* widget) {
    if (auto* line = qobject_cast<const QLineEdit*>(widget))
        return onOneLine(line->text());
    if (auto* page = qobject_cast<const QPlainTextEdit*>(widget))
        return page->toPlainText();
    if (auto* label = qobject_cast<const QLabel*>(widget))
        return label->text();
    if (auto* button = qobject_cast<const QAbstractButton*>(widget))
        return button->text();
    if (auto* group = qobject_cast<const QGroupBox*>(widget))
        return group->title();
    if (auto* box = qobject_cast<const QComboBox*>(widget))
        return box->isEditable() ? onOneLine(box->currentText()) : box->currentText();
    if (auto* bar = qobject_cast<const QScrollBar*>(widget))
        return QStringLiteral("%1/%2").arg(bar->value()).arg(bar->maximum());
    return widget ? widget->accessibleDescription() : QString();
}

void setTextOf(QWidget* widget, const QString& text) {
    if (auto* line = qobject_cast<QLineEdit*>(widget))
        line->setText(text);
    else if (auto* page = qobject_cast<QPlainTextEdit*>(widget))
        page->setPlainText(text);
    else if (auto* label = qobject_cast<QLabel*>(widget))
        label->setText(label->buddy() ? text : plainText(text));
    else if (auto* button = qobject_cast<QAbstractButton*>(widget))
        button->setText(text);
    else if (auto* group = qobject_cast<QGroupBox*>(widget))
        group->setTitle(text);
    else if (auto* box = qobject_cast<QComboBox*>(widget); box && box->isEditable())
        box->setEditText(text);
}

void DialogNode::changed(bool byUser) {
    if (byUser && DialogWindow::of(*dialog).programmatic)
        return;
    if (byUser && !Rows(this).isList()) // there he has only selected something
        used();
    const std::vector<Handler> handlers = changeHandlers;
    for (const Handler& handler : handlers)
        if (byUser || handler.always)
            handler.run();
}

void DialogNode::used() { DialogWindow::of(*dialog).hasInput = true; }

void DialogNode::doubleClicked() {
    if (!doubleClick)
        return;
    used();
    doubleClick();
}

void DialogWindow::programSets(DialogNode* node, const std::function<void()>& set) {
    if (!node)
        return;
    {
        const Quiet quiet(node);
        set();
    }
    node->changed(false);
}

DialogNode* DialogWindow::find(const QString& name) const {
    if (name.isEmpty())
        return nullptr;
    for (const auto& node : nodes)
        if (node->names.contains(name))
            return node.get();
    for (const auto& node : nodes) {
        if (node->pages.empty())
            continue;
        if (DialogNode* found = of(*node->pages[node->front()]).find(name))
            return found;
        for (Dialog* page : node->pages)
            if (DialogNode* found = of(*page).find(name))
                return found;
    }
    return nullptr;
}

QWidget* Dialog::widget(ControlId id) const {
    const DialogNode* node = d->find(id.key);
    return node ? node->widget : nullptr;
}

void Dialog::enable(ControlId id, bool on) {
    if (QWidget* control = widget(id))
        control->setEnabled(on);
}

void Dialog::setVisible(ControlId id, bool on) {
    if (QWidget* control = widget(id))
        control->setVisible(on);
}

void Dialog::describe(ControlId id, const QString& text) {
    if (QWidget* control = widget(id))
        control->setAccessibleDescription(text);
}

void Dialog::setScrollRange(ControlId id, int last, int lineStep, int pageStep) {
    auto* bar = qobject_cast<QScrollBar*>(widget(id));
    if (!bar)
        return;
    const Quiet quiet(d->find(id.key));
    bar->setRange(0, std::max(last, 0));
    bar->setSingleStep(std::max(lineStep, 1));
    bar->setPageStep(std::max(pageStep, 1));
    bar->setEnabled(last > 0);
}

void Dialog::focus(ControlId id) {
    const DialogNode* node = d->find(id.key);
    if (QWidget* control = widget(id))
        control->setFocus();
    if (auto* line = node && node->isNumber ? qobject_cast<QLineEdit*>(node->widget) : nullptr)
        line->selectAll(); // what is typed now replaces it; an expression goes on where it ends
}

bool Dialog::isEnabled(ControlId id) const {
    const QWidget* control = widget(id);
    return control && control->isEnabled();
}

bool Dialog::isVisible(ControlId id) const {
    const QWidget* control = widget(id);
    return control && !control->isHidden();
}

QString Dialog::text(ControlId id) const {
    const DialogNode* node = d->find(id.key);
    const Rows rows(node);
    if (!node || (rows && !qobject_cast<QComboBox*>(node->widget)))
        return rows.text(rows.current());
    return textOf(node->widget);
}

void Dialog::setText(ControlId id, const QString& text) {
    DialogNode* node = d->find(id.key);
    d->programSets(node, [node, &text] {
        Rows rows(node);
        if (rows)
            rows.setCurrent(rows.find(text));
        setTextOf(node->widget, text);
    });
}

double Dialog::number(ControlId id) const { return leadingNumber(plainNumber(text(id))); }

void Dialog::setNumber(ControlId id, double value, int decimals) {
    setText(id, shortestText(value, decimals));
}

bool Dialog::isChecked(ControlId id) const {
    const auto* button = qobject_cast<QAbstractButton*>(widget(id));
    return button && button->isChecked();
}

void Dialog::setChecked(ControlId id, bool on) {
    DialogNode* node = d->find(id.key);
    if (auto* button = qobject_cast<QAbstractButton*>(widget(id)))
        d->programSets(node, [button, on] { button->setChecked(on); });
}

void Dialog::setPixmap(ControlId id, const QPixmap& pixmap) {
    QWidget* control = widget(id);
    if (auto* picture = dynamic_cast<Picture*>(control)) {
        picture->setPixmap(pixmap);
    } else if (auto* button = qobject_cast<QAbstractButton*>(control)) {
        button->setIcon(QIcon(pixmap));
        button->setIconSize(pixmap.deviceIndependentSize().toSize());
    }
}

void Dialog::repaint(ControlId id) {
    if (QWidget* control = widget(id))
        control->update();
}

QSize Dialog::size(ControlId id) const {
    const QWidget* control = widget(id);
    return control ? control->size() : QSize();
}

int Dialog::index(ControlId id) const {
    const DialogNode* node = d->find(id.key);
    if (node && !node->pages.empty())
        return node->front();
    return Rows(node).current();
}

void Dialog::setIndex(ControlId id, int row) {
    DialogNode* node = d->find(id.key);
    if (node && !node->pages.empty())
        d->showPage(node, row);
    else
        d->programSets(node, [node, row] { Rows(node).setCurrent(row); });
}

std::vector<int> Dialog::selectedRows(ControlId id) const { return Rows(d->find(id.key)).selected(); }

void Dialog::selectRows(ControlId id, const std::vector<int>& rows) {
    DialogNode* node = d->find(id.key);
    d->programSets(node, [node, &rows] { Rows(node).select(rows); });
}

int Dialog::rowCount(ControlId id) const { return Rows(d->find(id.key)).count(); }

QString Dialog::rowText(ControlId id, int row, int column) const {
    return Rows(d->find(id.key)).text(row, column);
}

void Dialog::setRowText(ControlId id, int row, const QString& text, int column) {
    Rows(d->find(id.key)).setText(row, column, text);
}

QStringList Dialog::rows(ControlId id) const { return Rows(d->find(id.key)).texts(); }

void Dialog::setRows(ControlId id, const QStringList& rows) {
    clearRows(id);
    for (const QString& row : rows)
        addRow(id, row);
}

int Dialog::addRow(ControlId id, const QString& text) { return insertRow(id, -1, {text}); }

int Dialog::addRow(ControlId id, const QStringList& cells) { return insertRow(id, -1, cells); }

// Rows that come and go say nothing to the handlers: the program does it, and selects afterwards.
int Dialog::insertRow(ControlId id, int row, const QStringList& cells) {
    DialogNode* node = d->find(id.key);
    const Quiet quiet(node);
    return node ? Rows(node).insert(row, cells) : -1;
}

void Dialog::removeRow(ControlId id, int row) {
    DialogNode* node = d->find(id.key);
    const Quiet quiet(node);
    Rows(node).remove(row);
}

void Dialog::clearRows(ControlId id) {
    DialogNode* node = d->find(id.key);
    const Quiet quiet(node);
    Rows(node).clear();
}

int Dialog::findRow(ControlId id, const QString& text) const { return Rows(d->find(id.key)).find(text); }

int Dialog::findRowBeginning(ControlId id, const QString& text) const {
    return Rows(d->find(id.key)).find(text, true);
}

int Dialog::rowData(ControlId id, int row) const { return Rows(d->find(id.key)).data(row); }

void Dialog::setRowData(ControlId id, int row, int data) { Rows(d->find(id.key)).setData(row, data); }

void Dialog::setRowIcon(ControlId id, int row, const QIcon& icon) {
    Rows(d->find(id.key)).setIcon(row, icon);
}

QStringList Dialog::rowCells(ControlId id, int row) const {
    const Rows rows(d->find(id.key));
    QStringList cells;
    for (int column = 0; column < rows.columns(); column++)
        cells << rows.text(row, column);
    return cells;
}

void Dialog::setRowCells(ControlId id, int row, const QStringList& cells) {
    for (int column = 0; column < cells.size(); column++)
        setRowText(id, row, cells[column], column);
}

void Dialog::sortRows(ControlId id, const std::function<bool(int, int)>& before) {
    std::vector<int> order(rowCount(id));
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, before);
    DialogNode* node = d->find(id.key);
    const Quiet quiet(node);
    Rows(node).reorder(order);
}

void Dialog::swapRows(ControlId id, int a, int b) {
    const auto placeOf = [=](int row) { return row == a ? b : row == b ? a : row; };
    sortRows(id, [&](int first, int second) { return placeOf(first) < placeOf(second); });
}

void Dialog::showSortArrow(ControlId id, int column, bool ascending) {
    if (const auto* table = qobject_cast<QTableView*>(widget(id)))
        ::showSortArrow(*table->horizontalHeader(), column, ascending);
}
