#include "platform/dialogs/dialog_window.h"
#include "platform/dialogs/messages.h"
#include "platform/dialogs/rows.h"
#include "platform/dialogs/screen_fit.h"
#include "platform/one_line.h"
#include "platform/plain_number.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPainter>
#include <QPushButton>
#include <QRadioButton>
#include <QScrollBar>
#include <QStackedWidget>
#include <QTabBar>
#include <QTableWidget>

#include <cmath>

// Making the controls and binding them to members.

namespace {

constexpr int kNumberWidth = 80, kTextWidth = 160, kButtonWidth = 80;
constexpr int kListRows = 8;

void refuse(QWidget* widget, const QString& reason) {
    messageBox(reason);
    widget->setFocus();
    const auto* box = qobject_cast<QComboBox*>(widget);
    if (auto* line = box ? box->lineEdit() : qobject_cast<QLineEdit*>(widget))
        line->selectAll();
}

template <class T> bool readNumber(const DialogNode* node, T& value) {
    constexpr bool whole = std::is_integral_v<T>;
    const QString text = plainNumber(textOf(node->widget));
    bool ok = false;
    const double number = whole ? text.toInt(&ok) : text.toDouble(&ok);
    if (!ok || !std::isfinite(number)) {
        refuse(node->widget, whole ? QStringLiteral("請輸入一個整數。") : QStringLiteral("請輸入一個數字。"));
        return false;
    }
    if (number < node->lowest || number > node->highest) {
        refuse(node->widget, QStringLiteral("請輸入 %1 到 %2 之間的數字。")
                                 .arg(shortestText(node->lowest), shortestText(node->highest)));
        return false;
    }
    value = T(number);
    return true;
}

// Codes are pasted with the blank or line end behind them. What was stored with one is known by it, and keeps
// it until somebody types another text.
void takeTyped(const DialogNode* node, QString& value) {
    if (const QString typed = textOf(node->widget); typed != onOneLine(value))
        value = typed.trimmed();
}

void bindText(DialogNode* node, const std::function<QString()>& wanted) {
    node->write = [node, wanted] {
        const QString text = wanted();
        if (textOf(node->widget) == text)
            return false;
        setTextOf(node->widget, text);
        return true;
    };
}

template <class T> Control bindNumber(DialogNode* node, T& value) {
    node->isNumber = true;
    node->widget->setMinimumWidth(kNumberWidth);
    node->widget->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    node->read = [node, &value] { return readNumber(node, value); };
    bindText(node, [node, &value] { return shortestText(value, node->decimals); });
    return {node};
}

template <class T> Control bindCheck(DialogNode* node, T& value) {
    auto* box = static_cast<QCheckBox*>(node->widget);
    node->read = [box, &value] {
        value = box->isChecked();
        return true;
    };
    node->write = [box, &value] {
        const bool differs = box->isChecked() != bool(value);
        box->setChecked(value);
        return differs;
    };
    return {node};
}

// The row's number or its text, of a choice or a list.
Control bindRows(DialogNode* node, int& row) {
    node->read = [node, &row] {
        row = Rows(node).current();
        return true;
    };
    node->write = [node, &row] {
        Rows rows(node);
        const int before = rows.current();
        rows.setCurrent(row);
        return rows.current() != before;
    };
    return {node};
}

Control bindRows(DialogNode* node, QString& text) {
    node->read = [node, &text] {
        auto* box = qobject_cast<QComboBox*>(node->widget);
        Rows rows(node);
        if (box && box->findText(box->currentText()) < 0)
            takeTyped(node, text);
        else
            text = box ? box->currentText() : rows.text(rows.current());
        return true;
    };
    node->write = [node, &text] {
        auto* box = qobject_cast<QComboBox*>(node->widget);
        Rows rows(node);
        const int before = rows.current();
        const QString textBefore = textOf(node->widget);
        rows.setCurrent(rows.find(text));
        if (box && box->isEditable())
            box->setEditText(text);
        return rows.current() != before || textOf(node->widget) != textBefore;
    };
    return {node};
}

// What lists, trees and table views have in common.
void connectList(DialogNode* node, QAbstractItemView* view) {
    view->setEditTriggers(QAbstractItemView::NoEditTriggers);
    view->setTabKeyNavigation(false);
    view->setContextMenuPolicy(Qt::CustomContextMenu);
    QObject::connect(view->selectionModel(), &QItemSelectionModel::selectionChanged,
                     [node] { node->changed(true); });
    QObject::connect(view, &QAbstractItemView::pressed, [node] {
        if (node->click)
            node->click();
    });
    QObject::connect(view, &QAbstractItemView::doubleClicked, [node] { node->doubleClicked(); });
    QObject::connect(view, &QWidget::customContextMenuRequested, [node](QPoint at) {
        if (node->mouse)
            node->mouse(Mouse::Right, at);
    });
}

void prepareTable(DialogNode* node, QTableView* table) {
    table->setSelectionBehavior(QAbstractItemView::SelectRows);
    table->setSelectionMode(QAbstractItemView::SingleSelection);
    table->setWordWrap(false);
    table->setHorizontalScrollMode(QAbstractItemView::ScrollPerPixel);
    table->verticalHeader()->hide();
    table->verticalHeader()->setMinimumSectionSize(rowHeight(*table));
    table->verticalHeader()->setDefaultSectionSize(rowHeight(*table));
    table->horizontalHeader()->setSectionsMovable(true);
    table->horizontalHeader()->setHighlightSections(false);
    QObject::connect(table->horizontalHeader(), &QHeaderView::sectionClicked, [node](int column) {
        if (node->headerClick)
            node->headerClick(column);
    });
}

// The table of a list or a report list, which holds its own texts.
QTableWidget* makeTable(int columns) {
    auto* table = new Table(0, columns);
    table->horizontalHeader()->setMinimumSectionSize(0);
    table->horizontalHeader()->setStretchLastSection(true);
    table->setMinimumHeight(kListRows * rowHeight(*table));
    return table;
}

} // namespace

