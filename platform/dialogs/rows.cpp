#include "platform/dialogs/rows.h"

#include "platform/dialogs/dialog_window.h"

#include <QComboBox>
#include <QHeaderView>
#include <QTabBar>
#include <QTableWidget>

#include <set>

namespace {

// The order of sorted lists: capitals don't matter, then the characters' codes.
bool before(const QString& a, const QString& b) {
    const int order = a.compare(b, Qt::CaseInsensitive);
    return order ? order < 0 : a < b;
}

// Rows that follow each other, as first and last: a table is slow with many ranges of one row each.
std::vector<std::pair<int, int>> runsOf(const std::vector<int>& rows, int count) {
    std::vector<std::pair<int, int>> runs;
    for (int row : std::set(rows.begin(), rows.end())) {
        if (row < 0 || row >= count)
            continue;
        if (runs.empty() || runs.back().second + 1 != row)
            runs.emplace_back(row, row);
        runs.back().second = row;
    }
    return runs;
}

} // namespace

Rows::Rows(const DialogNode* node)
    : node(node), box(node ? qobject_cast<QComboBox*>(node->widget) : nullptr),
      table(node ? qobject_cast<QTableWidget*>(node->widget) : nullptr),
      tabs(node ? qobject_cast<QTabBar*>(node->widget) : nullptr) {}

int Rows::count() const { return box ? box->count() : table ? table->rowCount() : tabs ? tabs->count() : 0; }

int Rows::columns() const { return table ? table->columnCount() : 1; }

QString Rows::text(int row, int column) const {
    if (row < 0 || row >= count())
        return {};
    if (!table)
        return box ? box->itemText(row) : tabs->tabText(row);
    const QTableWidgetItem* cell = table->item(row, column);
    return cell ? cell->text() : QString();
}

QStringList Rows::texts() const {
    QStringList all;
    for (int row = 0; row < count(); row++)
        all << text(row);
    return all;
}

QStringList Rows::shownCells(int row) const {
    QStringList cells;
    for (int place = 0; place < columns(); place++)
        if (const int column = table->horizontalHeader()->logicalIndex(place); !table->isColumnHidden(column))
            cells << text(row, column);
    return cells;
}

void Rows::setText(int row, int column, const QString& text) {
    if (row < 0 || row >= count())
        return;
    if (box)
        box->setItemText(row, text);
    else if (tabs)
        tabs->setTabText(row, text);
    else if (QTableWidgetItem* cell = table->item(row, column))
        cell->setText(text);
}

int Rows::insert(int row, const QStringList& cells) {
    const int end = count();
    const QString text = cells.value(0);
    if (row < 0 || row > end)
        row = end;
    if (node->sorted)
        for (row = 0; row < end && !before(text, this->text(row));)
            row++;
    if (box) {
        const int chosen = box->currentIndex();
        box->insertItem(row, text);
        if (chosen < 0)
            box->setCurrentIndex(-1); // a new entry isn't chosen by itself
    } else if (tabs) {
        tabs->insertTab(row, text);
    } else if (table) {
        table->insertRow(row);
        for (int column = 0; column < table->columnCount(); column++) {
            auto* cell = new QTableWidgetItem(cells.value(column));
            if (const QTableWidgetItem* title = table->horizontalHeaderItem(column))
                cell->setTextAlignment(Qt::Alignment(title->textAlignment()));
            table->setItem(row, column, cell);
        }
    }
    return row;
}

void Rows::remove(int row) {
    if (row < 0 || row >= count())
        return;
    if (box)
        box->removeItem(row);
    else if (tabs)
        tabs->removeTab(row);
    else
        table->removeRow(row);
}

void Rows::clear() {
    if (box)
        box->clear();
    else if (table)
        table->setRowCount(0);
    while (tabs && tabs->count())
        tabs->removeTab(0);
}

int Rows::find(const QString& text, bool beginning) const {
    for (int row = 0; row < count(); row++) {
        const QString entry = this->text(row);
        if (beginning ? entry.startsWith(text, Qt::CaseInsensitive)
                      : !entry.compare(text, Qt::CaseInsensitive))
            return row;
    }
    return -1;
}

int Rows::current() const {
    if (!table)
        return box ? box->currentIndex() : tabs ? tabs->currentIndex() : -1;
    const std::vector<int> rows = selected();
    return rows.empty() ? -1 : rows.front();
}

void Rows::setCurrent(int row) {
    if (row < -1 || row >= count())
        row = -1;
    if (box) {
        box->setCurrentIndex(row);
        if (row < 0 && box->isEditable())
            box->clearEditText();
    } else if (tabs) {
        tabs->setCurrentIndex(row);
    } else if (table) {
        select(row < 0 ? std::vector<int>{} : std::vector{row});
    }
}

std::vector<int> Rows::selected() const {
    std::vector<int> rows;
    if (!table)
        return current() < 0 ? rows : std::vector{current()};
    for (const QItemSelectionRange& range : table->selectionModel()->selection())
        for (int row = range.top(); range.left() == 0 && row <= range.bottom(); row++)
            rows.push_back(row);
    std::ranges::sort(rows);
    return rows;
}

void Rows::select(const std::vector<int>& rows) {
    if (!table)
        return setCurrent(rows.empty() ? -1 : rows.front());
    QItemSelection selection;
    for (const auto& [top, bottom] : runsOf(rows, count()))
        selection.select(table->model()->index(top, 0), table->model()->index(bottom, columns() - 1));
    if (!selection.isEmpty()) {
        const QModelIndex first = selection.front().topLeft();
        table->selectionModel()->setCurrentIndex(first, QItemSelectionModel::NoUpdate);
        table->scrollTo(first);
    }
    table->selectionModel()->select(selection, QItemSelectionModel::ClearAndSelect);
}

int Rows::data(int row) const {
    if (row < 0 || row >= count())
        return 0;
    if (!table)
        return box ? box->itemData(row).toInt() : tabs->tabData(row).toInt();
    return table->item(row, 0)->data(Qt::UserRole).toInt();
}

void Rows::setData(int row, int data) {
    if (row < 0 || row >= count())
        return;
    if (box)
        box->setItemData(row, data);
    else if (tabs)
        tabs->setTabData(row, data);
    else
        table->item(row, 0)->setData(Qt::UserRole, data);
}

void Rows::setIcon(int row, const QIcon& icon) {
    if (row < 0 || row >= count())
        return;
    if (box)
        box->setItemIcon(row, icon);
    else if (tabs)
        tabs->setTabIcon(row, icon);
    else
        table->item(row, 0)->setIcon(icon);
}
