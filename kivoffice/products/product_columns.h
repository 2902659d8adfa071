#pragma once

#include "kivadd/material/material_records.h"
#include "platform/dialogs/dialog.h"

class QAbstractItemModel;

enum class ProductColumn {
    Code,
    Name,
    Type,
    Size,
    Colour,
    Unit,
    Price,
    Material,
    Remark,
    Drawing,
    Class,
    Number,
    ColourPicture,
    FramePicture
};

// How a list shows products. Each list says only where it differs:
//
//     const ProductColumns kShown = ProductColumns().hiding({ProductColumn::Drawing});
//     kShown.report(*this, 1054, {{"數量", 50, Column::Centre}});
//     addRow(1054, QStringList{quantity} + kShown.cells(product));
class ProductColumns {
public:
    ProductColumns(); // in the order of `ProductColumn`; class and number are hidden
    ProductColumns hiding(std::initializer_list<ProductColumn> columns) const;
    ProductColumns moving(ProductColumn column, ProductColumn before) const;

    Control report(Dialog& dialog, ControlId id, std::vector<Column> leading = {}) const;
    QStringList cells(const QuotationData& product) const;

    // The same for a list that asks a model for its texts.
    Control view(Dialog& dialog, ControlId id, QAbstractItemModel& model) const;
    int count() const { return int(order.size()); }
    QString title(int column) const;
    QString cell(int column, const QuotationData& product) const;

    // Texts go without regard to case, prices by amount. Some columns leave the order as it is.
    bool isBefore(int column, const QuotationData& a, const QuotationData& b) const;

private:
    int width(int column) const;

    std::vector<ProductColumn> order, hidden;
};

// What another window has stored since the product was as `shown` goes into `mine`, field by field.
void takeOthersChanges(const QuotationData& shown, QuotationData& mine, const QuotationData& stored);

// A price keeps the two decimals that a list has shown.
QuotationData withListedPrice(QuotationData product);
