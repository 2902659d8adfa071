#pragma once

#include "kivadd/material/material_records.h"
#include "kivadd/shell/texts.h"
#include "platform/leading_number.h"

#include <span>
#include <tuple>

inline constexpr int kLongestClassName = 59;

// The texts of a product: the column of the database that holds each, and how long it may be.
struct ProductText {
    const char* column;
    QString QuotationData::*member;
    int longest;
};
std::span<const ProductText> productTexts();

inline const QString kOriginColumn = "kiv_origin"; // a plain one may tell the country

// Whoever takes a product from a file or from the user passes it through here. Line breaks go too.
void cutToFieldWidths(QuotationData& product);

// Stands for "no text" in the database and in the older product file, in any capitals.
inline const QString kEmptyMarker = "null";

// The two classes that are always offered, and can be neither renamed nor deleted.
inline const QString kCabinetClass = "廚柜單元";
inline const QString kScreenClass = "屏風單元";

// Between the fields of a line in a text file and the members that they hold, in the order of a std::tie:
//
//     takeFields(fields, std::tie(product.number, product.name, product.unitprice));
inline QString fieldText(const QString& text) { return text; }
inline QString fieldText(int number) { return QString::number(number); }
inline QString fieldText(double price) { return kiv_FtoS(price, 2); }
inline void takeField(const QString& field, QString& text) { text = field; }
inline void takeField(const QString& field, int& number) { number = leadingInteger(field); }
inline void takeField(const QString& field, double& price) { price = leadingNumber(field); }

QStringList fieldTexts(const auto& members) {
    return std::apply([](const auto&... member) { return QStringList{fieldText(member)...}; }, members);
}
// A member whose field is missing becomes empty.
void takeFields(const QStringList& fields, const auto& members) {
    std::apply([&, place = 0](auto&... member) mutable { (takeField(fields.value(place++), member), ...); },
               members);
}
