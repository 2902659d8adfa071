#include "kivoffice/products/one_product_dialog.h"

#include "kivoffice/database/product_database.h"
#include "kivoffice/library_drawings/library_drawings.h"
#include "kivoffice/products/accessory_dialogs.h"
#include "kivoffice/products/product_dialog.h"

static QuotationData templateProduct; // the last one added or changed here; the next one starts from it

CQuotationOneDlg::CQuotationOneDlg() : Dialog(769, "產品的報價數據") {
    products.control().onMouse([this](Mouse, QPoint) { showMenu(); });
    row(label("在列表中按鼠標右鍵,可以增加、修改、刪除產品或設定它的配件"));
    buttons(ok("確認"), cancel("退出"), help("CQuotationOneDlg"));
}

QString CQuotationOneDlg::caption() const {
    const QString subject = shortDrawingName(drawingName) + "的報價數據";
    if (mode == Mode::MarkedBlock)
        return "請選擇用黃色園圈標識的產品" + subject + " [移動此框可見黃圈]";
    return (mode == Mode::AttributeEditing ? "請選擇當前屬性編輯產品" : "產品") + subject;
}

void CQuotationOneDlg::onInit() {
    setTitle(caption());
    products.fill(productsOfDrawing(drawingName), productNumber);
    focus(products.kId);
    products.SortColumn(0, true);
}

bool CQuotationOneDlg::AcceptSelectedProduct() {
    if (const QuotationData* product = products.selected()) {
        chosen = *product;
        productNumber = chosen.number;
        if (chosen.colorpic.isEmpty())
            chosen.colorpic = defaultColourPicture;
        if (chosen.framepic.isEmpty())
            chosen.framepic = defaultFramePicture;
    }
    return products.hasChoice(choiceRequired);
}

void CQuotationOneDlg::onOk() {
    if (AcceptSelectedProduct())
        endDialog(OK);
}

void CQuotationOneDlg::showMenu() {
    enum { kAdd = 32771, kChange, kDelete, kCopy, kAccessories };
    const bool any = products.selected();
    switch (popupMenu({{kAdd, "增加"},
                       {kChange, "修改", any},
                       {kDelete, "刪除", any},
                       {},
                       {kAccessories, "附加配件", any},
                       {},
                       {kCopy, "復制到...", any && mode == Mode::AttributeEditing && copyAllowed}})) {
    case kAdd:
        return addProduct();
    case kChange:
        return changeProduct();
    case kDelete:
        return products.deleteSelected();
    case kAccessories:
        return editAccessories();
    case kCopy:
        if (AcceptSelectedProduct())
            endDialog(kCopyTo);
    }
}

void CQuotationOneDlg::addProduct() {
    QuotationData product = templateProduct;
    product.dwgname = drawingName;
    product.colorpic = defaultColourPicture;
    product.framepic = defaultFramePicture;
    if (editProduct(product) && products.add(product))
        templateProduct = chosen = *products.selected();
}

void CQuotationOneDlg::changeProduct() {
    if (QuotationData product = *products.selected();
        editProduct(product) && products.replaceSelected(product))
        templateProduct = chosen = product;
}

void CQuotationOneDlg::editAccessories() {
    const QuotationData product = *products.selected();
    if (const AccessoryChooser& chooser = registeredAccessoryChooser())
        return chooser(product.cpbm, product.type);
    std::vector<tagQuoAsseData> accessories;
    kiv_GetQuoAsseDataFromFileById(product.number, accessories);
    const std::vector<tagQuoAsseData> atStart = accessories;
    kiv_ModifyQuoAsseDataFromDlg(accessories);
    replaceAccessories(product.number, accessories, atStart);
}
