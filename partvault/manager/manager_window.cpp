#include "partvault/manager/manager_window.h"

#include "partvault/item_list/item_list.h"
#include "partvault/manager/settings.h"

#include <QTimer>
#include <QTreeWidget>

namespace {

constexpr int kTree = 1008, kItems = 1009, kExplode = 1010, kAddition = 1011;
const char kItemsTitle[] = "ItemsTitle";
const QString kPlainTitle = QStringLiteral("五金件管理器");

// What the tabs show has no column, but for debugging.
ItemList* makeList(QStringList hidden, bool showsAllColumns) {
    if (!showsAllColumns)
        hidden << "說明"
               << "圖片"
               << "模型名";
    return new ItemList(hwDatabase(), hidden);
}

ItemList* makeAttachedList(bool showsAllColumns) {
    return makeList({"Id", "MainId", "TableName"}, showsAllColumns);
}

// Also says why their menu greys 安裝五金件.
QString titleOfItems(const ItemLibrary& library) {
    return library.command.isEmpty()
               ? "五金件　（右鍵：新增、復制、刪除　再點一次選中的行：修改）　這一種不畫在圖上，列清單時再加"
               : "五金件　（右鍵：安裝、新增、復制、刪除　再點一次選中的行：修改）";
}

} // namespace

CDlgHardwareManager::CDlgHardwareManager(bool showsAllColumns)
    : Dialog(129, kPlainTitle),
      itemList(makeList({"Id"}, showsAllColumns)), explode{"Explode", "分解件信息",
                                                           "分解件",  32775,
                                                           32779,     32776,
                                                           40010,     makeAttachedList(showsAllColumns)},
      addition{"Addition", "附加件信息", "附加件", 32777,
               32780,      32778,        40011,    makeAttachedList(showsAllColumns)} {
    const Control tree = custom(kTree, makeKindTree())
                             .onChange([this] { showLibrary(text(kTree)); })
                             .onMouse([this](Mouse, QPoint) { treeMenu(); });
    splitColumns(splitRows(tree, pages(0, {&details})).share(3),
                 splitRows(itemPane().share(2),
                           attachedPane(kExplode, explode, "清單只列它們，不列五金件本身"),
                           attachedPane(kAddition, addition, "清單把它們和五金件一起列出，例如螺釘"))
                     .share(7));
    standAlone({1240, 740});
    for (ItemList* list : {itemList, explode.list, addition.list}) {
        list->onPastLastRow = [this, list] { addOrCopy(*list); };
        QObject::connect(&list->items, &ItemTable::dataChanged, list, [this] { details.refresh(); });
    }
    setText(kTree, lastUsedLibrary());
    showLibrary(text(kTree));
}

Control CDlgHardwareManager::itemPane() {
    itemList->items.uniqueLabels = true;
    return column(label(kItemsTitle, titleOfItems(library)),
                  custom(kItems, itemList)
                      .onChange([this] { followSelection(); })
                      .onClick([this] { showDetails(); })
                      .onMouse([this](Mouse, QPoint) { itemMenu(); }));
}

Control CDlgHardwareManager::attachedPane(int id, Attached& attached, const QString& effect) {
    const auto describe = [this, &attached] { showDetails(&attached); };
    const Control title = label(attached.noun + "　（" + effect + "）");
    return column(title, custom(id, attached.list)
                             .name(attached.noun)
                             .onChange(describe)
                             .onClick(describe)
                             .onMouse([this, &attached](Mouse, QPoint) { attachedMenu(attached); }));
}

void CDlgHardwareManager::showTitle() {
    setTitle(managerSettings.Title.isEmpty() ? kPlainTitle : managerSettings.Title);
}

void CDlgHardwareManager::open() {
    showTitle();
    itemList->items.reread(currentId); // placing it may have given it another model
    show();
    window()->setWindowIcon(QIcon(":/partvault/node/0.svg"));
    auto* tree = static_cast<QTreeWidget*>(widget(kTree));
    QTimer::singleShot(0, tree, [tree] {
        tree->scrollTo(tree->currentIndex(), QTreeWidget::PositionAtCenter);
    }); // when it has its size
}

void CDlgHardwareManager::onCancel() {
    if (QWidget* typedIn = window()->focusWidget())
        typedIn->clearFocus(); // which stores a cell that is being edited
    details.saveDescription();
    close();
}

void CDlgHardwareManager::onClose() {
    onCancel();
    discarded = true;
}

void CDlgHardwareManager::showLibrary(const QString& name) {
    const std::optional<ItemLibrary> chosen = findLibrary(name);
    if (!chosen || chosen->table.isEmpty())
        return;            // a class, or a root
    itemList->clearRows(); // while its Ids still mean the old table
    library = *chosen;
    setText(kItemsTitle, titleOfItems(library));
    itemList->bind({library.table});
    itemList->selectId(itemList->items.idAt(0));
    showDetails();
    noteLastUsedLibrary(name);
}

void CDlgHardwareManager::followSelection() {
    const int id = itemList->selectedId();
    if (id == currentId)
        return;
    details.saveDescription();
    currentId = id;
    for (const Attached* attached : {&explode, &addition}) {
        if (id == ItemTable::kNoId)
            attached->list->clearRows();
        else
            attached->list->bind({attached->table, attachedTo(library.table, id)});
    }
    showDetails();
}

// Of the row that is selected in that list, or else of the item.
void CDlgHardwareManager::showDetails(const Attached* attached) {
    if (attached && attached->list->selectedId() != ItemTable::kNoId)
        details.showAttached(attached->tabTitle, attached->list->items, attached->list->selectedId());
    else
        details.showItem(library, itemList->items, currentId);
}
