// "CabAsseDlg": keeps the list of handles, doors, drawers and other accessories.

#include "kivcabinet/accessories/accessory_library.h"
#include "platform/dialogs/dialog.h"
#include "platform/dialogs/messages.h"

namespace {

// One product. `others` are those that it must differ from.
class CProductModify : public Dialog {
public:
    CProductModify(const tagTav_ProductInfo& product, const AccessoryProducts& others);
    void onOk() override;

    tagTav_ProductInfo product;

private:
    using enum tagTav_ProductInfo::Field;
    static constexpr int kModel = 1042, kUnits = 1043, kPriceUnit = 1046, kName = 1139;

    const AccessoryProducts& others;
};

CProductModify::CProductModify(const tagTav_ProductInfo& given, const AccessoryProducts& others)
    : Dialog(183, "產品信息"), product(given), others(others) {
    auto& texts = product.texts;
    QStringList units = {"個", "毫米", "米", "平方米", "立方米"};
    if (!units.contains(texts[Unit]))
        units << texts[Unit]; // from an edited file
    const auto showUnit = [this] { setText(kPriceUnit, "元/" + text(kUnits)); };

    row(label("類型"), edit(1000, texts[Category]).disabled(), label("編碼"), edit(1041, texts[Code]));
    row(label("型號"), edit(kModel, texts[Model]), label("名稱"), edit(kName, texts[Name]));
    row(label("寬度"), edit(1004, texts[Width]), label("規格"), edit(1007, texts[Specification]));
    row(label("深度"), edit(1005, texts[Depth]), label("顏色"), edit(1009, texts[Colour]));
    row(label("高度"), edit(1006, texts[Height]), label("材料"), edit(1010, texts[Material]));
    row(label("單位"), choice(kUnits, texts[Unit], units).onAnyChange(showUnit), label("價格"),
        edit(1008, texts[UnitPrice]), label(kPriceUnit, {}).width(70));
    row(label("說明"), edit(1012, texts[Note]));
    buttons(ok(), cancel());
}

void CProductModify::onOk() {
    updateData();
    for (QString& text : product.texts)
        text = asAccessoryField(text);
    if (product.texts[Model].isEmpty())
        focus(kModel);
    else if (product.texts[Name].isEmpty())
        focus(kName);
    else if (std::ranges::any_of(others,
                                 [this](const auto& other) { return isSameAccessory(product, other); }))
        messageBox("與當前數據庫中的數據相同，請修改編碼或型號！");
    else
        endDialog(OK);
}

// The products of one category at a time. The file is written on OK.
class CProductIndoDlg : public Dialog {
public:
    CProductIndoDlg();
    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override { return accessoryLines(products) != accessoryLines(productsAtStart); }

private:
    using enum tagTav_ProductInfo::Field;
    static constexpr int kCategories = 1000, kProducts = 1035;

    void fillList();
    void add();
    void change();
    void remove();
    void editAsLast(const tagTav_ProductInfo& product, AccessoryProducts others);
    int selectedProduct() const { return index(kProducts) < 0 ? -1 : rowData(kProducts, index(kProducts)); }

    AccessoryProducts products, productsAtStart;
};

CProductIndoDlg::CProductIndoDlg() : Dialog(182, "櫥柜配件庫") {
    std::vector<Column> titles = {{"編碼", 80}, {"型號", 80}, {"名稱", 110}, {"寬度", 50},
                                  {"深度", 50}, {"高度", 50}, {"規格", 100}, {"顏色", 70},
                                  {"材料", 80}, {"單位", 60}, {"單價", 60},  {"說明", 130}};
    for (Column& title : titles)
        title.align = Column::Centre;
    row(label("配件類型"),
        choice(kCategories, {"櫥柜拉手", "櫥柜門板", "櫥柜抽屜", "其他櫥柜配件"})
            .width(160)
            .onAnyChange([this] { fillList(); }),
        label(""));
    row(report(kProducts, titles).name("配件").lines(12).onDoubleClick([this] { change(); }));
    buttons(button(1010, "增加(&A)", [this] { add(); }), button(1001, "修改(&M)", [this] { change(); }),
            button(1036, "刪除(&D)", [this] { remove(); }), ok(), cancel());
}

void CProductIndoDlg::onInit() {
    products = productsAtStart = parseAccessories(accessoryFile().read());
    setIndex(kCategories, 0);
}

// When the file can't be written, the dialog stays and the changes with it.
void CProductIndoDlg::onOk() {
    if (accessoryFile().write(accessoryLines(products), accessoryLines(productsAtStart)))
        endDialog(OK);
}

void CProductIndoDlg::fillList() {
    clearRows(kProducts);
    const QString category = text(kCategories);
    for (int i = 0; i < std::ssize(products); i++)
        if (const auto& texts = products[i].texts; texts[Category] == category)
            setRowData(kProducts, addRow(kProducts, QStringList(texts.begin() + Code, texts.end())), i);
}

void CProductIndoDlg::add() {
    tagTav_ProductInfo product;
    product.texts[Category] = text(kCategories);
    product.texts[Unit] = "個";
    product.texts[UnitPrice] = "0";
    editAsLast(product, products);
}

void CProductIndoDlg::change() {
    const int selected = selectedProduct();
    if (selected < 0)
        return;
    AccessoryProducts others = products;
    others.erase(others.begin() + selected);
    editAsLast(products[selected], std::move(others));
}

void CProductIndoDlg::editAsLast(const tagTav_ProductInfo& product, AccessoryProducts others) {
    CProductModify dialog(product, others);
    if (dialog.exec() != OK)
        return;
    products = std::move(others);
    products.push_back(dialog.product);
    fillList();
    setIndex(kProducts, rowCount(kProducts) - 1);
}

void CProductIndoDlg::remove() {
    const int selected = selectedProduct();
    if (selected < 0 ||
        messageBox("你確實要刪除這些數據嗎？", Buttons::YesNo, Icon::Question, "KIV") != Answer::Yes)
        return;
    products.erase(products.begin() + selected);
    fillList();
}

} // namespace

void cmd_CabAsseDlg() { CProductIndoDlg().exec(); }
