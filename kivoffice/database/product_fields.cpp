/*
 * Ties the text members of a product to their database columns and greatest lengths; reading,
 * writing and cutting loop over this one table, so a text that isn't listed here is left out of
 * them.
 */
#include "kivoffice/database/product_fields.h"

#include "platform/one_line.h"
#include "platform/text_encoding.h"

std::span<const ProductText> productTexts() {
    using P = QuotationData;
    static constexpr ProductText texts[] = {
        {"cpbm", &P::cpbm, 59},          {"name", &P::name, 59},
        {"type", &P::type, 59},          {"standard", &P::standard, 59},
        {"color", &P::color, 59},        {"unit", &P::unit, 19},
        {"material", &P::material, 99},  {"explain", &P::explain, 199},
        {"dwgname", &P::dwgname, 254},   {"class", &P::productClass, kLongestClassName},
        {"colorpic", &P::colorpic, 254}, {"framepic", &P::framepic, 254}};
    return texts;
}

void cutToFieldWidths(QuotationData& product) {
    // Line breaks go first, so the length is measured on the text that remains.
    for (const ProductText& text : productTexts())
        product.*text.member = cutText(onOneLine(product.*text.member), text.longest);
}
