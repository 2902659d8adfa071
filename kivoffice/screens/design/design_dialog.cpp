#include "kivoffice/screens/design/design_dialog.h"

#include "kivoffice/screens/styles/style_sizes_dialogs.h"
#include "platform/dialogs/messages.h"

namespace {

constexpr int kElevation = 1001, kScrollBar = 1000, kFace2 = 1289, kLayerMode = 1004, kStyleSizes = 1036;

constexpr int kLinesToScroll = 50, kPagesToScroll = 10;

template <class Style> bool editAs(ScreenSizes& sizes) {
    Style style;
    sizes.fillStyle(style);
    if (!editStyleSizes(style))
        return false;
    sizes.takeStyle(style);
    return true;
}

// Said while the dialog is still open, so that the design isn't lost. Empty when all is well.
QString whyUnbuildable(const RunDraft& draft) {
    for (int number = 1; const int screen : draft.screens()) {
        const ScrSegment& segment = draft.segments[screen];
        const double builtWidth = segment.width - draft.leastWidth();
        if (builtWidth <= 0)
            return "屏風的寬必須大于兩側的側邊預留尺寸!";
        if (segment.unit.isArc && builtWidth > fullTurn * segment.unit.radius)
            return QString("第%1塊屏風的寬不能大于整圓的周長!").arg(number);
        ++number;
    }
    return {};
}

} // namespace

CSlideBmp::CSlideBmp(RunDraft& draft, const QString& designWay, bool productsOnly)
    : Dialog(384, "屏風設計與布置"), draft(draft),
      designer(draft, designWay == kSingleUnitWay, productsOnly) {
    const auto turn = [this] {
        updateData();
        this->draft.showFace2(face == 1);
        refresh();
    };
    const auto changeMode = [this] {
        updateData();
        showPick({});
    };
    columns(row(label("款式:"), label(1006, draft.sizes.styleName)),
            row(label("設計方式:"), label(1274, designWay)),
            buttons(label("左鍵選取,右鍵打開菜單,雙擊復制")));
    picture(kElevation, 700, 320)
        .grows()
        .name("立面")
        .onPaint([this](QPainter& painter, QSize) {
            fitScrollBar(); // the window may have another size
            paintElevation(painter, elevation(), scrolled, picked);
        })
        .onMouse([this](Mouse button, QPoint at) { click(button, at); });
    scrollBar(kScrollBar, scrolled).onChange([this] { repaint(kElevation); });
    columns(row(radio(1290, "面1", face).onChange(turn), radio(kFace2, "面2", face).onChange(turn)),
            row(radio(1003, "編輯分塊", editMode).onChange(changeMode),
                radio(kLayerMode, "編輯分層", editMode).onChange(changeMode)),
            buttons(button(kStyleSizes, "款式參數...", [this] { editStyle(); }),
                    button(1321, "回退 ...", [this] { undo(); })));
    buttons(ok("完成"), cancel(), help("CSlideBmp"));
}

void CSlideBmp::onInit() {
    enable(kStyleSizes, !designer.productsOnly);
    enable(kLayerMode, !designer.productsOnly);
    refresh();
}

Elevation CSlideBmp::elevation() const { return {draft, size(kElevation)}; }

void CSlideBmp::fitScrollBar() {
    const int last = elevation().lastScrollPosition();
    setScrollRange(kScrollBar, last, last / kLinesToScroll, last / kPagesToScroll);
}

void CSlideBmp::refresh() {
    history.note(draft);
    const bool scrolledPastEnd = scrolled > elevation().lastScrollPosition();
    fitScrollBar();
    if (scrolledPastEnd)
        scrolled = 0;
    face = draft.onFace2;
    enable(kFace2,
           draft.sizes.doubleSided && !designer.productsOnly && draft.sizes.styleName != kRegularSeries);
    updateData(false);
    showPick({});
}

void CSlideBmp::showPick(ElevationPick pick) {
    picked = pick;
    describe(kElevation, elevationInWords(draft, picked));
    repaint(kElevation);
}

void CSlideBmp::click(Mouse button, QPoint at) {
    if (button == Mouse::Right)
        return openMenu();
    at.rx() += scrolled;
    showPick(editMode == 1 ? elevation().layerAt(at) : elevation().segmentAt(at));
    if (button == Mouse::Double && designer.repeatOn(picked))
        refresh();
}

void CSlideBmp::openMenu() {
    if (!picked)
        return;
    const RunDesigner::Menu menu = designer.menuFor(picked);
    std::vector<MenuItem> items;
    for (const RunDesigner::Entry& entry : menu)
        items.push_back(entry.item);
    if (const int chosen = popupMenu(items)) {
        menu[std::ranges::find(items, chosen, &MenuItem::id) - items.begin()].act();
        if (history.note(draft))
            refresh();
    }
}

void CSlideBmp::editStyle() {
    ScreenSizes sizes = draft.sizes;
    if (!(sizes.styleName == kRegularSeries ? editAs<tagFS_RegStyleData>(sizes)
                                            : editAs<tagFS_StyleData>(sizes)))
        return;
    if (!designer.singleUnits)
        sizes.sideAllow = 0;
    draft.setSizes(sizes);
    refresh();
}

void CSlideBmp::undo() {
    history.takeBack(draft);
    refresh();
}

void CSlideBmp::onOk() {
    while (draft.removeEndColumns()) {
        refresh();
        messageBox("最前與最后不能有連接柱,將自動刪除!");
    }
    if (const QString reason = whyUnbuildable(draft); !reason.isEmpty()) {
        messageBox(reason);
        return;
    }
    if (draft.lacksProducts() && messageBox("有些屏風未指定型號，將影響以后的統計。\n是否真要退出?",
                                            Buttons::YesNo, Icon::Question, "屏風設計") != Answer::Yes)
        return;
    draft.showFace2(false);
    if (!draft.sizes.doubleSided)
        draft.fitReverseFaces();
    endDialog(OK);
}
