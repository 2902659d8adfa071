/*
 * Lets the user edit a product's accessories in a list, with a second dialog for quantity and
 * sizes. The list dialog works on a copy, and the public functions change the caller's data only
 * after confirmation. Rows and the `accessories` vector have to match by index: append() and put()
 * fill both, and deletion removes from both. New accessories come from the product browser
 * followed by the size dialog.
 */
#include "kivoffice/products/accessory_dialogs.h"

#include "kivadd/shell/list_editing.h"
#include "kivoffice/products/product_browser.h"
#include "kivoffice/products/product_dialog.h"

namespace {

struct CQuoAsseDimDlg : Dialog {
    enum { kQuantity = 1118, kWidth = 1011, kDepth = 1003, kHeight = 1004 };

    int quantity = 1;
    QString width, depth, height;

    CQuoAsseDimDlg() : Dialog(191, "數量以及尺寸") {
        row(label("數量"), edit(kQuantity, quantity).range(1, 100000));
        row(label("寬(長)"), edit(kWidth, width));
        row(label("深"), edit(kDepth, depth));
        row(label("高"), edit(kHeight, height));
        buttons(ok("確認"), cancel("取消"));
    }

    void onOk() override {
        // The sizes become fields of a '^'-separated line. A separator inside one would add a
        // field, and the line would no longer be read as an accessory.
        if (freeOfSeparator(*this, {kWidth, kDepth, kHeight}))
            Dialog::onOk();
    }
};

bool askQuantityAndSizes(tagQuoAsseData& accessory) {
    return kiv_QuoAsseDimDlg(accessory.quantity, accessory.width, accessory.depth, accessory.height);
}

class CQuotationAsseDlg : public Dialog {
public:
    std::vector<tagQuoAsseData> accessories; // row for row

    CQuotationAsseDlg() : Dialog(189, "產品的附加配件") {
        shown
            .report(*this, kList,
                    {{"數量", 50, Column::Centre},
                     {"寬(長)", 60, Column::Centre},
                     {"深", 50, Column::Centre},
                     {"高", 50, Column::Centre}})
            .onMouse([this](Mouse, QPoint) { showMenu(); });
        row(label("在列表中按鼠標右鍵,可以選擇、修改或刪除配件"));
        buttons(ok("確認"), cancel("取消"), help("CQuotationAsseDlg"));
    }

    void onInit() override {
        // The vector is emptied first because append() adds every entry to it again. Looping over
        // the member itself would let it grow, and move, under the loop.
        for (const tagQuoAsseData& accessory : std::exchange(accessories, {}))
            append(accessory);
        setIndex(kList, 0);
    }

private:
    static constexpr int kList = 1054;
    enum { kChoose = 32778, kChange = 32779, kQuantityAndSizes = 32772, kDelete = 32780 };

    void showMenu() {
        const int row = index(kList);
        const bool any = row >= 0;
        // A copy, so a cancelled dialog leaves the list as it was. Without a selected row it is a
        // blank one, which is enough for choosing a new accessory.
        tagQuoAsseData accessory = any ? accessories[row] : tagQuoAsseData();
        // Without a row the entries that need one are disabled, so `row` is a valid index wherever
        // it is used below.
        switch (popupMenu({{kChoose, "選擇 ..."},
                           {},
                           {kChange, "修改", any},
                           {kQuantityAndSizes, "數量/尺寸", any},
                           {},
                           {kDelete, "刪除 ", any}})) {
        case kChoose:
            if (kiv_SelectDataFromMdb(accessory))
                append(accessory);
            break;
        case kChange:
            if (editProduct(accessory.product))
                put(row, accessory);
            break;
        case kQuantityAndSizes:
            if (askQuantityAndSizes(accessory))
                put(row, accessory);
            break;
        case kDelete:
            // Deletes nothing unless the answer is the very row for which the menu was opened.
            if (rowToDelete(*this, kList) == row) {
                accessories.erase(accessories.begin() + row);
                deleteRow(*this, kList, row);
            }
        }
    }

    void append(const tagQuoAsseData& accessory) {
        // put() assigns to an existing element, so room is made first. With three accessories the
        // vector grows to four, and the new row 3 matches index 3.
        accessories.emplace_back();
        put(addRow(kList, QString()), accessory);
    }

    void put(int row, tagQuoAsseData accessory) {
        // Applies on opening too, since onInit() comes through here. Confirming the dialog
        // therefore hands back the products as withListedPrice() gave them.
        accessory.product = withListedPrice(accessory.product);
        // The first four cells stand under the four headings given in the constructor; the
        // product's cells follow.
        setRowCells(kList, row,
                    QStringList{QString::number(accessory.quantity), accessory.width, accessory.depth,
                                accessory.height} +
                        shown.cells(accessory.product));
        // Comes last, because moving the accessory away leaves its texts unusable for the cells
        // above.
        accessories[row] = std::move(accessory);
    }

    // Gives both the headings and the cells, which keeps the two in the same order.
    const ProductColumns shown = ProductColumns()
                                     .hiding({ProductColumn::Drawing})
                                     .moving(ProductColumn::Colour, ProductColumn::Material);
};

} // namespace

bool kiv_ModifyQuoAsseDataFromDlg(std::vector<tagQuoAsseData>& accessories) {
    CQuotationAsseDlg dialog;
    dialog.accessories = accessories;
    if (dialog.exec() != Dialog::OK)
        return false;
    accessories = dialog.accessories;
    return true;
}

bool kiv_QuoAsseDimDlg(int& quantity, QString& width, QString& depth, QString& height) {
    CQuoAsseDimDlg dialog;
    dialog.quantity = quantity;
    dialog.width = width;
    dialog.depth = depth;
    dialog.height = height;
    if (dialog.exec() != Dialog::OK)
        return false;
    quantity = dialog.quantity;
    // The same limit is applied when a line is read from the file, so a saved size comes back
    // unchanged.
    width = dialog.width.left(tagQuoAsseData::kLongestSize);
    depth = dialog.depth.left(tagQuoAsseData::kLongestSize);
    height = dialog.height.left(tagQuoAsseData::kLongestSize);
    return true;
}

bool kiv_SelectDataFromMdb(tagQuoAsseData& accessory) {
    tagQuoAsseData chosen;
    // Quantity and sizes are asked for only once a product is chosen, and start from 1 and empty
    // texts. `accessory` stays untouched if either dialog is cancelled.
    if (!chooseProduct(chosen.product) || !askQuantityAndSizes(chosen))
        return false;
    accessory = chosen;
    return true;
}
