/*
 * Shows the rows of an ItemTable and decides when a click or a key opens a cell. Presses, releases
 * and Enter lead to editCell, which opens a cell only if it is visible and the model lets it be
 * edited. When an editor closes, its delegate calls back to move on to a neighbour. Items are
 * remembered by id, not by row, because sorting and deleting move the rows.
 */
#include "partvault/item_list/item_list.h"

#include "partvault/item_list/cell_editors.h"
#include "platform/dialogs/sort_arrow.h"

#include <QHeaderView>
#include <QKeyEvent>
#include <QPainter>

ItemList::ItemList(CDatabase& database, QStringList hiddenFields)
    : items(database), hiddenFields(std::move(hiddenFields)) {
    constexpr int kNarrowestColumn = 16, kRowsToMeasure = 50;
    setModel(&items);
    setItemDelegate(new CellEditors(*this));
    setAlternatingRowColors(true);
    horizontalHeader()->setMinimumSectionSize(kNarrowestColumn);
    horizontalHeader()->setStretchLastSection(true);
    // Widths are measured on a sample of rows, so that a long table doesn't have to be read
    // through.
    horizontalHeader()->setResizeContentsPrecision(kRowsToMeasure);
    connect(horizontalHeader(), &QHeaderView::sectionClicked, this, &ItemList::sortBy);
}

void ItemList::bind(const ItemQuery& query) {
    clearRows();
    horizontalHeader()->setSortIndicatorShown(false);
    // Only new columns are set up afresh. When the same ones are loaded again, the widths and
    // places that the user gave them stay.
    if (items.load(query))
        setUpColumns();
    widenColumns();
}

void ItemList::setUpColumns() {
    constexpr int kNumberColumn = 50, kTextColumn = 96; // with room for what may be typed
    // The numbers in it stand for columns of the previous table.
    ascending.clear();
    for (int column = 0; column < items.columnCount(); column++) {
        const bool isHidden = hiddenFields.contains(items.title(column), Qt::CaseInsensitive);
        setColumnWidth(column,
                       items.editing(column) == ItemTable::Editing::Text ? kTextColumn : kNumberColumn);
        // A yes/no column is shown even when its title is among the hidden fields.
        setColumnHidden(column, isHidden && !items.isYesNo(column));
    }
}

void ItemList::clearRows() {
    selectionModel()->clear();
    // Otherwise the first click on a new row with the same id could count as the second.
    lastClickedId = ItemTable::kNoId;
    items.clearRows();
}

int ItemList::selectedId() const {
    const QItemSelection selection = selectionModel()->selection();
    // Without a selection the row is -1, for which idAt gives kNoId.
    return items.idAt(selection.isEmpty() ? -1 : selection.front().top());
}