int rowHeight(const QWidget& list) {
    constexpr int kUsual = 20;
    return std::max(kUsual, int(std::ceil(lineHeight(list.font()))));
}

void Picture::setPixmap(const QPixmap& picture) {
    pixmap = picture;
    update();
}

void Picture::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    if (paint) {
        paint(painter, size());
    } else if (!pixmap.isNull()) {
        const QSize own = pixmap.deviceIndependentSize().toSize();
        const QSize fitted = own.scaled(size(), Qt::KeepAspectRatio).boundedTo(own);
        const QPoint corner((width() - fitted.width()) / 2, (height() - fitted.height()) / 2);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawPixmap(QRect(corner, fitted), pixmap);
    }
}

void Picture::mousePressEvent(QMouseEvent* event) {
    if (!node->mouse)
        return;
    node->used();
    node->mouse(event->button() == Qt::RightButton ? Mouse::Right : Mouse::Left, event->pos());
}

void Picture::mouseDoubleClickEvent(QMouseEvent* event) {
    if (node->mouse)
        node->mouse(event->button() == Qt::RightButton ? Mouse::Right : Mouse::Double, event->pos());
}

Control Dialog::label(const QString& text) { return label(0, text); }

Control Dialog::label(ControlId id, const QString& text) {
    constexpr int kLongText = 40;
    auto* label = new QLabel(text);
    label->setTextFormat(Qt::PlainText);
    label->setWordWrap(text.size() > kLongText);
    return {d->add(id, label)};
}

Control Dialog::edit(ControlId id) {
    auto* line = new QLineEdit;
    line->setMinimumWidth(kTextWidth);
    // Sizes that a dialog works out stand in disabled edits, and are there to be read.
    QPalette colours = line->palette();
    QColor ink = colours.color(QPalette::Active, QPalette::Text);
    ink.setAlphaF(0.7f);
    colours.setColor(QPalette::Disabled, QPalette::Text, ink);
    line->setPalette(colours);
    DialogNode* node = d->add(id, line);
    QObject::connect(line, &QLineEdit::textChanged, [node] { node->changed(true); });
    return {node};
}

Control Dialog::edit(ControlId id, QString& value) {
    DialogNode* node = edit(id).node;
    node->read = [node, &value] {
        takeTyped(node, value);
        return true;
    };
    bindText(node, [&value] { return value; });
    return {node};
}

Control Dialog::edit(ControlId id, double& value) { return bindNumber(edit(id).node, value); }

Control Dialog::edit(ControlId id, int& value) { return bindNumber(edit(id).node, value); }

Control Dialog::check(ControlId id, const QString& text) {
    auto* box = new QCheckBox(text);
    DialogNode* node = d->add(id, box);
    QObject::connect(box, &QCheckBox::clicked, [node] { node->changed(true); });
    return {node};
}

Control Dialog::check(ControlId id, const QString& text, bool& value) {
    return bindCheck(check(id, text).node, value);
}

Control Dialog::check(ControlId id, const QString& text, int& value) {
    return bindCheck(check(id, text).node, value);
}

Control Dialog::radio(ControlId id, const QString& text, int& value) {
    auto* button = new QRadioButton(text);
    DialogNode* node = d->add(id, button);
    QButtonGroup*& group = d->radios[&value];
    if (!group)
        group = new QButtonGroup(d->body);
    group->addButton(button);
    node->read = [group = group, &value] {
        value = group->checkedId();
        return true;
    };
    node->write = [group = group, button, &value] {
        const bool on = group->id(button) == value, differs = on != button->isChecked();
        group->setExclusive(false); // so that none may be on
        button->setChecked(on);
        group->setExclusive(true);
        return differs;
    };
    QObject::connect(button, &QRadioButton::clicked, [node] { node->changed(true); });
    return {node};
}

