// What the segments of a screen are quoted as, in the screen's extended data.

#include "kivadd/shell/item_exchange.h"
#include "kivoffice/database/product_database.h"
#include "kivoffice/database/product_fields.h"
#include "kivoffice/screens/model/fold_screen_base.h"

#include <map>

namespace {

const QString kProductData = "FS_QUODATA";

bool hasProduct(const ScrSegment& segment) { return !segment.isColumn() && !segment.product.type.isEmpty(); }

void exchange(ItemExchange& items, QuotationData& p) {
    items.as(XCode::Long, p.number);
    items(p.name, p.type, p.standard, p.color, p.unit);
    items.as(XCode::Real, p.unitprice);
    items(p.material, p.explain, p.dwgname, p.productClass, p.colorpic, p.framepic, p.origin);
}

} // namespace

ResbufList FoldScreenBase::QuoPrepareXData() const {
    ResbufList list{{XCode::Application, kProductData}};
    if (std::ranges::none_of(segments, hasProduct))
        return list;
    ItemExchange items(list);
    items.passing(int(segments.size()));
    for (ScrSegment segment : segments) {
        if (items.passing(hasProduct(segment)))
            exchange(items, segment.product);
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
        QuotationData stored;
        ItemExchange items(list);
        exchange(items, stored);
        cutToFieldWidths(stored);
        if (!list.ok())
            return;
        const auto [row, isNew] = current.try_emplace({stored.number, stored.origin});
        if (isNew)
            readStoredProduct(stored, row->second);
        segments[i].product = row->second ? *row->second : stored;
    }
}
