#pragma once

#include <QModelIndex>
#include <QString>

#include <vector>

class QAbstractItemView;
class QComboBox;
class QIcon;
class QTabBar;
class QTableWidget;
struct DialogNode;

// The rows of a choice, list, report list, tree, table view or row of tabs, whichever widget shows them.
// Those of a tree or a table view are only read and selected here.
class Rows {
public:
    explicit Rows(const DialogNode* node);

    explicit operator bool() const { return box || view || tabs; }
    int count() const;
    int columns() const;
    QString text(int row, int column = 0) const;
    QStringList texts() const;
    bool isList() const { return view; }          // shows all rows, not only the chosen one
    QStringList shownCells(int row) const;        // of a list, from left to right, without the hidden columns
    int columnTitled(const QString& title) const; // among those that show; -1 when there is none
    QModelIndex cell(int row, int column = 0) const; // of a list
    int rowOf(const QModelIndex& cell) const;
    void setText(int row, int column, const QString& text);
    int insert(int row, const QStringList& cells); // -1: at the end, or where sorting puts it
    void remove(int row);
    void clear();
    void reorder(const std::vector<int>& order); // the rows' present places, in their new order
    int find(const QString& text, bool beginning = false) const;

    int current() const;
    void setCurrent(int row);
    std::vector<int> selected() const;
    void select(const std::vector<int>& rows);

    int data(int row) const;
    void setData(int row, int data);
    void setIcon(int row, const QIcon& icon);

private:
    const DialogNode* node;
    QComboBox* box;
    QAbstractItemView* view; // any list
    QTableWidget* table;     // a list that holds its own texts
    QTabBar* tabs;
    bool isTree;
    QModelIndexList treeNodes; // from top to bottom
};
