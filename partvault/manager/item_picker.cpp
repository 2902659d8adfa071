#include "partvault/manager/item_picker.h"

#include "kivadd/shell/texts.h"
#include "partvault/catalogue/readers.h"
#include "partvault/item_list/item_list.h"
#include "partvault/manager/kind_tree.h"
#include "platform/dialogs/dialog.h"
#include "platform/dialogs/messages.h"

namespace {

const QString kAnySpecification = QStringLiteral("all");

std::vector<Relation> relatedTo(const Relation& main) {
    std::vector<Relation> related;
    for (CDBRecordset row(hwDatabase(), "SELECT * FROM HwRelation WHERE [表1] = ? AND [規格1] IN (?, ?)",
                          {main.table, main.specification, kAnySpecification});
         !row.IsEOF(); row.MoveNext())
        related.push_back({row["表2"].GetAsString(), row["規格2"].GetAsString()});
    return related;
}

// A part doesn't tell which table it was picked from; its specification has to.
std::optional<Relation> relationOfPart(const QString& specification) {
    const QString mainTables = "SELECT [表1] FROM HwRelation WHERE [規格1] = ?";
    if (const CDBRecordset named(hwDatabase(), mainTables, {specification}); !named.IsEOF())
        return Relation{named.GetField(0).GetAsString(), specification};
    for (CDBRecordset row(hwDatabase(), mainTables, {kAnySpecification}); !row.IsEOF(); row.MoveNext()) {
        const QString table = row.GetField(0).GetAsString();
        const QString sql = "SELECT Id FROM " + sqlName(table) + " WHERE [規格] = ?";
        if (!CDBRecordset(hwDatabase(), sql, {specification}).IsEOF())
            return Relation{table, specification};
    }
    return {};
}

class CDlgHwAddNew : public Dialog {
public:
    PickedItem picked{.id = ItemTable::kNoId, .quantity = 1};

    explicit CDlgHwAddNew(const std::optional<Relation>& filter)
        : Dialog(104, "選擇分解／附加五金件"), items(new ItemList(hwDatabase(), {"Id"})) {
        items->items.readOnly = true;
        items->setMinimumSize(700, 260);
        columns(label("五金件類別："), choice(kKinds).onChange([this] { showItems(); }), label("數量："),
                edit(1007, picked.quantity).range(1, 99999).width(80));
        custom(1006, items).onDoubleClick([this] { onOk(); });
        buttons(ok("確認"), cancel("取消"));
        if (filter)
            offerRelated(*filter);
        else
            offerAll();
        showItems();
    }

    void onOk() override {
        if (!updateData())
            return;
        picked.id = items->selectedId();
        if (picked.id == ItemTable::kNoId)
            messageBox("您必須選擇一個五金件！");
        else
            endDialog(OK);
    }

private:
    static constexpr int kKinds = 1005;

    void offerAll() {
        for (CDBRecordset row(hwDatabase(), "SELECT name FROM HwMain ORDER BY Id"); !row.IsEOF();
             row.MoveNext())
            addRow(kKinds, row.GetField(0).GetAsString());
        setText(kKinds, kAssemblyLibrary);
    }

    void offerRelated(const Relation& filter) {
        offered = relatedTo(filter);
        for (const Relation& one : offered) {
            for (CDBRecordset row(hwDatabase(), "SELECT name FROM HwMain WHERE tablename = ? ORDER BY Id",
                                  {one.table});
                 !row.IsEOF(); row.MoveNext())
                if (const QString name = row.GetField(0).GetAsString(); findRowBeginning(kKinds, name) < 0)
                    addRow(kKinds, name);
        }
        setIndex(kKinds, 0);
    }

    SqlCondition offeredOf(const QString& table) const {
        QVariantList specifications;
        for (const Relation& one : offered) {
            if (!sameText(one.table, table))
                continue;
            if (sameText(one.specification, kAnySpecification))
                return {};
            specifications << one.specification;
        }
        return {QStringList(specifications.size(), "[規格] = ?").join(" OR "), specifications};
    }

    void showItems() {
        picked.table = findLibrary(text(kKinds)).value_or(ItemLibrary()).table;
        if (picked.table.isEmpty())
            return items->clearRows();
        items->bind({picked.table,
                     offeredOf(picked.table),
                     {"Id", "名稱", "代號", "規格", "價格", "來源", "生產廠家", "說明"}});
    }

    ItemList* items;
    std::vector<Relation> offered; // empty: everything
};

} // namespace

std::optional<Relation> relationForNextPart(const QString& itemTable, const QStringList& partSpecifications) {
    if (partSpecifications.isEmpty()) {
        const Relation ofTable{itemTable, kAnySpecification};
        return relatedTo(ofTable).empty() ? std::nullopt : std::optional(ofTable);
    }
    const std::optional<Relation> ofLast = relationOfPart(partSpecifications.last());
    return ofLast ? ofLast : relationOfPart(partSpecifications.first());
}

std::optional<PickedItem> pickItem(const std::optional<Relation>& filter) {
    CDlgHwAddNew dialog(filter);
    return dialog.exec() == Dialog::OK ? std::optional(dialog.picked) : std::nullopt;
}

CDBRecordset PickedItem::read() const {
    return {hwDatabase(), "SELECT * FROM " + sqlName(table) + " WHERE Id = ?", {id}};
}

bool HwSelectAsseHw(AsseHwData1& item, QString& kind) {
    const std::optional<PickedItem> picked = pickItem();
    if (!picked)
        return false;
    const CDBRecordset row = picked->read();
    if (row.IsEOF() || !GetClassOfTable(picked->table, kind))
        return false;
    item = attachedItemOf(row);
    item.quantity = picked->quantity;
    return true;
}

bool HwSelectAsseHw(AsseHwData1& item) {
    QString kind;
    return HwSelectAsseHw(item, kind);
}
