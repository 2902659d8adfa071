#include "partvault/manager/manager_window.h"

#include "kivadd/shell/blocks/blocks.h"
#include "kivadd/shell/help.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/settings_store.h"
#include "kivadd/shell/texts.h"
#include "partvault/item_list/item_list.h"
#include "partvault/manager/hand_off.h"
#include "partvault/manager/item_files.h"
#include "partvault/manager/item_picker.h"
#include "partvault/manager/settings.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/commands.h"
#include "platform/editor/paths.h"

// The menus of the manager window, and what their commands do.

namespace {

const QString kChoosePicture = QStringLiteral("選擇/更換外觀圖片...");

struct MenuCommand {
    int id = 0; // 0 is a separator
    QString text;
    bool enabled = true;
    std::function<void()> run;
};

void offer(Dialog& dialog, const std::vector<MenuCommand>& commands) {
    std::vector<MenuItem> items;
    for (const MenuCommand& command : commands)
        items.push_back({command.id, command.text, command.enabled});
    if (const int chosen = dialog.popupMenu(items))
        std::ranges::find(commands, chosen, &MenuCommand::id)->run();
}

bool hasEdgeForm(const QString& command) {
    return QStringList{"BiasDowelFix", "BAFix2", "BAFix1", "BL2Fix"}.contains(command, Qt::CaseInsensitive);
}

tagHwLabel labelOf(const ItemList& list, int id) {
    const auto field = [&](const QString& name) { return list.items.fieldText(id, name); };
    return {field("名稱"), field("代號"), field("規格")};
}

QStringList specificationsIn(const ItemTable& items) {
    QStringList specifications;
    for (int row = 0; row < items.rowCount(); row++)
        specifications << items.fieldText(items.idAt(row), "規格");
    return specifications;
}

// The full path of a file that the user has named; says so when there is none.
bool findChosenFile(QString& path) {
    const QString named = path;
    const bool found = acedFindFile(named, path);
    if (!found)
        kiv_CannotFindFile(named);
    return found;
}

} // namespace

void CDlgHardwareManager::treeMenu() {
    const auto settings = [this] {
        editManagerSettings();
        showTitle();
    };
    offer(*this, {{40001, "設置...", true, settings},
                  {},
                  {40004, "導入...", false},
                  {40005, "另存為...", false},
                  {},
                  {40003, "幫助...", true, [this] { kiv_KivOnlineHelp(className()); }}});
}

void CDlgHardwareManager::itemMenu() {
    if (itemList->items.columnCount() == 0)
        return;
    const bool hasItem = currentId != ItemTable::kNoId, hasModel = hasItem && takesModels(library.kind);
    offer(*this, {{32771, hasItem ? "復制五金件" : "新增五金件", true, [this] { addOrCopy(*itemList); }},
                  {32772, "刪除五金件", hasItem, [this] { removeSelected(*itemList); }},
                  {},
                  {40006, kChoosePicture, hasItem, [this] { choosePicture(*itemList); }},
                  {40008, "選擇自制DWG模型...", hasModel, [this] { chooseModelFile(); }},
                  {40007, "從圖庫中選擇DWG模型...", hasModel, [this] { chooseLibraryModel(); }},
                  {},
                  {40002, "安裝五金件...", hasItem && !library.command.isEmpty(),
                   [this] { InstallSelectedHardware(false); }},
                  {40009, "按邊安裝五金件...", hasItem && hasEdgeForm(library.command),
                   [this] { InstallSelectedHardware(true); }}});
}

void CDlgHardwareManager::attachedMenu(const Attached& attached) {
    if (currentId == ItemTable::kNoId) {
        messageBox("您必須先在主列表框中選擇一種五金件!");
        return;
    }
    ItemList& list = *attached.list;
    const bool hasRow = list.selectedId() != ItemTable::kNoId;
    offer(*this, {{attached.copyId, "復制" + attached.noun, hasRow, [&] { addOrCopy(list); }},
                  {attached.pickId, "選擇" + attached.noun + "...", true, [&] { pickAttached(attached); }},
                  {attached.deleteId, "刪除" + attached.noun, hasRow, [&] { removeSelected(list); }},
                  {},
                  {attached.pictureId, kChoosePicture, hasRow, [&] { choosePicture(list); }}});
}

void CDlgHardwareManager::addOrCopy(ItemList& list) {
    const int selected = list.selectedId();
    list.selectId(selected == ItemTable::kNoId ? list.items.add({{"名稱", ItemTable::kToBeTyped}})
                                               : list.items.copy(selected));
}

void CDlgHardwareManager::removeSelected(ItemList& list) {
    const QString mayBeUsed = &list == itemList ? "\n圖形中可能還在使用它!" : "";
    if (askBeforeLoss("是否真要刪除 " + labelOf(list, list.selectedId()).text() + "?" + mayBeUsed))
        list.removeSelected();
}

void CDlgHardwareManager::pickAttached(const Attached& attached) {
    ItemTable& items = attached.list->items;
    const std::optional<PickedItem> picked = pickItem(
        &attached == &explode ? relationForNextPart(library.table, specificationsIn(items)) : std::nullopt);
    if (!picked)
        return;
    const CDBRecordset source = picked->read();
    if (source.IsEOF())
        return;
    SqlRow values = {
        {"TableName", library.table.toUpper()}, {"MainId", currentId}, {"數量", picked->quantity}};
    for (const QString field : {"名稱", "代號", "規格"})
        values.emplace_back(field, heldToLabelWidth(field, source[field].GetAsString()));
    for (const QString field : {"價格", "來源", "生產廠家", "說明", "圖片"})
        values.emplace_back(field, source[field].value());
    items.add(values);
    attached.list->scrollToBottom();
    attached.list->widenColumns();
}

void CDlgHardwareManager::choosePicture(ItemList& list) {
    const int id = list.selectedId();
    QString path = picturePath(list.items.fieldText(id, "圖片"));
    const QString filter =
        "圖片 (*.jpg *.jpeg *.png *.bmp *.gif);;JPG (*.jpg);;JPEG (*.jpeg);;BMP (*.bmp);;GIF (*.gif)";
    if (chooseFileToOpen(path, filter, "選擇外觀圖片") && findChosenFile(path))
        list.items.store(id, "圖片", path);
}

void CDlgHardwareManager::chooseModelFile() {
    QString path = modelPath(itemList->items.fieldText(currentId, "模型名"));
    if (chooseFileToOpen(path, "圖形 (*.dwg *.DWG)", "選擇模型文件") && findChosenFile(path))
        SetCurrentModel(path);
}

void CDlgHardwareManager::chooseLibraryModel() {
    QString path;
    QStringList data;
    if (kiv_SelectDwgFromLib("一般圖庫", "家具設計圖庫", path, data))
        SetCurrentModel(path);
}

void CDlgHardwareManager::SetCurrentModel(const QString& drawing) {
    if (!itemList->items.store(currentId, "模型名", drawing))
        return;
    if (!sameText(library.kind, kAssemblyKind)) // these are too unlike each other to share their drawings
        addModelToKind(library.kind, drawing);
    details.refresh();
}

void CDlgHardwareManager::InstallSelectedHardware(bool byEdge) {
    const tagHwLabel item = labelOf(*itemList, currentId);
    setInstallLabel(item);
    if (sameText(library.command, "BiasDowelFix")) // its dialog proposes what it remembers
        kiv_W("CBiasDowelDlg", sameText(library.kind, "Dowel") ? "m_dowelHwData" : "m_biasHwData", item);
    minimise();
    acedPostCommand(library.command + (byEdge ? "_edge\n" : "\n"));
}
