#include "kivadd/shell/system_parameters.h"
#include "kivoffice/backup/backup.h"
#include "kivoffice/database/product_database.h"
#include "partvault/manager/hand_off.h"
#include "platform/dialogs/dialog.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"

namespace {

bool askOkCancel(const QString& text) {
    return messageBox(text, Buttons::OkCancel, Icon::Question, "KIV") == Answer::Ok;
}

class CBackupDlg : public Dialog {
public:
    CBackupDlg() : Dialog(1599, "家具設計系統重要數據備份與恢復") {
        QStringList names;
        for (const BackupCategory& category : backup.categories)
            names << category.name;
        row(label("類別  (&C):"), choice(kCategory, names).onChange([this] { showItems(); }));
        row(button(1002, "備份目錄(&D)", [this] { askForFolder(); }), edit(kFolder).name("目錄").readOnly());
        columns(report(kItems, {{"數據對象", 200}, {"備份時間", 150}, {"狀態", 80}})
                    .name("數據")
                    .multi()
                    .lines(9)
                    .onChange([this] { enableButtons(); }),
                column(button(kSave, "備份(&B)", [this] { saveSelected(); }).disabled(),
                       button(kRestore, "恢復(&R)", [this] { restoreSelected(); }).disabled(),
                       button(1006, "全部備份(&A)", [this] { saveAll(); }),
                       button(1005, "全部恢復(&L)", [this] { restoreAll(); })));
        row(label("在關閉家具設計系統的情況下, 可以從<開始>菜單中選擇<騰岳家具設計系統>,\n"
                  "然后選擇<系統文件備份與恢復>來實現數據自動備份與恢復")
                .width(520));
        buttons(ok(), cancel(), help("CBackupDlg"));
    }

    void onInit() override {
        setIndex(kCategory, 0);
        showFolder();
    }

    bool hasRestored = false;

private:
    enum { kCategory = 1001, kItems = 1009, kFolder = 1010, kSave = 1003, kRestore = 4 };
    using Items = std::vector<BackupItem>;

    Items shownItems() const {
        return index(kCategory) < 0 ? Items() : backup.categories[index(kCategory)].items;
    }

    Items selectedItems() const {
        const Items shown = shownItems();
        Items items;
        for (const int row : selectedRows(kItems))
            items.push_back(shown[row]);
        return items;
    }

    Items allItems() const {
        Items items;
        for (const BackupCategory& category : backup.categories)
            items.insert(items.end(), category.items.begin(), category.items.end());
        return items;
    }

    void showFolder() {
        setText(kFolder, backup.folder().isEmpty() ? "還沒有設置路徑！請設置路徑！" : backup.folder());
        showItems();
    }

    void showItems() {
        clearRows(kItems);
        for (const BackupItem& item : shownItems())
            addRow(kItems, item.name);
        ShowBackupStates();
    }

    void ShowBackupStates() {
        int row = 0;
        for (const BackupItem& item : shownItems())
            setRowCells(kItems, row++,
                        {item.name, backup.timeOfCopy(item), backup.hasCopy(item) ? "已備份" : "未備份"});
        enableButtons();
    }

    void enableButtons() {
        const Items items = selectedItems();
        enable(kSave, !items.empty());
        if (!items.empty())
            enable(kRestore, std::ranges::all_of(items, [this](auto& item) { return backup.hasCopy(item); }));
    }

    void askForFolder() {
        if (QString path = backup.folder(); chooseFolder(path, "請選擇要備份的文件夾：")) {
            backup.setFolder(path);
            showFolder();
        }
    }

    bool save(const Items& items) {
        const QStringList failed = backup.save(items);
        if (!failed.isEmpty()) // where the folder is there, the cause lies with the files or a full disk
            askOkCancel("備份路徑不存在！" +
                        (backup.isReachable() ? "\n無法備份文件 " + failed.join(", ") : ""));
        ShowBackupStates();
        focus(kItems);
        return failed.isEmpty();
    }

    void saveSelected() {
        if (const Items items = selectedItems(); !items.empty() && askOkCancel("你確實要備份這些數據嗎？"))
            save(items);
    }

    void saveAll() {
        if (askOkCancel("你確實要備份全部數據嗎？") && save(allItems()))
            messageBox("已經成功備份全部數據文件!");
    }

    void restore(const Items& items, const QString& success) {
        QStringList failures, kept;
        for (const BackupItem& item : items) {
            const Restoring outcome = backup.restore(item, kept);
            if (outcome == Restoring::Done)
                hasRestored = true;
            else
                failures << "無法恢復文件 " + backup.pathOfCopy(item);
            if (outcome == Restoring::Useless)
                failures << "它是空的或無法讀取，現有的數據沒有改變。";
        }
        const QString note = kept.isEmpty() ? QString()
                                            : "\n原來的數據保留在 " + backup.dataFolder + ": " +
                                                  kept.join(", ").remove(backup.dataFolder);
        if (failures.isEmpty())
            messageBox(success + note);
        else
            acedAlert(failures.join('\n') + note);
        focus(kItems);
    }

    void restoreSelected() {
        if (const Items items = selectedItems(); !items.empty() && askOkCancel("你確實要恢復這些數據嗎？"))
            restore(items, "已經成功恢復文件!");
    }

    void restoreAll() {
        if (!askOkCancel("你確實要恢復全部數據嗎？"))
            return;
        Items items = allItems();
        if (backup.isReachable())
            std::erase_if(items, [this](const BackupItem& item) { return !backup.hasCopy(item); });
        if (items.empty()) // most likely the wrong folder
            acedAlert("文件夾中沒有備份，沒有恢復任何文件!\n" + backup.folder());
        else
            restore(items, "已經成功恢復所有有備份記錄的文件!");
    }

    Backup backup;
};

} // namespace

void cmd_BackUp() {
    const ClosedCatalogue catalogue;
    const ClosedProductDatabase products;
    CBackupDlg dialog;
    dialog.exec();
    if (dialog.hasRestored) { // all other data is read when it is needed
        systemParameters() = {};
        readSystemParameters();
    }
}
