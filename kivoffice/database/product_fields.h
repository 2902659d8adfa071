#pragma once

#include "kivadd/material/material_records.h"

#include <span>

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
