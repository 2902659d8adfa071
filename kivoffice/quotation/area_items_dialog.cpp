#include "kivoffice/quotation/area_items_dialog.h"

#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivoffice/products/product_browser.h"
#include "kivoffice/products/product_dialog.h"
#include "platform/plain_number.h"

namespace {

constexpr int kItems = 1054, kLeftOut = 1055;

const ProductColumns& itemColumns() {
    static const ProductColumns columns =
        ProductColumns().hiding({ProductColumn::Unit, ProductColumn::Drawing});
    return columns;
}

QStringList itemCells(const tagUnionQuoData& item) {
    return QStringList{QString::number(item.quantity)} + itemColumns().cells(item.product);
}

// False, and no change, unless the answer is a whole number above 0.
bool askForQuantity(int& quantity) {
    QString text = quantity > 0 ? QString::number(quantity) : QString();
    const int typed = kiv_ShowEditDlg("產品數量", "數量:", text) ? plainNumber(text).toInt() : 0;
    if (typed > 0)
        quantity = typed;
    return typed > 0;
}

} // namespace

CQuoDataAsseDlg::CQuoDataAsseDlg(const QString& floor, const QString& area, bool counted)
    : Dialog(135, QString(counted ? "[%1] [%2] 的報價數據,可以修改或補充報價數據" : "%1 %2 的報價數據")
                      .arg(floor, area)) {
    itemColumns().report(*this, kItems, {{"數量", 50, Column::Centre}}).onDoubleClick([this] {
        changeQuantity();
    });
    row(label(kLeftOut, ""));
    buttons(button(1001, "選擇 (&S)...", [this] { addItem(); }),
            button(1011, "修改(&M)", [this] { changeProduct(); }),
            button(1247, "數量 (&N)", [this] { changeQuantity(); }),
            button(1065, "刪除 (&D)", [this] { deleteItem(); }), ok("繼續 (&G)..."), cancel(),
            help("CQuoDataAsseDlg"));
}

void CQuoDataAsseDlg::onInit() {
    itemsAtStart = items;
    for (const tagUnionQuoData& item : items)
        addRow(kItems, itemCells(item));
    setIndex(kItems, 0);
    showNotes();
}

// An area may be counted in parts, so only the user knows whether it is the same furniture.
void CQuoDataAsseDlg::showNotes() {
    const auto isAgain = [](const tagUnionQuoData& a, tagUnionQuoData b) {
        b.product.unitprice = a.product.unitprice; // whatever it costs by now
        return a.product == b.product;
    };
    const auto counted = items.begin() + earlier;
    if (std::find_first_of(items.begin(), counted, counted, items.end(), isAgain) == counted)
        earlier = 0;
    QStringList notes;
    if (earlier > 0)
        notes += QString("前%1行是以前統計的. 圖上亮著的家具若那時已算過, 就算了兩次, 請刪除或減少前面的.")
                     .arg(earlier);
    if (leftOut > 0)
        notes += QString("有%1件板件或屏風連接柱不是產品, 沒有計入. 要報價, 請按「選擇」補充.").arg(leftOut);
    setVisible(kLeftOut, !notes.isEmpty());
    setText(kLeftOut, notes.join('\n'));
}

bool CQuoDataAsseDlg::hasUnsaved() const {
    return !std::ranges::equal(items, itemsAtStart, {}, itemCells, itemCells);
}

void CQuoDataAsseDlg::addItem() {
    tagUnionQuoData item;
    if (!chooseProduct(item.product) || !askForQuantity(item.quantity))
        return;
    items.push_back(item);
    setIndex(kItems, addRow(kItems, itemCells(item)));
}

void CQuoDataAsseDlg::changeProduct() {
    const int row = index(kItems);
    if (row < 0)
        return;
    items[row].product = withListedPrice(items[row].product);
    if (editProduct(items[row].product))
        showChanged(row);
}

void CQuoDataAsseDlg::changeQuantity() {
    if (const int row = index(kItems); row >= 0 && askForQuantity(items[row].quantity))
        showChanged(row);
}

void CQuoDataAsseDlg::showChanged(int row) { setRowCells(kItems, row, itemCells(items[row])); }

void CQuoDataAsseDlg::deleteItem() {
    if (const int row = rowToDelete(*this, kItems); row >= 0) {
        items.erase(items.begin() + row);
        deleteRow(*this, kItems, row);
        earlier -= row < earlier;
        showNotes();
    }
}
