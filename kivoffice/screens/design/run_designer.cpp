#include "kivoffice/screens/design/run_designer.h"

#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/texts.h"
#include "kivoffice/products/product_browser.h"
#include "kivoffice/screens/design/design_questions.h"
#include "kivoffice/screens/styles/screen_styles.h"
#include "platform/dialogs/messages.h"

namespace {

using Entry = RunDesigner::Entry;
using Menu = RunDesigner::Menu;

constexpr double kColumnWidth = 80, kProposedRadius = 1000;
const QString kRepeatPicture = ":/kivoffice/774.svg";
const Entry kSeparator;

Entry entry(int id, const QString& text, bool enabled, std::function<void()> act) {
    return {{id, text, enabled}, std::move(act)};
}

Entry pictured(int id, const QString& text, bool enabled, std::function<void()> act) {
    return {{id, text, enabled, false, kRepeatPicture}, std::move(act)};
}

Entry ticked(int id, const QString& text, bool checked, std::function<void()> act) {
    return {{id, text, true, checked}, std::move(act)};
}

Menu joined(const std::vector<Menu>& sections) {
    Menu menu;
    for (const Menu& section : sections) {
        if (!menu.empty() && !section.empty())
            menu.push_back(kSeparator);
        menu.insert(menu.end(), section.begin(), section.end());
    }
    return menu;
}

} // namespace

Menu RunDesigner::menuFor(ElevationPick pick) {
    return pick.layer < 0 ? segmentMenu(pick.segment) : layerMenu(pick.segment, pick.layer);
}

bool RunDesigner::repeatOn(ElevationPick pick) {
    if (!armed || !pick || armedForLayers != (pick.layer >= 0) || draft.segments[pick.segment].isColumn())
        return false;
    armed(pick);
    return true;
}

void RunDesigner::armForScreens(std::function<void(int)> change) {
    armed = [change](ElevationPick pick) { change(pick.segment); };
    armedForLayers = false;
}

void RunDesigner::armLayer(const ScrLay& layer) {
    armed = [this, layer](ElevationPick pick) { draft.putLayer(pick.segment, pick.layer, layer); };
    armedForLayers = true;
}

Menu RunDesigner::segmentMenu(int segment) {
    Menu forScreens = productEntries(segment);
    if (!productsOnly)
        forScreens =
            joined({copyEntries(segment), forScreens, stackEntries(segment), shapeAndFaceEntries(segment)});
    for (Entry& entry : forScreens)
        entry.item.enabled &= !draft.segments[segment].isColumn();
    return productsOnly || singleUnits ? forScreens : joined({insertionEntries(segment), forScreens});
}

Menu RunDesigner::insertionEntries(int segment) {
    const auto insertScreen = [=, this] {
        if (const auto size = askSize(std::max(draft.screenBeside(segment), 0)))
            draft.insertScreenAfter(segment, size->width(), size->height());
    };
    return {
        entry(32799, "后插入新分塊", true, insertScreen),
        entry(32800, "后插入聯結柱", !draft.segments[segment].isColumn(),
              [=, this] { draft.insertColumnAfter(segment, kColumnWidth); }),
        entry(32773, "刪除", !draft.isOnlyScreenOfDirection(segment), [=, this] { draft.remove(segment); })};
}

Menu RunDesigner::copyEntries(int screen) {
    const ScrSegment model = draft.segments[screen];
    const auto changeSize = [=, this] {
        if (const auto size = askSize(screen))
            resize({screen}, *size);
    };
    const auto copyTo = [=, this](int other) { draft.makeLike(other, model); };
    return {pictured(32794, "修改尺寸 [雙擊復制>>]", true, changeSize),
            entry(32812, "尺寸全同", hasSeveralScreens(),
                  [=, this] {
                      resize(draft.screens(), {model.width, draft.height(screen)});
                  }),
            kSeparator,
            pictured(32774, "單塊整體復制 [雙擊復制>>]", hasSeveralScreens(),
                     [=, this] { armForScreens(copyTo); }),
            entry(32814, "屏風全同", hasSeveralScreens(),
                  [=, this] { std::ranges::for_each(draft.screens(), copyTo); })};
}

Menu RunDesigner::productEntries(int screen) {
    const auto copyToAll = [this, product = draft.segments[screen].product] {
        if (!product.type.isEmpty())
            for (ScrSegment& segment : draft.segments)
                segment.product = product;
    };
    return {pictured(32813, "產品資料 [雙擊復制>>]", true, [=, this] { assignProduct(screen); }),
            entry(32801, "產品資料全同", hasSeveralScreens(), copyToAll)};
}

Menu RunDesigner::stackEntries(int screen) {
    const auto copyToAll = [this, layers = draft.segments[screen].side1] {
        for (const int other : draft.screens())
            draft.setLayers(other, layers);
    };
    return {entry(32810, "立面預配置", true, [=, this] { stackLayers({screen}); }),
            entry(32811, "全部屏風立面預配置", hasSeveralScreens(), [this] { stackLayers(draft.screens()); }),
            entry(32815, "立面配置全同", hasSeveralScreens(), copyToAll)};
}

