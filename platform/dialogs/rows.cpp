#include "platform/dialogs/rows.h"

#include "platform/dialogs/dialog_window.h"
#include "platform/text_encoding.h"

#include <QComboBox>
#include <QHeaderView>
#include <QScrollBar>
#include <QTabBar>
#include <QTableWidget>
#include <QTreeView>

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

void gatherNodes(const QAbstractItemModel& model, const QModelIndex& parent, QModelIndexList& nodes) {
    for (int row = 0; row < model.rowCount(parent); row++) {
        const QModelIndex node = model.index(row, 0, parent);
        nodes << node;
        gatherNodes(model, node, nodes);
    }
}

// From left to right.
std::vector<int> shownColumns(const QAbstractItemView* view) {
    std::vector<int> columns;
    if (const auto* table = qobject_cast<const QTableView*>(view)) {
        const QHeaderView& head = *table->horizontalHeader();
        for (int place = 0; place < head.count(); place++)
            if (const int column = head.logicalIndex(place); !head.isSectionHidden(column))
                columns.push_back(column);
    }
    return columns;
}

} // namespace

Rows::Rows(const DialogNode* node)
    : node(node), box(node ? qobject_cast<QComboBox*>(node->widget) : nullptr),
      view(node ? qobject_cast<QAbstractItemView*>(node->widget) : nullptr),
      table(qobject_cast<QTableWidget*>(view)), tabs(node ? qobject_cast<QTabBar*>(node->widget) : nullptr),
      isTree(qobject_cast<QTreeView*>(view)) {
    if (isTree)
        gatherNodes(*view->model(), {}, treeNodes);
}

int Rows::count() const {
    if (view)
        return isTree ? int(treeNodes.size()) : view->model()->rowCount();
    return box ? box->count() : tabs ? tabs->count() : 0;
}

int Rows::columns() const { return view ? view->model()->columnCount() : 1; }

QModelIndex Rows::cell(int row, int column) const {
    return isTree ? treeNodes.value(row) : view->model()->index(row, column);
}

int Rows::rowOf(const QModelIndex& cell) const { return isTree ? int(treeNodes.indexOf(cell)) : cell.row(); }

QString Rows::text(int row, int column) const {
    if (row < 0 || row >= count())
        return {};
    return view ? cell(row, column).data().toString() : box ? box->itemText(row) : tabs->tabText(row);
}

QStringList Rows::texts() const {
    QStringList all;
    for (int row = 0; row < count(); row++)
        all << text(row);
    return all;
}

QStringList Rows::shownCells(int row) const {
    if (isTree) {
        QString indent;
        for (QModelIndex above = cell(row).parent(); above.isValid(); above = above.parent())
            indent += QLatin1String("  ");
        return {indent + text(row)};
    }
    QStringList cells;
    for (const int column : shownColumns(view))
        cells << text(row, column);
    return cells;
}

int Rows::columnTitled(const QString& title) const {
    for (const int column : shownColumns(view))
        if (sameText(title, view->model()->headerData(column, Qt::Horizontal).toString()))
            return column;
    return -1;
}

void Rows::setText(int row, int column, const QString& text) {
    if (row < 0 || row >= count())
        return;
    if (box)
        box->setItemText(row, text);
    else if (tabs)
        tabs->setTabText(row, text);
    else if (QTableWidgetItem* cell = table ? table->item(row, column) : nullptr)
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
    else if (table)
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

void Rows::reorder(const std::vector<int>& order) {
    if (!table)
        return;
    const std::vector<int> wereSelected = selected();
    std::vector<int> nowSelected;
    std::vector<QTableWidgetItem*> cells;
    for (int place = 0; place < count(); place++) {
        if (std::ranges::binary_search(wereSelected, order[place]))
            nowSelected.push_back(place);
        for (int column = 0; column < columns(); column++)
            cells.push_back(table->takeItem(order[place], column));
    }
    for (int cell = 0; cell < int(cells.size()); cell++)
        table->setItem(cell / columns(), cell % columns(), cells[cell]);
    select(nowSelected);
}

int Rows::find(const QString& text, bool beginning) const {
    for (int row = 0; row < count(); row++) {
        const QString entry = this->text(row);
        if (beginning ? entry.startsWith(text, Qt::CaseInsensitive) : sameText(entry, text))
            return row;
    }
    return -1;
}

int Rows::current() const {
    if (!view)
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
    } else if (view) {
        select(row < 0 ? std::vector<int>{} : std::vector{row});
    }
}

std::vector<int> Rows::selected() const {
    std::vector<int> rows;
    if (!view)
        return current() < 0 ? rows : std::vector{current()};
    for (const QItemSelectionRange& range : view->selectionModel()->selection())
        for (int row = range.top(); row <= range.bottom(); row++)
            rows.push_back(rowOf(range.topLeft().sibling(row, 0)));
    std::ranges::sort(rows);
    rows.erase(std::unique(rows.begin(), rows.end()), rows.end());
    return rows;
}

void Rows::select(const std::vector<int>& rows) {
    if (!view)
        return setCurrent(rows.empty() ? -1 : rows.front());
    QItemSelection selection;
    for (const auto& [top, bottom] : runsOf(rows, count()))
        selection.select(cell(top), cell(bottom, columns() - 1));
    if (!selection.isEmpty()) {
        const QModelIndex first = selection.front().topLeft();
        const int across = view->horizontalScrollBar()->value();
        view->selectionModel()->setCurrentIndex(first, QItemSelectionModel::NoUpdate);
        view->scrollTo(first);
        if (!isTree) // the columns that the user has scrolled to, and may have sorted by, stay in sight
            view->horizontalScrollBar()->setValue(across);
    }
    view->selectionModel()->select(selection, QItemSelectionModel::ClearAndSelect);
}

int Rows::data(int row) const {
    if (row < 0 || row >= count())
        return 0;
    return (view ? cell(row).data(Qt::UserRole) : box ? box->itemData(row) : tabs->tabData(row)).toInt();
}

void Rows::setData(int row, int data) {
    if (row < 0 || row >= count())
        return;
    if (box)
        box->setItemData(row, data);
    else if (tabs)
        tabs->setTabData(row, data);
    else if (table)
        table->item(row, 0)->setData(Qt::UserRole, data);
}

void Rows::setIcon(int row, const QIcon& icon) {
    if (row < 0 || row >= count())
        return;
    if (box)
        box->setItemIcon(row, icon);
    else if (tabs)
        tabs->setTabIcon(row, icon);
    else if (table)
        table->item(row, 0)->setIcon(icon);
}
