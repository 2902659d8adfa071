#include "kivoffice/products/product_browser.h"

#include "kivadd/shell/settings_store.h"
#include "kivoffice/database/product_database.h"
#include "kivoffice/products/class_dialog.h"
#include "kivoffice/products/product_dialog.h"
#include "platform/dialogs/messages.h"

namespace {

constexpr int kClassBox = 1012, kManageClasses = 1019, kScreenNote = 1199;

QuotationData lastProduct; // added or changed; the next one starts from it

// A product stays in its class, unless it has none: the dialog would refuse it for ever.
bool editWithinClass(QuotationData& product) {
    CFsQuoDataDlg dialog;
    dialog.classChoice = product.productClass.trimmed().isEmpty();
    return dialog.edits(product);
}

void explainScreenPrices() {
    messageBox("對屏風而言, 如果按平方米報價,則列表中規格及單位信息無效,\n價格單位為元/平方米", Buttons::Ok,
               Icon::Warning, "說明");
}

bool chooseWith(CQuoDataFromDbDlg& browser, QuotationData& product) {
    browser.m_bMustSelect = true;
    if (browser.exec() != Dialog::OK)
        return false;
    product = browser.m_QuoData;
    return true;
}

} // namespace

CQuoDataFromDbDlg::CQuoDataFromDbDlg() : Dialog(539, "產品資料庫") {
    row(label("產品類型(&T):"), choice(kClassBox).sorted().width(200).onChange([this] { showClass(); }),
        button(kManageClasses, "類型管理(&N)", [this] { manageClasses(); }),
        button(kScreenNote, "說明(&C)...", explainScreenPrices));
    products.control().onDoubleClick([this] { changeProduct(); });
    buttons(button(1010, "增加(&A)", [this] { addProduct(); }),
            button(1065, "刪除(&D)", [this] { products.deleteSelected(); }),
            button(1247, "修改(&M)", [this] { changeProduct(); }), ok("確認"), cancel("取消"),
            help("CQuoDataFromDbDlg"));
}

CQuoDataFromDbDlg::CQuoDataFromDbDlg(const QString& fixedClass) : CQuoDataFromDbDlg() {
    m_bFixClass = true;
    m_sFixClass = fixedClass;
}

void CQuoDataFromDbDlg::onInit() {
    NeedQuoDatabase();
    QStringList classes;
    GetQuoClassList(classes);
    setRows(kClassBox, classes);
    enable(kClassBox, !m_bFixClass);
    enable(kManageClasses, !m_bFixClass);

    QString shown = classes.value(2, kCabinetClass); // the very first time: one that isn't built in
    kiv_R("CQuoDataFromDbDlg", "m_sClass", shown);
    setIndex(kClassBox, findRow(kClassBox, m_bFixClass ? m_sFixClass : shown));
    showClass();
    m_bSelectData = false;
    focus(products.kId);
    products.SortColumn(0, true);
}

void CQuoDataFromDbDlg::showClass() {
    std::vector<QuotationData> rows;
    if (index(kClassBox) >= 0)
        ReadQuoDataFromDb(QuoQueryKind::OfClass, text(kClassBox), 0, rows);
    products.fill(std::move(rows), m_bSelectData ? std::optional(m_QuoData.number) : std::nullopt);
    setVisible(kScreenNote, text(kClassBox) == kScreenClass);
}

void CQuoDataFromDbDlg::addProduct() {
    QuotationData product = lastProduct;
    product.productClass = text(kClassBox);
    if (editWithinClass(product) && products.add(product))
        lastProduct = m_QuoData = *products.selected();
}

void CQuoDataFromDbDlg::changeProduct() {
    if (!products.selected())
        return;
    if (QuotationData product = *products.selected();
        editWithinClass(product) && products.replaceSelected(product))
        lastProduct = m_QuoData = product;
}

void CQuoDataFromDbDlg::manageClasses() {
    CQuoTypeModDlg classes;
    classes.names = rows(kClassBox);
    classes.selected = text(kClassBox);
    if (classes.exec() != OK)
        return;
    setRows(kClassBox, classes.names);
    setIndex(kClassBox, findRow(kClassBox, classes.selected));
    showClass();
}

void CQuoDataFromDbDlg::onOk() {
    if (!products.hasChoice(m_bMustSelect))
        return;
    if (const QuotationData* chosen = products.selected())
        m_QuoData = *chosen;
    kiv_W("CQuoDataFromDbDlg", "m_sClass", text(kClassBox));
    endDialog(OK);
}

void cmd_QuoDataLib() { CQuoDataFromDbDlg().exec(); }

void cmd_fsdata() { CQuoDataFromDbDlg(kScreenClass).exec(); }

bool chooseProduct(QuotationData& product) {
    CQuoDataFromDbDlg browser;
    return chooseWith(browser, product);
}

bool chooseScreenProduct(QuotationData& product) {
    CQuoDataFromDbDlg browser(kScreenClass);
    browser.m_QuoData = product;
    std::unique_ptr<QuotationData> stored;
    browser.m_bSelectData = readStoredProduct(product, stored);
    return chooseWith(browser, product);
}

void kiv_KitUnitData() { CQuoDataFromDbDlg(kCabinetClass).exec(); }

bool kiv_SelectCabQuoData(const QString& code, const QString& type, QuotationData& record) {
    CQuoDataFromDbDlg browser(kCabinetClass);
    browser.m_bSelectData = kiv_ReadCabDataFromDB(code, type, browser.m_QuoData);
    return chooseWith(browser, record);
}
