#include "widgets/column_combo_box.h"

#include <QAbstractItemView>
#include <QGuiApplication>
#include <QLabel>
#include <QScreen>
#include <QSignalBlocker>
#include <QStyledItemDelegate>
#include <QStylePainter>

namespace {

constexpr int kRowHeight = 40;
constexpr int kColumnGap = 12;                // after the widest text of a column
constexpr int kTextGap = 2, kLastTextGap = 4; // before a cell's text
constexpr int kTipBelow = 24;

} // namespace

class ColumnRows : public QStyledItemDelegate {
public:
    explicit ColumnRows(CJComboBox* box) : QStyledItemDelegate(box), box(box) {}

    void paint(QPainter* painter, const QStyleOptionViewItem& option,
               const QModelIndex& index) const override {
        box->paintRow(*painter, index.row(), option.rect, option.state & QStyle::State_Selected);
    }
    QSize sizeHint(const QStyleOptionViewItem&, const QModelIndex&) const override {
        int width = 0;
        for (int column = 0; column < box->columns; column++)
            width += box->columnWidth(column);
        return {width, kRowHeight};
    }

private:
    CJComboBox* box;
};

CTitleTip::CTitleTip() = default;
CTitleTip::~CTitleTip() = default;

void CTitleTip::Show(const QRect& cell, const QString& text) {
    if (!window) {
        window = std::make_unique<QLabel>(nullptr, Qt::ToolTip);
        window->setTextFormat(Qt::PlainText);
        window->setBackgroundRole(QPalette::Highlight);
        window->setForegroundRole(QPalette::HighlightedText);
        window->setAutoFillBackground(true);
        window->setFrameShape(QFrame::Box);
    }
    if (window->fontMetrics().horizontalAdvance(text) + kLastTextGap <= cell.width())
        return Hide();
    window->setText(text);
    window->adjustSize();
    const QScreen* screen = QGuiApplication::screenAt(cell.topLeft());
    const int rightmost = screen ? screen->geometry().right() - window->width() : cell.left();
    window->move(std::min(cell.left(), rightmost), cell.top() + kTipBelow);
    window->show();
}

void CTitleTip::Hide() {
    if (window)
        window->hide();
}

CJComboBox::CJComboBox(QWidget* parent) : QComboBox(parent) {
    setItemDelegate(new ColumnRows(this));
    setSizeAdjustPolicy(AdjustToContents);
    connect(this, &QComboBox::highlighted, this, [this](int row) { showTip(row); });
}

void CJComboBox::InitColumns(int columnCount, int displayColumn) {
    columns = std::clamp(columnCount, 1, kMostColumns);
    shownColumn = std::clamp(displayColumn, 0, columns - 1);
    texts = {};
    clear();
}

int CJComboBox::AddColumnString(const QString& text, int column) {
    if (column < 0 || column >= columns)
        return -1;
    texts[column] << text;
    if (column == shownColumn) {
        const QSignalBlocker quiet(this);
        const int chosen = currentIndex();
        addItem(text);
        setCurrentIndex(chosen); // a new row isn't chosen by itself
    }
    return int(texts[column].size()) - 1;
}

int CJComboBox::GetColumnText(int item, QString& text, int column) const {
    text = column >= 0 && column < columns ? texts[column].value(item) : QString();
    return int(text.size());
}

int CJComboBox::SetCurSel(int index) {
    setCurrentIndex(index < count() ? index : -1);
    return currentIndex();
}

// As wide as its widest text, so that the cells of all rows stand below each other.
int CJComboBox::columnWidth(int column) const {
    int widest = 0;
    for (const QString& text : texts[column])
        widest = std::max(widest, fontMetrics().horizontalAdvance(text));
    return widest ? widest + kColumnGap : 0;
}

std::vector<QRect> CJComboBox::cellsOf(int row, const QRect& rectangle) const {
    std::vector<QRect> cells;
    int left = rectangle.left();
    for (int column = 0; column < columns; column++) {
        const bool last = column + 1 == columns;
        const int width = texts[column].value(row).isEmpty() ? 0 : columnWidth(column);
        cells.emplace_back(left, rectangle.top(), last ? rectangle.right() - left : width,
                           rectangle.height());
        left += width;
    }
    return cells;
}

void CJComboBox::paintRow(QPainter& painter, int row, const QRect& rectangle, bool selected) const {
    painter.save();
    painter.setClipRect(rectangle);
    if (selected)
        painter.fillRect(rectangle, palette().highlight());
    const std::vector<QRect> cells = cellsOf(row, rectangle);
    for (int column = 0; column < columns; column++) {
        const QString text = texts[column].value(row);
        if (text.isEmpty())
            continue;
        painter.setPen(palette().color(QPalette::Mid));
        painter.drawRect(cells[column].adjusted(0, 0, -1, -1));
        painter.setPen(palette().color(selected ? QPalette::HighlightedText : QPalette::Text));
        const int gap = column + 1 == columns ? kLastTextGap : kTextGap;
        painter.drawText(cells[column].adjusted(gap, 0, 0, 0), Qt::AlignVCenter | Qt::TextSingleLine, text);
    }
    painter.restore();
}

void CJComboBox::paintEvent(QPaintEvent*) {
    QStylePainter painter(this);
    QStyleOptionComboBox option;
    initStyleOption(&option);
    painter.drawComplexControl(QStyle::CC_ComboBox, option);
    if (currentIndex() >= 0)
        paintRow(painter, currentIndex(),
                 style()->subControlRect(QStyle::CC_ComboBox, &option, QStyle::SC_ComboBoxEditField, this),
                 false);
}

void CJComboBox::showTip(int row) {
    QRect line = view()->visualRect(model()->index(row, 0)); // as wide as its texts
    line.setRight(view()->viewport()->rect().right());
    const QRect cell = cellsOf(row, line).back();
    tip.Show(QRect(view()->viewport()->mapToGlobal(cell.topLeft()), cell.size()),
             texts[columns - 1].value(row));
}

void CJComboBox::showPopup() {
    QComboBox::showPopup();
    if (currentIndex() >= 0)
        showTip(currentIndex());
}

void CJComboBox::hidePopup() {
    tip.Hide();
    QComboBox::hidePopup();
}
