/*
 * Lets the user attach hardware and purchased parts, and hands them to the caller's two lists. The
 * dialog shows two tabs in one list control: shown holds the rows of the open tab, while kept
 * holds those of both and outlives the dialog. Rows go from shown to kept when the tab changes and
 * on OK. EditAttachedParts either replaces the caller's lists or adds to them, and in the second
 * case hardware is first divided by ExplodeHardwareItem.
 */
#include "kivedit/purchased_parts/attached_parts.h"

#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "kivedit/purchased_parts/purchased_dialogs.h"
#include "partvault/catalogue/readers.h"
#include "partvault/manager/item_picker.h"
#include "platform/editor/output.h"

#include <QIcon>

#include <array>

namespace {

struct AttachedRow {
    tagDetailItem item;
    QString price;         // as shown
    bool isListed = false; // was taken for a report

    QStringList cells() const {
        return {item.name, item.code, item.specs, price, QString::number(item.count), item.className};
    }
};

struct CHardwareAsseDlg : Dialog {
    enum Tab { Hardware, Purchased };

    // Starts as false in each new dialog although kept lives on, so rows from an earlier report
    // are offered but count only once their tab is ticked.
    std::array<bool, 2> taken{}; // the tabs that the user has ticked

    CHardwareAsseDlg() : Dialog(617, "附加五金件/外購件及其它另配件") {
        row(tabs(kTabs, {"附加五金件", "附加外購件及其它另配件"}).name("種類").onChange([this] {
            // Here tab still names the tab being left, so its rows must be stored before showTab
            // moves on.
            kept[tab] = shown;
            showTab();
        }));
        row(check(kTake, "附加五金件").name("附加").onChange([this] { followCheck(); }));
        columns(report(kRows, {{"名稱", 150, Column::Centre},
                               {"代號", 100, Column::Centre},
                               {"規格", 130, Column::Centre},
                               {"單件價格", 80, Column::Centre},
                               {"總數量", 70, Column::Centre},
                               {"classname", 0}})
                    .name("配件")
                    .lines(9)
                    .onDoubleClick([this] { changeQuantity(); }),
                column(button(kSelect, "選擇(&S)...",
                              [this] { tab == Hardware ? selectHardware() : selectPurchased(); }),
                       button(kDelete, "刪除(&D)", [this] { deleteSelected(); }),
                       button(kQuantity, "數量(&N)", [this] { changeQuantity(); })));
        label("抽屜滑道、移門滑輪和衣杆托按單只填，清單裡兩只合成一付（對）：三個抽屜的滑道填 6，清單裡是 3 "
              "付。");
        buttons(ok("繼續(&G)..."), help("CHardwareAsseDlg"));
    }

    // In place of the rows of the last time.
    void startFrom(Tab which, const std::vector<tagDetailItem>& items) {
        // Ticked from the start, so that a plain OK gives the caller's own items back.
        taken[which] = true;
        kept[which].clear();
        // isListed stays false in these rows, so leftOut doesn't count them in a later report.
        for (const tagDetailItem& item : items)
            kept[which].push_back({item, fixedText(item.price, 2)});
    }

    std::vector<tagDetailItem> takenItems(Tab which) const {
        std::vector<tagDetailItem> items;
        // Reads kept and not shown, so the open tab's changes are included only after onOk has
        // stored them.
        if (taken[which])
            std::ranges::transform(kept[which], std::back_inserter(items), &AttachedRow::item);
        return items;
    }

    // How many rows an earlier report had, and this one lacks because their tab isn't ticked. Those of a
    // board that was edited meanwhile come with the board.
    int leftOut(Tab which) const {
        return taken[which] ? 0 : int(std::ranges::count(kept[which], true, &AttachedRow::isListed));
    }
    void keepAsListed(Tab which) {
        // A mark once set stays, also when a later report leaves the tab out.
        for (AttachedRow& row : kept[which])
            row.isListed |= taken[which];
    }

    void onInit() override {
        showTab();
        // Must follow showTab, because entered() takes the open tab's rows from shown.
        enteredAtStart = entered();
    }
    bool hasUnsaved() const override { return entered() != enteredAtStart; }

    void onOk() override {
        kept[tab] = shown;
        endDialog(OK);
    }

private:
    static constexpr int kTabs = 1507, kTake = 1486, kRows = 1054, kSelect = 1010, kDelete = 1065,
                         kQuantity = 1247;

    // Rows of a tab that was left are kept for the next list, but this one would lack them.
    std::vector<QStringList> entered() const {
        std::vector<QStringList> all;
        for (Tab each : {Hardware, Purchased}) {
            // The open tab is read from shown, because kept lags behind it until the tab is left.
            // The tick is noted with each row, so ticking a tab without rows doesn't count as a
            // change.
            for (const AttachedRow& row : each == tab ? shown : kept[each])
                all.push_back(row.cells() << QString::number(each) << QString::number(taken[each]));
        }
        return all;
    }

    void showTab() {
        tab = index(kTabs) == Purchased ? Purchased : Hardware;
        shown = kept[tab];
        clearRows(kRows);
        for (const AttachedRow& row : shown)
            showRow(row);
        setIndex(kRows, 0);
        setText(kTake, rowText(kTabs, tab));
        // The box serves both tabs, so it must get this tab's tick before followCheck reads it
        // back. Otherwise the tick of the tab just left would be written to this one.
        setChecked(kTake, taken[tab]);
        followCheck();
    }

    void showRow(const AttachedRow& row) { setRowIcon(kRows, addRow(kRows, row.cells()), partIcon()); }

    void followCheck() {
        taken[tab] = isChecked(kTake);
        for (int id : {kRows, kSelect, kDelete, kQuantity})
            enable(id, taken[tab]);
    }

