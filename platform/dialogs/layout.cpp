#include "platform/dialogs/dialog_window.h"

#include <QAbstractScrollArea>
#include <QButtonGroup>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QSplitter>
#include <QTabBar>

#include <algorithm>

// Rows that begin with a label share the columns of their dialog or group; the others go across.

namespace {

bool isLabel(const DialogNode* node) { return qobject_cast<QLabel*>(node->widget); }

bool sharesColumns(const DialogNode* node) {
    return node->kind == DialogNode::Row && node->children.size() > 1 && isLabel(node->children.front());
}

bool takesWidth(const DialogNode* node) {
    if (!node->widget)
        return true;
    return node->widget->sizePolicy().horizontalPolicy() == QSizePolicy::Expanding;
}

// Lists and pages take the height that is left over.
bool takesHeight(const DialogNode* node) {
    if (node->kind == DialogNode::Splitter)
        return true;
    if (node->children.empty())
        return node->widget && node->widget->sizePolicy().verticalPolicy() == QSizePolicy::Expanding;
    return std::any_of(node->children.begin(), node->children.end(), takesHeight);
}

QLayout* layoutOf(DialogNode* node);

// A button keeps its width beside a field; a label stands at the top of a list.
Qt::Alignment alignmentOf(const DialogNode* node, const DialogNode* beside) {
    if (qobject_cast<QPushButton*>(node->widget) && beside)
        return Qt::AlignLeft;
    if (isLabel(node) && beside && qobject_cast<QAbstractScrollArea*>(beside->widget))
        return Qt::AlignTop;
    if (dynamic_cast<Picture*>(node->widget) && !takesHeight(node))
        return Qt::AlignTop | Qt::AlignLeft;
    return {};
}

// Puts into a group or a splitter what belongs there.
void fill(DialogNode* node) {
    if (node->kind == DialogNode::Group)
        node->widget->setLayout(layoutOf(node));
    if (node->kind != DialogNode::Splitter)
        return;
    constexpr int kAmplePixels = 1000; // sizes that don't fit are taken as proportions
    auto* splitter = static_cast<QSplitter*>(node->widget);
    QList<int> sizes;
    for (DialogNode* child : node->children) {
        fill(child);
        QWidget* pane = child->widget;
        if (!pane) {
            pane = new QWidget;
            pane->setLayout(layoutOf(child));
        }
        splitter->addWidget(pane);
        sizes << child->share * kAmplePixels;
    }
    splitter->setSizes(sizes);
}

void put(QGridLayout* grid, DialogNode* node, int row, int column, int across, DialogNode* beside = nullptr) {
    fill(node);
    if (node->widget)
        grid->addWidget(node->widget, row, column, 1, across, alignmentOf(node, beside));
    else
        grid->addLayout(layoutOf(node), row, column, 1, across);
}

QGridLayout* stack(const std::vector<DialogNode*>& rows) {
    auto* grid = new QGridLayout;
    int line = 0, columns = 1;
    for (const DialogNode* row : rows)
        if (sharesColumns(row))
            columns = std::max(columns, int(row->children.size()));
    const auto growing = std::count_if(rows.begin(), rows.end(), takesHeight);
    for (DialogNode* row : rows) {
        grid->setRowStretch(line, growing == 1 && takesHeight(row)); // else groups would grow as well
        if (!sharesColumns(row)) {
            put(grid, row, line++, 0, columns);
            continue;
        }
        const int last = int(row->children.size()) - 1;
        for (int i = 0; i <= last; i++) {
            const bool fills = i == last && takesWidth(row->children[i]);
            put(grid, row->children[i], line, i, fills ? columns - i : 1,
                row->children[i == last ? i - 1 : i + 1]);
        }
        line++;
    }
    if (columns > 1)
        grid->setColumnStretch(columns - 1, 1);
    if (growing == 0)
        grid->setRowStretch(line, 1); // below the last row
    if (!rows.empty() && qobject_cast<QTabBar*>(rows.front()->widget))
        grid->setVerticalSpacing(0);
    return grid;
}

QLayout* sideBySide(DialogNode* node) {
    auto* grid = new QGridLayout;
    int column = 0;
    bool full = false;
    const bool right = node->kind == DialogNode::Buttons;
    if (right)
        grid->setColumnStretch(column++, 1);
    for (DialogNode* child : node->children) {
        full = full || takesWidth(child);
        put(grid, child, 0, column++, 1);
    }
    if (!full && !right)
        grid->setColumnStretch(column, 1);
    return grid;
}

QLayout* layoutOf(DialogNode* node) {
    const bool stacked = node->kind == DialogNode::Group || node->kind == DialogNode::Column;
    QLayout* layout = stacked ? stack(node->children) : sideBySide(node);
    if (node->kind != DialogNode::Group)
        layout->setContentsMargins(0, 0, 0, 0);
    return layout;
}

// A label's key (Alt and the letter) leads to what stands beside it.
void joinLabels(const std::vector<DialogNode*>& row) {
    for (size_t i = 0; i + 1 < row.size(); i++) {
        auto* label = qobject_cast<QLabel*>(row[i]->widget);
        if (label && row[i + 1]->widget && !isLabel(row[i + 1]))
            label->setBuddy(row[i + 1]->widget);
    }
}

void buildPages(const DialogNode* node) {
    for (const Dialog* page : node->pages) {
        DialogWindow::of(*page).build();
        if (DialogWindow::of(*page).body->sizePolicy().verticalPolicy() == QSizePolicy::Expanding)
            node->widget->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Expanding);
    }
}

