#pragma once

#include <QString>

#include <vector>

class QComboBox;
class QIcon;
class QTabBar;
class QTableWidget;
struct DialogNode;

// The rows of a choice, list, report list or row of tabs, whichever widget shows them.
class Rows {
public:
    explicit Rows(const DialogNode* node);

    explicit operator bool() const { return box || table || tabs; }
    int count() const;
    int columns() const;
    QString text(int row, int column = 0) const;
    QStringList texts() const;
    bool isList() const { return table; }  // shows all rows, not only the chosen one
    QStringList shownCells(int row) const; // of a list, from left to right, without the hidden columns
    void setText(int row, int column, const QString& text);
    int insert(int row, const QStringList& cells); // -1: at the end, or where sorting puts it
    void remove(int row);
    void clear();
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
    QTableWidget* table;
    QTabBar* tabs;
};
