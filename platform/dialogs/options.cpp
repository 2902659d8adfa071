#include "platform/dialogs/dialog_window.h"
#include "platform/dialogs/rows.h"

#include <QComboBox>
#include <QLineEdit>
#include <QPainter>
#include <QPlainTextEdit>
#include <QStyledItemDelegate>
#include <QTableWidget>

// What a control can be told while its dialog is put together.

namespace {

class FocusWatch : public QObject {
public:
    explicit FocusWatch(DialogNode* node) : QObject(node->widget), node(node) {}

    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() == QEvent::FocusOut && node->focusLost)
            node->focusLost();
        return false;
    }

private:
    DialogNode* node;
};

// A list whose rows hold tabs: each piece at its stop.
class TabbedRows : public QStyledItemDelegate {
public:
    TabbedRows(QObject* parent, std::vector<int> stops)
        : QStyledItemDelegate(parent), stops(std::move(stops)) {}

    void paint(QPainter* painter, const QStyleOptionViewItem& option,
               const QModelIndex& index) const override {
        const QStringList pieces = index.data().toString().split(QLatin1Char('\t'));
        for (int i = 0; i < pieces.size(); i++) {
            QStyleOptionViewItem cell = option;
            cell.rect.setLeft(option.rect.left() + stop(i));
            piece = pieces[i];
            QStyledItemDelegate::paint(painter, cell, index);
        }
    }

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override {
        QStyledItemDelegate::initStyleOption(option, index);
        option->text = piece;
    }

private:
    int stop(int i) const {
        constexpr int kFurtherStops = 80;
        const int last = int(stops.size());
        return i == 0 ? 0 : i <= last ? stops[i - 1] : stops.back() + (i - last) * kFurtherStops;
    }

    std::vector<int> stops;
    mutable QString piece;
};

// A row or column stands for all that is in it.
void forWidgets(const DialogNode* node, const std::function<void(QWidget*)>& apply) {
    if (node->widget)
        return apply(node->widget);
    for (const DialogNode* child : node->children)
        forWidgets(child, apply);
}

} // namespace

Control Control::onChange(std::function<void()> handler) {
    node->changeHandlers.push_back({std::move(handler), false});
    return *this;
}

Control Control::onAnyChange(std::function<void()> handler) {
    node->changeHandlers.push_back({std::move(handler), true});
    return *this;
}

Control Control::onFocusLost(std::function<void()> handler) {
    node->focusLost = std::move(handler);
    forWidgets(node, [this](QWidget* widget) { widget->installEventFilter(new FocusWatch(node)); });
    return *this;
}

Control Control::onClick(std::function<void()> handler) {
    node->click = std::move(handler);
    return *this;
}

Control Control::onDoubleClick(std::function<void()> handler) {
    node->doubleClick = std::move(handler);
    return *this;
}

Control Control::onHeaderClick(std::function<void(int)> handler) {
    node->headerClick = std::move(handler);
    return *this;
}

Control Control::onMouse(std::function<void(Mouse, QPoint)> handler) {
    node->mouse = std::move(handler);
    return *this;
}

Control Control::onPaint(std::function<void(QPainter&, QSize)> handler) {
    if (auto* picture = dynamic_cast<Picture*>(node->widget))
        picture->paint = std::move(handler);
    return *this;
}

Control Control::range(double lowest, double highest) {
    node->lowest = lowest;
    node->highest = highest;
    return *this;
}

Control Control::decimals(int count) {
    node->decimals = count;
    return *this;
}

Control Control::limit(int characters) {
    if (auto* line = qobject_cast<QLineEdit*>(node->widget))
        line->setMaxLength(characters);
    return *this;
}

Control Control::readOnly() {
    if (auto* line = qobject_cast<QLineEdit*>(node->widget)) {
        line->setReadOnly(true);
        QPalette colours = line->palette(); // a white field asks to be typed into
        colours.setColor(QPalette::Base, colours.color(QPalette::Window));
        line->setPalette(colours);
    }
    if (auto* page = qobject_cast<QPlainTextEdit*>(node->widget))
        page->setReadOnly(true);
    return *this;
}

Control Control::lines(int count) {
    if (qobject_cast<QLineEdit*>(node->widget)) {
        auto* page = new QPlainTextEdit(node->widget->parentWidget());
        page->setTabChangesFocus(true);
        page->setMinimumWidth(node->widget->minimumWidth());
        QObject::connect(page, &QPlainTextEdit::textChanged, [node = node] { node->changed(true); });
        delete node->widget;
        node->widget = page;
    }
    if (node->widget)
        node->widget->setFixedHeight(count * rowHeight(*node->widget) + 2 * kFrameWidth);
    // It has that height from now on: a row may be chosen, and scrolled to, before the window is there.
    if (auto* table = dynamic_cast<Table*>(node->widget)) {
        table->wanted.setHeight(table->minimumHeight());
        table->setMaximumHeight(QWIDGETSIZE_MAX);
    }
    return *this;
}

Control Control::editable() {
    if (auto* box = qobject_cast<QComboBox*>(node->widget)) {
        box->setEditable(true);
        box->setInsertPolicy(QComboBox::NoInsert);
        box->setCompleter(nullptr); // it would turn a typed "1" into the entry "12"
        box->clearEditText();
        QObject::connect(box, &QComboBox::editTextChanged, [node = node] { node->changed(true); });
    }
    return *this;
}

Control Control::sorted() {
    node->sorted = true;
    Rows rows(node);
    const QStringList texts = rows.texts();
    rows.clear();
    for (const QString& text : texts)
        rows.insert(-1, {text});
    return *this;
}

Control Control::multi() {
    if (auto* table = qobject_cast<QTableWidget*>(node->widget))
        table->setSelectionMode(QAbstractItemView::ExtendedSelection);
    return *this;
}

Control Control::tabStops(std::vector<int> pixels) {
    if (auto* table = qobject_cast<QTableWidget*>(node->widget); table && !pixels.empty())
        table->setItemDelegate(new TabbedRows(table, std::move(pixels)));
    return *this;
}

Control Control::width(int pixels) {
    forWidgets(node, [pixels](QWidget* widget) { widget->setFixedWidth(pixels); });
    return *this;
}

Control Control::height(int pixels) {
    forWidgets(node, [pixels](QWidget* widget) { widget->setFixedHeight(pixels); });
    return *this;
}

Control Control::grows() {
    forWidgets(node, [](QWidget* widget) {
        widget->setMaximumSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX);
        widget->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    });
    return *this;
}

Control Control::share(int weight) {
    node->share = weight;
    return *this;
}

Control Control::tip(const QString& text) {
    node->tip = text;
    return *this;
}

Control Control::name(const QString& name) {
    node->names << name;
    return *this;
}

Control Control::disabled() {
    forWidgets(node, [](QWidget* widget) { widget->setEnabled(false); });
    return *this;
}

Control Control::hidden() {
    forWidgets(node, [](QWidget* widget) { widget->hide(); });
    return *this;
}
