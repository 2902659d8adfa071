#include "partvault/manager/item_details.h"

#include "kivadd/shell/texts.h"
#include "partvault/manager/item_files.h"
#include "partvault/manager/picture_pane.h"
#include "platform/dialogs/messages.h"

#include <QTabBar>

namespace {

constexpr int kTabs = 1001, kDiagram = 1016, kDescription = 1003, kPhoto = 1017, kModels = 1007,
              kPreview = 1018;
enum Tab { DiagramTab, DescriptionTab, ModelTab };
const QString kItemTitle = QStringLiteral("產品信息及外觀圖");
const QString kNoModel = QStringLiteral("不使用模型,系統自動繪制");

bool isDrawingName(const QString& text) { return text.indexOf(".DWG", 0, Qt::CaseInsensitive) > 0; }

} // namespace

ItemDetails::ItemDetails() : diagram(new CBmpStatic), photo(new CBmpStatic) {
    tabs(kTabs, {"開孔示意圖", kItemTitle, "CAD 模型圖"}).onChange([this] { showTab(); });
    custom(kDiagram, diagram);
    edit(kDescription).lines(3).onChange([this] { isDescriptionTyped = true; }).onFocusLost([this] {
        saveDescription();
    });
    custom(kPhoto, photo);
    choice(kModels).onChange([this] { chooseModel(); });
    picture(kPreview, 60, 60).grows().onPaint([this](QPainter& painter, QSize size) {
        preview.paint(painter, size);
    });
    widget(kModels)->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed); // a long path widens nothing
    static_cast<QTabBar*>(widget(kTabs))->setUsesScrollButtons(false);        // all three always show
    refresh();
}

void ItemDetails::onInit() { widget(kTabs)->parentWidget()->setContentsMargins({}); } // flush with the tree

void ItemDetails::showItem(const ItemLibrary& shown, ItemTable& items, int id) {
    saveDescription();
    library = shown;
    item = {&items, id};
    describe(kItemTitle, item);
}

void ItemDetails::showAttached(const QString& tabTitle, ItemTable& table, int id) {
    saveDescription();
    describe(tabTitle, {&table, id});
}

void ItemDetails::describe(const QString& tabTitle, Row row) {
    described = row;
    setRowText(kTabs, DescriptionTab, tabTitle);
    refresh();
}

void ItemDetails::refresh() {
    if (!isDescriptionTyped && text(kDescription) != described["說明"])
        setText(kDescription, described["說明"]);
    enable(kDescription, bool(described));
    fillModels();
    showTab();
}

void ItemDetails::saveDescription() {
    if (std::exchange(isDescriptionTyped, false) && described)
        described.table->store(described.id, "說明", text(kDescription));
}

void ItemDetails::fillModels() {
    QStringList names = item ? modelsOfKind(library.kind) : QStringList();
    const bool hasChoice = !names.isEmpty(), isAssembly = sameText(library.kind, kAssemblyKind);
    QString own = item["模型名"].trimmed();
    if (own.isEmpty() && isAssembly && !hasChoice && !item["規格"].isEmpty())
        own = item["規格"] + ".DWG";
    if (!own.isEmpty() && (hasChoice || isAssembly) && !names.contains(own, Qt::CaseInsensitive))
        names << own;
    if (item && names.isEmpty() && !isAssembly)
        names << kNoModel;
    if (names != rows(kModels))
        setRows(kModels, names);
    setIndex(kModels, std::max(findRow(kModels, own), 0));
    enable(kModels, hasChoice);
}

void ItemDetails::chooseModel() {
    const QString chosen = text(kModels);
    if (item && isDrawingName(chosen))
        item.table->store(item.id, "模型名", chosen);
    showTab();
}

void ItemDetails::showTab() {
    const int tab = index(kTabs);
    for (const auto& [control, itsTab] : {std::pair{kDiagram, DiagramTab},
                                          {kDescription, DescriptionTab},
                                          {kPhoto, DescriptionTab},
                                          {kModels, ModelTab},
                                          {kPreview, ModelTab}})
        setVisible(control, tab == itsTab);

    if (tab == DiagramTab) {
        if (const QString file = drillDiagramPath(library.drillDiagram); file != diagram->file())
            diagram->showFile(file);
    } else if (tab == DescriptionTab) {
        if (const QString file = picturePath(described["圖片"]);
            file != photo->file() && !photo->showFile(file))
            messageBox("從流中裝載圖像失敗！");
    } else if (const QString file = modelPath(text(kModels)); file != previewed) {
        previewed = file;
        preview = DrawingPreview(file);
        repaint(kPreview);
    }
}
