#include "partvault/item_list/cell_editors.h"

#include "partvault/item_list/item_list.h"

#include <QComboBox>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QLineEdit>

namespace {

// Null for a pure choice.
QLineEdit* lineOf(QWidget* editor) {
    const auto* box = qobject_cast<QComboBox*>(editor);
    return box ? box->lineEdit() : static_cast<QLineEdit*>(editor);
}

// Sideways the arrows first move through the text; up and down they go through a box's entries.
bool leavesCell(QWidget* editor, const QKeyEvent& key) {
    if (key.modifiers() & ~Qt::KeypadModifier)
        return false;
    const QLineEdit* line = lineOf(editor);
    switch (key.key()) {
    case Qt::Key_Left:
        return !line || (!line->hasSelectedText() && line->cursorPosition() == 0);
    case Qt::Key_Right:
        return !line || (!line->hasSelectedText() && line->cursorPosition() == line->text().size());
    case Qt::Key_Up:
    case Qt::Key_Down:
        return line == editor;
    default:
        return false;
    }
}

} // namespace

CellEditors::CellEditors(ItemList& list) : QStyledItemDelegate(&list), list(list) {}

// The cell that Enter would open stands out from its selected row.
void CellEditors::initStyleOption(QStyleOptionViewItem* option, const QModelIndex& cell) const {
    QStyledItemDelegate::initStyleOption(option, cell);
    const bool isCursor = option->state & QStyle::State_HasFocus && option->state & QStyle::State_Selected;
    if (isCursor && !list.items.readOnly)
        option->palette.setColor(QPalette::Highlight, option->palette.color(QPalette::Highlight).darker());
}

QWidget* CellEditors::createEditor(QWidget* parent, const QStyleOptionViewItem&,
                                   const QModelIndex& cell) const {
    const ItemTable::Editing editing = list.items.editing(cell.column());
    if (editing == ItemTable::Editing::Number) {
        auto* line = new QLineEdit(parent);
        line->setAlignment(Qt::AlignCenter);
        return line;
    }
    auto* box = new QComboBox(parent);
    box->addItems(list.items.choices(cell.column()));
    if (editing == ItemTable::Editing::Text) {
        box->setEditable(true);
        box->setInsertPolicy(QComboBox::NoInsert);
        box->setCompleter(nullptr); // it would keep the capitals as they were typed
        connect(box->lineEdit(), &QLineEdit::textEdited, this, [this, box] { complete(*box); });
    }
    return box;
}

// What is added stays selected, so that typing on replaces it.
void CellEditors::complete(QComboBox& box) const {
    QLineEdit& line = *box.lineEdit();
    const QString typed = line.text();
    if (std::exchange(staysAsTyped, false) || typed.isEmpty() || line.cursorPosition() < typed.size())
        return;
    if (const int entry = box.findText(typed, Qt::MatchStartsWith); entry >= 0) {
        line.setText(box.itemText(entry));
        line.setSelection(int(typed.size()), int(line.text().size()));
    }
}

void CellEditors::setEditorData(QWidget* editor, const QModelIndex& cell) const {
    const QString text = cell.data().toString();
    if (auto* box = qobject_cast<QComboBox*>(editor)) {
        box->setCurrentIndex(box->findText(text));
        box->setPlaceholderText(text); // a value that isn't in the list stays until another is chosen
    }
    if (QLineEdit* line = lineOf(editor)) {
        line->setText(text);
        line->selectAll();
    }
}

void CellEditors::setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& cell) const {
    const QLineEdit* line = lineOf(editor);
    const QString text = line ? line->text() : static_cast<QComboBox*>(editor)->currentText();
    const bool isNothingChosen = !line && text.isEmpty();
    wasStored = isNothingChosen || model->setData(cell, text, Qt::EditRole);
}

void CellEditors::updateEditorGeometry(QWidget* editor, const QStyleOptionViewItem& option,
                                       const QModelIndex&) const {
    constexpr int kForFrame = 2;
    editor->setGeometry(option.rect.adjusted(-1, -kForFrame, 1, kForFrame));
}

bool CellEditors::eventFilter(QObject* editor, QEvent* event) {
    // To complete the text would end what is being composed. A click elsewhere has ended that already, and
    // nobody would see what was added.
    if (event->type() == QEvent::InputMethod)
        staysAsTyped = !static_cast<QInputMethodEvent*>(event)->preeditString().isEmpty() ||
                       QGuiApplication::mouseButtons();
    const bool isKey = event->type() == QEvent::KeyPress;
    if (isKey && takeKey(static_cast<QWidget*>(editor), *static_cast<QKeyEvent*>(event)))
        return true;
    return QStyledItemDelegate::eventFilter(editor, event);
}

bool CellEditors::takeKey(QWidget* editor, const QKeyEvent& key) {
    staysAsTyped = key.key() == Qt::Key_Backspace || key.key() == Qt::Key_Delete;
    constexpr Qt::Key kOnwards[] = {Qt::Key_Tab, Qt::Key_Backtab, Qt::Key_Return, Qt::Key_Enter};
    if (std::ranges::count(kOnwards, key.key())) {
        const bool isBack = key.key() == Qt::Key_Backtab || key.modifiers() & Qt::ShiftModifier;
        if (finish(editor))
            list.editNeighbour(isBack ? -1 : 1);
        return true;
    }
    if (!leavesCell(editor, key))
        return false;
    if (finish(editor))
        list.moveCellCursor(key.key());
    return true;
}

bool CellEditors::finish(QWidget* editor) {
    wasStored = false;
    Q_EMIT commitData(editor);
    Q_EMIT closeEditor(editor);
    list.setFocus(); // it doesn't come back by itself after a message
    return wasStored;
}
