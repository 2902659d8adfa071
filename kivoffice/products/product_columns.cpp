#include "kivoffice/products/product_columns.h"

#include "kivadd/shell/list_merge.h"
#include "kivadd/shell/texts.h"

#include <QTableView>

#include <algorithm>

namespace {

constexpr int kPriceDecimals = 2;
constexpr int kListWidth = 920, kListHeight = 260; // the pictures' columns are reached by scrolling

struct ColumnKind {
    const char* title;
    int width;
    QString QuotationData::*text; // none for the two numbers
    bool sorts;
};

const ColumnKind& kindOf(ProductColumn column) {
    using P = QuotationData;
    static constexpr ColumnKind kinds[] = {
        {"編碼", 80, &P::cpbm, true},          {"名稱", 90, &P::name, true},
        {"型號", 80, &P::type, true},          {"規格", 120, &P::standard, true},
        {"顏色", 65, &P::color, true},         {"單位", 50, &P::unit, false},
        {"單價", 70, nullptr, true},           {"材料", 90, &P::material, true},
        {"注釋", 135, &P::explain, false},     {"圖形名", 100, &P::dwgname, true},
        {"類型", 80, &P::productClass, false}, {"數據庫編號", 80, nullptr, false},
        {"彩色圖片", 300, &P::colorpic, true}, {"線框圖片", 300, &P::framepic, true},
    };
    return kinds[int(column)];
}

QString cellOf(ProductColumn column, const QuotationData& product) {
    if (column == ProductColumn::Price)
        return kiv_FtoS(product.unitprice, kPriceDecimals);
    return column == ProductColumn::Number ? QString::number(product.number) : product.*kindOf(column).text;
}

QByteArray contentOf(const QString& text) { return text.toUtf8(); }
QByteArray contentOf(double price) { return QByteArray::number(price, 'g', QLocale::FloatingPointShortest); }

Control asProductList(Control list) {
    return list.name("產品").width(kListWidth).height(kListHeight).grows();
}

} // namespace

ProductColumns::ProductColumns() : hidden{ProductColumn::Class, ProductColumn::Number} {
    for (int column = 0; column <= int(ProductColumn::FramePicture); ++column)
        order.push_back(ProductColumn(column));
}

ProductColumns ProductColumns::hiding(std::initializer_list<ProductColumn> columns) const {
    ProductColumns changed = *this;
    changed.hidden.insert(changed.hidden.end(), columns);
    return changed;
}

ProductColumns ProductColumns::moving(ProductColumn column, ProductColumn before) const {
    ProductColumns changed = *this;
    std::erase(changed.order, column);
    changed.order.insert(std::ranges::find(changed.order, before), column);
    return changed;
}

Control ProductColumns::report(Dialog& dialog, ControlId id, std::vector<Column> leading) const {
    for (int column = 0; column < count(); ++column)
        leading.push_back({title(column), width(column), Column::Centre});
    return asProductList(dialog.report(id, leading));
}

Control ProductColumns::view(Dialog& dialog, ControlId id, QAbstractItemModel& model) const {
    auto* table = new QTableView;
    table->setModel(&model);
    for (int column = 0; column < count(); ++column) {
        table->setColumnWidth(column, width(column));
        table->setColumnHidden(column, width(column) == 0);
    }
    return asProductList(dialog.custom(id, table));
}

QString ProductColumns::title(int column) const { return kindOf(order[column]).title; }

int ProductColumns::width(int column) const {
    return std::ranges::count(hidden, order[column]) ? 0 : kindOf(order[column]).width;
}

QString ProductColumns::cell(int column, const QuotationData& product) const {
    return cellOf(order[column], product);
}

QStringList ProductColumns::cells(const QuotationData& product) const {
    QStringList texts;
    for (const ProductColumn column : order)
        texts << cellOf(column, product);
    return texts;
}

bool ProductColumns::isBefore(int column, const QuotationData& a, const QuotationData& b) const {
    const ColumnKind& kind = kindOf(order[column]);
    if (!kind.sorts)
        return false;
    return kind.text ? (a.*kind.text).compare(b.*kind.text, Qt::CaseInsensitive) < 0
                     : a.unitprice < b.unitprice;
}

QuotationData withListedPrice(QuotationData product) {
    product.unitprice = leadingNumber(cellOf(ProductColumn::Price, product));
    return product;
}

void takeOthersChanges(const QuotationData& shown, QuotationData& mine, const QuotationData& stored) {
    const auto merge = [&](ProductColumn column, auto field) {
        if (!keepsMine(shown.name + ' ' + kindOf(column).title, {contentOf(shown.*field)},
                       {contentOf(mine.*field)}, {contentOf(stored.*field)}))
            mine.*field = stored.*field;
    };
    merge(ProductColumn::Price, &QuotationData::unitprice);
    for (int column = 0; column <= int(ProductColumn::FramePicture); ++column) {
        if (const auto text = kindOf(ProductColumn(column)).text)
            merge(ProductColumn(column), text);
    }
}
