#pragma once

#include <QComboBox>

#include <array>
#include <memory>

class QLabel;

// Shows the whole text of a highlighted row below it, where its last column has no room for it.
class Q_DECL_EXPORT CTitleTip {
public:
    CTitleTip();
    ~CTitleTip();

    // cell: the last column's, on the screen
    void Show(const QRect& cell, const QString& text);
    void Hide();

private:
    std::unique_ptr<QLabel> window;
};

// A drop-down list whose rows have up to five columns in framed cells: name, code and specification of
// a fitting, say.
class Q_DECL_EXPORT CJComboBox : public QComboBox {
public:
    static constexpr int kMostColumns = 5;

    explicit CJComboBox(QWidget* parent = nullptr);

    // Empties the box. The texts of the display column are those that the box is searched by.
    void InitColumns(int columnCount, int displayColumn = 0);
    // A row is filled from column 0 on; gives the row's index, or -1 for a column that there isn't.
    int AddColumnString(const QString& text, int column);
    int GetColumnText(int item, QString& text, int column) const; // gives its length; 0 without such a row
    int SetCurSel(int index);                                     // gives the index that is now selected

    // The cells of a row that is drawn in the given rectangle.
    std::vector<QRect> cellsOf(int row, const QRect& rectangle) const;

    void showPopup() override;
    void hidePopup() override;

protected:
    void paintEvent(QPaintEvent*) override;

private:
    friend class ColumnRows;
    int columnWidth(int column) const;
    void paintRow(QPainter& painter, int row, const QRect& rectangle, bool selected) const;
    void showTip(int row);

    std::array<QStringList, kMostColumns> texts;
    int columns = 1;
    int shownColumn = 0;
    CTitleTip tip;
};
