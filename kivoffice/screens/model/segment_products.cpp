// What the segments of a screen are quoted as, in the screen's extended data.

#include "kivoffice/database/product_database.h"
#include "kivoffice/database/product_fields.h"
#include "kivoffice/screens/model/fold_screen_base.h"
#include "platform/drawing/database.h"

#include <map>

namespace {

const QString kProductData = "FS_QUODATA";

// The price stands between the two.
using P = QuotationData;
constexpr QString P::*kFirstTexts[] = {&P::name, &P::type, &P::standard, &P::color, &P::unit};
constexpr QString P::*kLastTexts[] = {&P::material,     &P::explain,  &P::dwgname,
                                      &P::productClass, &P::colorpic, &P::framepic};

bool hasProduct(const ScrSegment& segment) { return !segment.isColumn() && !segment.product.type.isEmpty(); }

void writeProduct(ResbufList& list, const QuotationData& product) {
    list.emplace_back(XCode::Long, product.number);
    for (const auto text : kFirstTexts)
        list.emplace_back(XCode::Text, product.*text);
    list.emplace_back(XCode::Real, product.unitprice);
    for (const auto text : kLastTexts)
        list.emplace_back(XCode::Text, product.*text);
    list.emplace_back(XCode::Text, product.origin);
}

QuotationData readProduct(XDataReader& list) {
    QuotationData product;
    product.number = list.integer(XCode::Long);
    for (const auto text : kFirstTexts)
        product.*text = list.text();
    product.unitprice = list.real();
    for (const auto text : kLastTexts)
        product.*text = list.text();
    product.origin = list.text();
    cutToFieldWidths(product);
    return product;
}

} // namespace

ResbufList FoldScreenBase::QuoPrepareXData() const {
    ResbufList list{{XCode::Application, kProductData}};
    if (std::ranges::none_of(segments, hasProduct))
        return list;
    list.emplace_back(XCode::Short, int(segments.size()));
    for (const ScrSegment& segment : segments) {
        list.emplace_back(XCode::Short, hasProduct(segment));
        if (hasProduct(segment))
            writeProduct(list, segment.product);
    }
    return list;
}

// The database knows better than the drawing, as long as it has the product.
void FoldScreenBase::QuoReadXData() {
    for (ScrSegment& segment : segments)
        segment.product.SetEmpty();
    const AcDbObjectPointer<AcDbEntity> entity(id);
    if (!entity || !entity->hasXData(kProductData))
        return;
    XDataReader list(entity->xData(kProductData));
    list.text(XCode::Application);
    const size_t count = std::min(size_t(list.count()), segments.size());
    std::map<std::pair<int, QString>, std::unique_ptr<QuotationData>> current;
    for (size_t i = 0; i < count; ++i) {
        if (!list.flag())
            continue;
        const QuotationData stored = readProduct(list);
        if (!list.ok())
            return;
        const auto [row, isNew] = current.try_emplace({stored.number, stored.origin});
        if (isNew)
            readStoredProduct(stored, row->second);
        segments[i].product = row->second ? *row->second : stored;
    }
}