Menu RunDesigner::shapeAndFaceEntries(int screen) {
    Menu menu;
    if (singleUnits) {
        const QString shape =
            draft.segments[screen].unit.isArc
                ? QString("屏風形狀: 內半徑%1 [雙擊復制>>]").arg(kiv_FtoS(innerRadius(screen), 1))
                : "屏風形狀: 直線 [雙擊復制>>]";
        menu.push_back(entry(32807, shape, true, [=, this] { bend(screen); }));
    }
    if (draft.sizes.styleName == kRegularSeries)
        return menu;
    const auto exchange = [this](int one) { draft.segments[one].ExchangeSide(); };
    const auto takeReverse = [this](int one) { draft.takeReverseFace(one); };
    const auto forAll = [this](auto change) {
        return [=, this] { std::ranges::for_each(draft.screens(), change); };
    };
    const bool twoSided = draft.sizes.doubleSided;
    menu.insert(menu.end(),
                {entry(32808, "交換兩面數據", twoSided, [=] { exchange(screen); }),
                 entry(32809, "交換所有屏風的兩面數據", hasSeveralScreens(), forAll(exchange)), kSeparator,
                 entry(32818, "面板與反面相同", twoSided, [=] { takeReverse(screen); }),
                 entry(32819, "所有屏風面板與反面相同", hasSeveralScreens(), forAll(takeReverse))});
    return menu;
}

Menu RunDesigner::layerMenu(int screen, int layer) {
    const int kind = draft.segments[screen].side1[layer].kind, top = draft.segments[screen].laynum1() - 1;
    return {
        pictured(32802, "上插入面板 [雙擊復制>>]", true, [=, this] { insertLayerAbove(screen, layer); }),
        pictured(32803, "修改面板 [雙擊復制>>]", true, [=, this] { changeLayer(screen, layer); }),
        entry(32804, "刪除面板", top > 0, [=, this] { draft.removeLayer(screen, layer); }),
        kSeparator,
        ticked(32806, "玻璃", kind == ScrLay::Glass, [=, this] { draft.toggleGlass(screen, layer); }),
        kSeparator,
        ticked(32820, "空面板", kind == ScrLay::Empty, [=, this] { draft.emptyLayer(screen, layer); }),
        kSeparator,
        entry(32805, "塊間復制分層", hasSeveralScreens(), [=, this] { copyLayer(screen, layer); }),
        kSeparator,
        entry(32816, "合并到下面板", layer > 0, [=, this] { draft.mergeLayer(screen, layer, layer - 1); }),
        entry(32817, "合并到上面板", layer < top, [=, this] { draft.mergeLayer(screen, layer, layer + 1); })};
}

std::optional<QSizeF> RunDesigner::askSize(int screen) const {
    const auto size = askSegmentSize({draft.segments[screen].width, draft.height(screen)});
    if (!size || (size->width() > draft.leastWidth() && size->height() > draft.baseHeight() &&
                  size->width() <= kLargestPiece && size->height() <= kLargestPiece))
        return size;
    messageBox(QString("寬必須大于%1,高必須大于%2,都不能大于%3!")
                   .arg(kiv_FtoS(draft.leastWidth(), 1), kiv_FtoS(draft.baseHeight(), 1),
                        kiv_FtoS(kLargestPiece, 0)));
    return {};
}

void RunDesigner::resize(const std::vector<int>& screens, QSizeF size) {
    const auto change = [=, this](int screen) {
        if (size.height() > draft.baseHeight()) // the style's sizes may have grown since
            draft.resize(screen, size.width(), size.height());
    };
    std::ranges::for_each(screens, change);
    armForScreens(change);
}

void RunDesigner::assignProduct(int screen) {
    if (QuotationData product = draft.segments[screen].product; chooseScreenProduct(product)) {
        armForScreens([=, this](int one) { draft.segments[one].product = product; });
        repeatOn({screen});
    }
}

void RunDesigner::stackLayers(const std::vector<int>& screens) {
    if (const auto layers = askLayerStack())
        for (const int screen : screens)
            draft.setLayers(screen, *layers);
}

double RunDesigner::innerRadius(int screen) const {
    return draft.segments[screen].unit.radius - draft.sizes.H / 2;
}

void RunDesigner::bend(int screen) {
    const bool isArc = draft.segments[screen].unit.isArc;
    if (const auto shape = askUnitShape({isArc, isArc ? innerRadius(screen) : kProposedRadius})) {
        armForScreens([=, this](int one) {
            draft.segments[one].unit.isArc = shape->isArc;
            draft.segments[one].unit.radius = shape->innerRadius + draft.sizes.H / 2;
        });
        repeatOn({screen});
    }
}

void RunDesigner::insertLayerAbove(int screen, int layer) {
    if (const auto added = askLayer()) {
        draft.insertLayer(screen, layer + 1, *added);
        armLayer(*added);
    }
}

void RunDesigner::changeLayer(int screen, int layer) {
    if (const auto changed = askLayer(draft.segments[screen].side1[layer])) {
        armLayer(*changed);
        repeatOn({screen, layer});
    }
}

void RunDesigner::copyLayer(int screen, int layer) {
    const ScrLay model = draft.segments[screen].side1[layer];
    if (const auto range = askLayerCopyRange(layer + 1))
        for (int number = 0; const int other : draft.screens())
            if (range->contains(++number))
                draft.putLayer(other, layer, model);
}
