/*
 * Turns rows of the product table into products and back. Both directions walk through
 * productTexts() for the texts and treat number, price and origin apart. An empty type or code is
 * written as the marker for "no text" and cleared again on reading, so callers see plain empty
 * texts.
 */
#include "kivoffice/database/product_rows.h"

#include "kivadd/shell/texts.h"
#include "kivoffice/database/product_fields.h"

#include <cmath>

namespace {

// By the type of the column, whatever the field held before. None where it can't hold a price.
std::optional<QVariant> priceAs(CDBField::Type type, double price) {
    // A price of 12.75 becomes 1 in a Bool column, 12 in a Long one and "12.750000" in a Text one.
    switch (type) {
    case CDBField::Type::Bool:
        return int(price != 0);
    case CDBField::Type::Long:
        return std::trunc(price);
    case CDBField::Type::Double:
        return price;
    case CDBField::Type::Text:
        return QString::number(price, 'f', 6);
    default:
        return {};
    }
}

} // namespace

std::vector<QuotationData> productsIn(const CDBRecordset& rows) {
    std::vector<QuotationData> products(rows.GetRecordCount());
    // Fills one member in all products, so the column is looked up once and not for each row.
    const auto readColumn = [&](const QString& name, auto member, auto value) {
        const int column = rows.GetFieldIndex(name);
        for (int row = 0; row < rows.GetRecordCount(); ++row)
            products[row].*member = (rows.at(row, column).*value)();
    };
    readColumn("number", &QuotationData::number, &CDBField::GetAsInt);
    readColumn("unitprice", &QuotationData::unitprice, &CDBField::GetAsDouble);
    readColumn(kOriginColumn, &QuotationData::origin, &CDBField::GetAsString);
    for (const ProductText& text : productTexts())
        readColumn(text.column, text.member, &CDBField::GetAsString);

    for (QuotationData& product : products) {
        cutToFieldWidths(product);
        // The pictures are cleared here too, though rowOfProduct() doesn't write the marker for
        // them.
        for (QString* text : {&product.type, &product.cpbm, &product.colorpic, &product.framepic}) {
            if (sameText(*text, kEmptyMarker))
                text->clear();
        }
    }
    return products;
}

SqlRow rowOfProduct(const QuotationData& product, const CDBRecordset& table) {
    // A copy, so the caller's product keeps its empty texts.
    QuotationData marked = product;
    for (QString* text : {&marked.type, &marked.cpbm}) {
        if (text->isEmpty())
            *text = kEmptyMarker;
    }
    SqlRow row;
    for (const ProductText& text : productTexts()) {
        // Naming a column that the table lacks would make the whole statement fail.
        if (table.GetFieldIndex(text.column) >= 0)
            row.emplace_back(text.column, sqlText(marked.*text.member));
    }
    if (const auto price =
            priceAs(table.blankField(table.GetFieldIndex("unitprice")).type(), product.unitprice))
        row.emplace_back("unitprice", *price);
    return row;
}