// What depends on the order in which the controls stand: the Tab key, and the values of radio buttons.
void settle(const std::vector<DialogNode*>& controls) {
    const bool hasDefault = std::any_of(controls.begin(), controls.end(), [](const DialogNode* node) {
        return node->names.contains(QString::number(Dialog::OK)) ||
               node->names.contains(QString::number(Dialog::FINISH));
    });
    QWidget* before = nullptr;
    std::map<QButtonGroup*, int> radioPlaces;
    for (const DialogNode* node : controls) {
        if (auto* label = qobject_cast<QLabel*>(node->widget); label && !label->buddy())
            label->setText(plainText(label->text()));
        if (auto* button = qobject_cast<QRadioButton*>(node->widget); button && button->group())
            button->group()->setId(button, radioPlaces[button->group()]++);
        if (auto* button = qobject_cast<QPushButton*>(node->widget); button && !hasDefault)
            button->setAutoDefault(false); // else Enter would press the first one
        if (node->widget->focusPolicy() == Qt::NoFocus)
            continue;
        if (before)
            QWidget::setTabOrder(before, node->widget);
        before = node->widget;
    }
}

void collect(const std::vector<DialogNode*>& from, std::vector<DialogNode*>& singles) {
    for (DialogNode* node : from)
        if (node->kind == DialogNode::Single)
            singles.push_back(node);
        else
            collect(node->children, singles);
}

} // namespace

DialogNode* DialogWindow::add(ControlId id, QWidget* widget) {
    auto node = std::make_unique<DialogNode>();
    node->dialog = dialog;
    node->widget = widget;
    if (!id.key.isEmpty())
        node->names << id.key;
    widget->setParent(body);
    nodes.push_back(std::move(node));
    return nodes.back().get();
}

DialogNode* DialogWindow::addLayout(DialogNode::Kind kind, const std::vector<Control>& children) {
    auto node = std::make_unique<DialogNode>();
    node->kind = kind;
    node->dialog = dialog;
    for (const Control& child : children) {
        child.node->placed = true;
        node->children.push_back(child.node);
    }
    nodes.push_back(std::move(node));
    return nodes.back().get();
}

std::vector<DialogNode*> DialogWindow::outermost() const {
    std::vector<DialogNode*> top;
    for (const auto& node : nodes)
        if (!node->placed)
            top.push_back(node.get());
    return top;
}

std::vector<DialogNode*> DialogWindow::inOrder() const {
    std::vector<DialogNode*> singles;
    collect(outermost(), singles);
    return singles;
}

void DialogWindow::build() {
    if (built)
        return;
    built = true;
    for (const auto& node : nodes) {
        buildPages(node.get());
        if (node->kind == DialogNode::Row)
            joinLabels(node->children);
    }
    const std::vector<DialogNode*> top = outermost();
    QGridLayout* layout = stack(top);
    layout->setContentsMargins(0, 0, 0, 0);
    body->setLayout(layout);
    const bool grows = std::any_of(top.begin(), top.end(), takesHeight);
    body->setSizePolicy(QSizePolicy::Preferred, grows ? QSizePolicy::Expanding : QSizePolicy::Preferred);
    settle(inOrder());
}

Control Dialog::layRow(std::vector<Control> controls) { return {d->addLayout(DialogNode::Row, controls)}; }

Control Dialog::layColumn(std::vector<Control> rows) { return {d->addLayout(DialogNode::Column, rows)}; }

Control Dialog::layColumns(std::vector<Control> parts) { return {d->addLayout(DialogNode::Columns, parts)}; }

Control Dialog::layButtons(std::vector<Control> buttons) {
    return {d->addLayout(DialogNode::Buttons, buttons)};
}

Control Dialog::laySplitter(Qt::Orientation orientation, std::vector<Control> panes) {
    DialogNode* node = d->addLayout(DialogNode::Splitter, panes);
    auto* splitter = new QSplitter(orientation, d->body);
    splitter->setChildrenCollapsible(false);
    splitter->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    node->widget = splitter;
    return {node};
}

Control Dialog::layGroup(ControlId id, const QString& title, std::vector<Control> rows) {
    DialogNode* node = d->addLayout(DialogNode::Group, rows);
    node->widget = new QGroupBox(title, d->body);
    if (!id.key.isEmpty())
        node->names << id.key;
    return {node};
}