void ItemList::selectId(int id) {
    const int row = items.rowOf(id);
    if (row < 0)
        return;
    // The cursor keeps its column when the row changes. Without a visible one it goes to the
    // column at the left edge, or to 0 when columnAt finds none there and gives -1.
    int column = currentIndex().column();
    if (column < 0 || isColumnHidden(column))
        column = std::max(columnAt(0), 0);
    selectionModel()->setCurrentIndex(items.index(row, column),
                                      QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
    scrollTo(currentIndex());
}

void ItemList::removeSelected() {
    // Has to be read before the selection is cleared, since it comes from it.
    const int id = selectedId();
    selectionModel()->clear(); // or the next row would be selected, and go with a second slip of the hand
    items.remove(id);
}

void ItemList::sortBy(int column) {
    // erase gives 1 when the column was last sorted upwards. So the first click on a head sorts
    // upwards, the second downwards and the third upwards again, for each column on its own.
    const bool upwards = !ascending.erase(column);
    if (upwards)
        ascending.insert(column);
    items.sort(column, upwards ? Qt::AscendingOrder : Qt::DescendingOrder);
    showSortArrow(*horizontalHeader(), column, upwards);
}

void ItemList::widenColumns() {
    constexpr int kWidestColumn = 260, kAir = 12;
    for (int column = 0; column < items.columnCount(); column++) {
        // Columns only grow here: a need of 100 asks for 112, one of 300 is held to 260, and a
        // column that is already wider stays as it is.
        const int needed = std::max(sizeHintForColumn(column), horizontalHeader()->sectionSizeHint(column));
        if (const int width = std::min(needed + kAir, kWidestColumn);
            width > columnWidth(column) && !isColumnHidden(column))
            setColumnWidth(column, width);
    }
}

// Editing.

bool ItemList::canEdit(const QModelIndex& cell) const {
    return cell.isValid() && !isColumnHidden(cell.column()) && cell.flags() & Qt::ItemIsEditable;
}

void ItemList::editCell(const QModelIndex& cell) {
    if (!canEdit(cell))
        return;
    // After editing by keyboard, one click on the same row is then enough to open a cell.
    lastClickedId = items.idAt(cell.row());
    setCurrentIndex(cell);
    scrollTo(cell);
    edit(cell);
}

// In the order in which the user has put the columns.
QModelIndex ItemList::editableNeighbour(const QModelIndex& cell, int step) const {
    const QHeaderView& head = *horizontalHeader();
    const int across = head.count();
    // The cells are numbered row by row in the visible order. With 5 columns, the last cell of row
    // 2 is 2 * 5 + 4 = 14; one step on gives 15, which is place 0 of row 3. Cells that can't be
    // edited are passed over, and past either end the result is an invalid index.
    for (int place = cell.row() * across + head.visualIndex(cell.column()) + step;
         place >= 0 && place < items.rowCount() * across; place += step) {
        if (const QModelIndex next = items.index(place / across, head.logicalIndex(place % across));
            canEdit(next))
            return next;
    }
    return {};
}

void ItemList::editNeighbour(int step) {
    const QModelIndex from = currentIndex();
    const QHeaderView& head = *horizontalHeader();
    const bool isVeryLast =
        from.row() == items.rowCount() - 1 && head.visualIndex(from.column()) == head.count() - 1;
    // The old position is taken before this call, which may move the current cell, while the
    // search below counts the rows anew and so reaches one that was just added.
    if (step > 0 && isVeryLast && onPastLastRow)
        onPastLastRow();
    editCell(editableNeighbour(from, step));
}

void ItemList::moveCellCursor(int key) {
    QKeyEvent press(QEvent::KeyPress, key, Qt::NoModifier);
    // Goes straight to the base class, past the handling of Enter in this class.
    QTableView::keyPressEvent(&press);
}

void ItemList::mousePressEvent(QMouseEvent* event) {
    const QModelIndex cell = indexAt(event->pos());
    const int id = items.idAt(cell.row());
    const bool isLeft = event->button() == Qt::LeftButton;
    // Has to be settled before the base class takes the press, because that selects the row and
    // would make a first click look like a second.
    clickedAgain = isLeft && id == lastClickedId && id == selectedId() ? cell : QModelIndex();
    if (isLeft)
        lastClickedId = id;
    if (!cell.isValid())
        clearSelection(); // the way to a new item instead of a copy
    QTableView::mousePressEvent(event);
}

void ItemList::mouseDoubleClickEvent(QMouseEvent* event) {
    if (items.readOnly)
        QTableView::mouseDoubleClickEvent(event);
    else
        mousePressEvent(event);
}

void ItemList::mouseReleaseEvent(QMouseEvent* event) {
    QTableView::mouseReleaseEvent(event);
    // Opens only when the button comes up over the cell where it went down. If both are no cell at
    // all, editCell ignores the invalid index.
    if (const QModelIndex cell = std::exchange(clickedAgain, {}); cell == indexAt(event->pos()))
        editCell(cell);
}

void ItemList::keyPressEvent(QKeyEvent* event) {
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (!isEnter || items.readOnly)
        return QTableView::keyPressEvent(event);
    // While an editor is open, Enter changes nothing here, but it is still accepted below.
    if (selectedId() != ItemTable::kNoId && state() != EditingState)
        editCell(currentIndex());
    event->accept(); // it would close the window
}

void ItemList::paintEvent(QPaintEvent* event) {
    constexpr int kAboveCaption = 6;
    QTableView::paintEvent(event);
    if (items.rowCount() > 0)
        return;
    QPainter painter(viewport());
    painter.setPen(palette().color(QPalette::Disabled, QPalette::Text));
    painter.drawText(viewport()->rect().adjusted(0, kAboveCaption, 0, 0), Qt::AlignHCenter | Qt::AlignTop,
                     "騰岳家具設計系統五金件庫");
}
