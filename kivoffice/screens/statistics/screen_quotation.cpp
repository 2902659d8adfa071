#include "kivoffice/screens/statistics/screen_quotation.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/products/screen_options_dialog.h"
#include "kivoffice/screens/model/fold_screen_base.h"
#include "platform/editor/selection.h"

namespace {

struct SoldScreen {
    QuotationData product;
    double width, height, thickness;
};

// The items of one product, one for each size and price. They have the other data of the first.
using tagFS_QutoData = std::vector<tagUnionQuoData>;

bool lacksProduct(const FoldScreenBase& screen) {
    return std::ranges::any_of(screen.segments, [](const ScrSegment& segment) {
        return !segment.isColumn() && segment.product.type.isEmpty();
    });
}

bool askForProducts(FoldScreenBase& screen) {
    leaveSelected({}); // all screens were selected, and one is meant
    const HighlightedEntities marked({screen.GetId()});
    return screen.ModifyProductCode() && !lacksProduct(screen);
}

bool collectScreens(const AcDbObjectIdArray& entities, std::vector<SoldScreen>& sold) {
    for (FoldScreenBase& screen : opened<FoldScreenBase>(entities)) {
        if (lacksProduct(screen) && !askForProducts(screen))
            return false;
        for (const ScrSegment& segment : screen.segments) {
            if (!segment.isColumn())
                sold.push_back({segment.product, segment.width + 2 * screen.sideAllow,
                                screen.getUnitheight(segment), screen.H});
        }
    }
    return true;
}

QuotationData pricedByArea(const SoldScreen& screen, bool widthFirst) {
    const QString width = kiv_FtoS(screen.width, 1), height = kiv_FtoS(screen.height, 1);
    QuotationData product = screen.product;
    product.standard =
        (widthFirst ? width + '*' + height : height + '*' + width) + '*' + kiv_FtoS(screen.thickness, 1);
    product.unitprice *= screen.width * screen.height / 1e6;
    return product;
}

bool sameMake(const QuotationData& a, const QuotationData& b) {
    using Product = QuotationData;
    return std::ranges::all_of(std::array{&Product::cpbm, &Product::name, &Product::type, &Product::color,
                                          &Product::material, &Product::explain},
                               [&](auto field) { return sameText(a.*field, b.*field); });
}

void countScreen(const QuotationData& product, std::vector<tagFS_QutoData>& groups) {
    const auto group = std::ranges::find_if(
        groups, [&](const tagFS_QutoData& items) { return sameMake(items.front().product, product); });
    if (group == groups.end())
        return groups.push_back({{product, 1}});
    auto item = std::ranges::find_if(*group, [&](const tagUnionQuoData& each) {
        return sameText(each.product.standard, product.standard) &&
               std::abs(each.product.unitprice - product.unitprice) < 1e-10;
    });
    if (item == group->end()) {
        item = group->insert(item, {group->front().product, 0});
        item->product.standard = product.standard;
        item->product.unitprice = product.unitprice;
    }
    ++item->quantity;
}

} // namespace

bool GetFoldScreensQuotation(const AcDbObjectIdArray& entities, std::vector<tagUnionQuoData>& items) {
    std::vector<SoldScreen> sold;
    if (!collectScreens(entities, sold))
        return false;
    if (sold.empty())
        return true;
    CFsQuoOptionDlg options;
    options.exec();
    std::vector<tagFS_QutoData> groups;
    for (const SoldScreen& screen : sold)
        countScreen(options.m_ByUnit ? screen.product : pricedByArea(screen, options.m_WxH == 1), groups);
    for (const tagFS_QutoData& group : groups)
        items.insert(items.end(), group.begin(), group.end());
    return true;
}
