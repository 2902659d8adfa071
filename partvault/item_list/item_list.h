#pragma once

#include "partvault/item_list/item_table.h"

#include <QTableView>

#include <functional>
#include <set>

// A table of the catalogue, edited cell by cell. The first click on a row selects it; the second, or Enter,
// opens the cell. In an editor Tab and Enter go on to the next cell, Shift+Tab goes back, the arrows leave it
// and Esc drops what was typed. A click on a column's head sorts by it.
class PARTVAULT_API ItemList : public QTableView {
public:
    ItemList(CDatabase& database, QStringList hiddenFields);

    void bind(const ItemQuery& query); // nothing is selected afterwards
    void clearRows();
    void widenColumns(); // for what they hold

    int selectedId() const; // ItemTable::kNoId for none
    void selectId(int id);
    void removeSelected();

    ItemTable items;
    // Onwards from the last column of the last row: the owner may add a row. Where hidden columns follow the
    // last cell that can be edited, nothing happens.
    std::function<void()> onPastLastRow;

    // From the cell whose editor has just closed.
    void editNeighbour(int step); // 1: the next that can be edited, -1: the one before
    void moveCellCursor(int key);

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void sortBy(int column);
    void setUpColumns();
    bool canEdit(const QModelIndex& cell) const;
    void editCell(const QModelIndex& cell);
    QModelIndex editableNeighbour(const QModelIndex& cell, int step) const;

    QStringList hiddenFields;
    std::set<int> ascending; // the columns that were last sorted that way
    int lastClickedId = ItemTable::kNoId;
    QPersistentModelIndex clickedAgain; // opens when the button comes up
};
