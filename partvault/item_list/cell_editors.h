/*
 * Joins the item list to its cell editors: a key that leaves an editor first commits the text to
 * the model, then closes the editor, and moves the list on only if the model took the text.
 */
#pragma once

#include <QStyledItemDelegate>

class ItemList;
class QComboBox;
class QKeyEvent;

// Draws the cells of an ItemList, makes their editors and gives these their keys.
class CellEditors : public QStyledItemDelegate {
public:
    explicit CellEditors(ItemList& list);

    QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem&,
                          const QModelIndex& cell) const override;
    void setEditorData(QWidget* editor, const QModelIndex& cell) const override;
    void setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& cell) const override;
    void updateEditorGeometry(QWidget* editor, const QStyleOptionViewItem& option,
                              const QModelIndex&) const override;

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& cell) const override;
    bool eventFilter(QObject* editor, QEvent* event) override;

private:
    void complete(QComboBox& box) const;
    bool takeKey(QWidget* editor, const QKeyEvent& key);
    bool finish(QWidget* editor); // false: the text was refused

    ItemList& list;
    // setModelData leaves its result in wasStored for finish, which resets it before each commit.
    // The event filter sets staysAsTyped for the next complete, which clears it. Both are mutable
    // because const overrides write them.
    mutable bool wasStored = false, staysAsTyped = false;
};