Control Dialog::choice(ControlId id, const QStringList& entries) {
    auto* box = new QComboBox;
    box->addItems(entries);
    box->setCurrentIndex(-1);
    box->setSizeAdjustPolicy(QComboBox::AdjustToContents);
    box->setMinimumWidth(kNumberWidth);
    return custom(id, box);
}

Control Dialog::choice(ControlId id, int& index, const QStringList& entries) {
    return bindRows(choice(id, entries).node, index);
}

Control Dialog::choice(ControlId id, QString& text, const QStringList& entries) {
    return bindRows(choice(id, entries).node, text);
}

Control Dialog::choice(ControlId id, double& value, const QStringList& entries) {
    return bindNumber(choice(id, entries).editable().node, value);
}

Control Dialog::list(ControlId id, const QStringList& rows) {
    QTableWidget* table = makeTable(1);
    DialogNode* node = custom(id, table).node;
    table->horizontalHeader()->hide();
    table->setShowGrid(false);
    table->setMinimumWidth(kTextWidth);
    for (const QString& row : rows)
        Rows(node).insert(-1, {row});
    return {node};
}

Control Dialog::list(ControlId id, QString& selected, const QStringList& rows) {
    return bindRows(list(id, rows).node, selected);
}

Control Dialog::report(ControlId id, const std::vector<Column>& columns) {
    constexpr Qt::Alignment kAligned[] = {Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight};
    QTableWidget* table = makeTable(int(columns.size()));
    const Control control = custom(id, table);
    int width = table->style()->pixelMetric(QStyle::PM_ScrollBarExtent) + 2 * kFrameWidth;
    for (int i = 0; i < int(columns.size()); i++) {
        auto* title = new QTableWidgetItem(columns[i].title);
        title->setTextAlignment(kAligned[columns[i].align] | Qt::AlignVCenter);
        table->setHorizontalHeaderItem(i, title);
        table->setColumnWidth(i, columns[i].width);
        table->setColumnHidden(i, columns[i].width == 0);
        width += columns[i].width;
    }
    table->setMinimumWidth(width);
    return control;
}

Control Dialog::picture(ControlId id, int width, int height) {
    auto* picture = new Picture({width, height});
    picture->node = d->add(id, picture);
    return {picture->node};
}

Control Dialog::picture(ControlId id, const QPixmap& pixmap) {
    const QSize own = pixmap.deviceIndependentSize().toSize();
    const Control control = picture(id, own.width(), own.height());
    setPixmap(id, pixmap);
    return control;
}

Control Dialog::scrollBar(ControlId id, int& position) {
    auto* bar = new QScrollBar(Qt::Horizontal);
    DialogNode* node = d->add(id, bar);
    QObject::connect(bar, &QScrollBar::valueChanged, [node, &position](int value) {
        position = value;
        node->changed(true);
    });
    node->write = [bar, &position] {
        const int before = bar->value();
        bar->setValue(position);
        position = bar->value();
        return position != before;
    };
    return {node};
}

Control Dialog::tabs(ControlId id, const QStringList& titles) {
    auto* bar = new QTabBar;
    for (const QString& title : titles)
        bar->addTab(title);
    return custom(id, bar);
}

Control Dialog::pages(ControlId id, const std::vector<Dialog*>& dialogs) {
    DialogNode* node = d->add(id, new QStackedWidget);
    for (Dialog* page : dialogs)
        d->addPage(node, *page);
    node->read = [node] {
        return std::all_of(node->pages.begin(), node->pages.end(), [](Dialog* page) {
            return !DialogWindow::of(*page).entered || page->updateData();
        });
    };
    return {node};
}

Control Dialog::custom(ControlId id, QWidget* widget) {
    DialogNode* node = d->add(id, widget);
    if (auto* box = qobject_cast<QComboBox*>(widget))
        QObject::connect(box, &QComboBox::currentIndexChanged, [node, box] {
            if (!box->isEditable()) // there the changed text tells it
                node->changed(true);
        });
    if (auto* tabs = qobject_cast<QTabBar*>(widget))
        QObject::connect(tabs, &QTabBar::currentChanged, [node] { node->changed(true); });
    if (auto* view = qobject_cast<QAbstractItemView*>(widget))
        connectList(node, view);
    if (auto* table = qobject_cast<QTableView*>(widget))
        prepareTable(node, table);
    return {node};
}

Control Dialog::button(ControlId id, const QString& text, std::function<void()> handler) {
    auto* button = new QPushButton(text);
    button->setMinimumWidth(std::max(kButtonWidth, button->sizeHint().width()));
    DialogNode* node = d->add(id, button);
    QObject::connect(button, &QPushButton::clicked, [node, handler = std::move(handler)] {
        node->used();
        handler();
    });
    return {node};
}

Control Dialog::ok(const QString& text) {
    return button(OK, text, [this] { onOk(); });
}

Control Dialog::cancel(const QString& text) {
    return button(CANCEL, text, [this] { d->cancelledByUser(); });
}