    void append(const tagDetailItem& item) {
        // Rows in shown and in the list control go by the same index, so they are added, changed
        // and deleted together.
        shown.push_back({item, kiv_FtoS(item.price, 2)});
        showRow(shown.back());
        setIndex(kRows, int(shown.size()) - 1);
    }

    void selectHardware() {
        AsseHwData1 item;
        // The kind is stored as className, which ExplodeHardwareItem later needs to look up the
        // item's parts.
        if (QString kind; HwSelectAsseHw(item, kind))
            append({.code = item.code,
                    .name = item.name,
                    .specs = item.specification,
                    .count = item.quantity,
                    .price = item.price,
                    .className = kind});
    }

    void selectPurchased() {
        CHardwareAsseLibDlg library;
        // A library closed with OK may still have no part chosen. The quantity is asked for last,
        // and without one nothing is added.
        if (int quantity = 0; library.exec() == OK && library.chosen && askForQuantity(quantity)) {
            const tagToBuyData& part = *library.chosen;
            append({.code = part.code,
                    .name = part.name,
                    .specs = part.specification,
                    .count = quantity,
                    .price = part.price});
        }
    }

    bool askForQuantity(int& quantity) const {
        return askQuantity(tab == Hardware ? "五金件數量" : "外購件數量", quantity);
    }

    void changeQuantity() {
        // The quantity dialog gets the row's own count by reference, and the cells are made anew
        // from it after a confirmed change.
        if (const int row = index(kRows); row >= 0 && askForQuantity(shown[row].item.count))
            setRowCells(kRows, row, shown[row].cells());
    }

    void deleteSelected() {
        if (const int row = rowToDelete(*this, kRows); row >= 0) {
            shown.erase(shown.begin() + row);
            deleteRow(*this, kRows, row);
        }
    }

    // What was attached to one report is offered again for the next.
    inline static std::array<std::vector<AttachedRow>, 2> kept;

    Tab tab = Hardware;
    std::vector<AttachedRow> shown; // kept when the tab is left, or on OK
    std::vector<QStringList> enteredAtStart;
};

} // namespace

// Adds to items the parts and the additions that belong to one piece of hardware, multiplied by
// its count. The items already there stay.
void ExplodeHardwareItem(const QString& className, const QString& name, const QString& code,
                         const QString& styleNo, int count, std::vector<tagDetailItem>& items,
                         bool& exploded) {
    std::vector<AsseHwData1> parts, additions;
    ReadHwDivideAsseInfo(className, {name, code, styleNo}, parts, additions);
    // Noted before the additions are joined in, so it speaks for the parts alone. Hardware with
    // additions but no parts isn't exploded: its additions are in items, and EditAttachedParts
    // lists the hardware itself as well.
    exploded = !parts.empty();
    parts.insert(parts.end(), additions.begin(), additions.end());
    // An item that needs 4 of a part and is attached 3 times gives 12. The product is worked out
    // in 64 bits, so that two large counts don't overflow before limitedCount sees them.
    for (const AsseHwData1& part : parts)
        items.push_back({.code = part.code,
                         .name = part.name,
                         .specs = part.specification,
                         .count = limitedCount(qint64(part.quantity) * count),
                         .price = part.price});
}

// In Edit mode the lists are input and output, and a cancel leaves them as they were. Otherwise
// the chosen items are added behind what the lists hold, and the result tells whether the user
// confirmed.
bool EditAttachedParts(std::vector<tagDetailItem>& fittings, std::vector<tagDetailItem>& purchased,
                       AttachedParts mode) {
    using enum CHardwareAsseDlg::Tab;
    CHardwareAsseDlg dialog;
    if (mode == AttachedParts::Edit) {
        dialog.startFrom(Hardware, fittings);
        dialog.startFrom(Purchased, purchased);
    }
    const bool isConfirmed = dialog.exec() == Dialog::OK;
    if (mode == AttachedParts::Edit) {
        if (isConfirmed) {
            fittings = dialog.takenItems(Hardware);
            purchased = dialog.takenItems(Purchased);
        }
        return isConfirmed;
    }
    // With both ticks cleared, takenItems gives nothing, keepAsListed marks nothing, and leftOut
    // counts the marked rows of both tabs.
    if (!isConfirmed) // the list is made all the same, without any of them
        dialog.taken = {};
    const std::pair<CHardwareAsseDlg::Tab, QString> kinds[] = {{Hardware, "五金件"}, {Purchased, "外購件"}};
    // For each tab one of two things happens: a ticked one has its rows marked as listed, an
    // unticked one has its marked rows reported as missing. Three marked hardware rows whose tab
    // isn't ticked give a message with the number 3.
    for (const auto& [kind, name] : kinds) {
        if (const int rows = dialog.leftOut(kind); rows > 0)
            tell(QString(isConfirmed ? "\n上次附加的%1有 %2 行沒有勾選，這張清單不含它們。"
                                     : "\n附加的%1有 %2 行，這張清單不含它們。")
                     .arg(name)
                     .arg(rows));
        dialog.keepAsListed(kind);
    }
    for (const tagDetailItem& item : dialog.takenItems(Hardware)) {
        bool exploded = false;
        // The specification serves as the style number in the lookup. The parts go straight into
        // fittings.
        ExplodeHardwareItem(item.className, item.name, item.code, item.specs, item.count, fittings, exploded);
        // Hardware that has no parts to be divided into is listed as it is.
        if (!exploded)
            fittings.push_back(item);
    }
    // Purchased parts aren't divided, so they are added as they were entered.
    std::ranges::copy(dialog.takenItems(Purchased), std::back_inserter(purchased));
    return isConfirmed;
}
