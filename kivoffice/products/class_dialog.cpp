#include "kivoffice/products/class_dialog.h"

#include "kivoffice/database/product_database.h"
#include "kivoffice/products/product_list.h"

static constexpr int kDeleteClass = 1065, kRenameClass = 1247;

CQuoTypeModDlg::CQuoTypeModDlg() : NameListDialog(622, "產品類型管理", "產品類型", "類型:") {
    longestName = kLongestClassName;
    columns(nameList().onAnyChange([this] { enableButtons(); }),
            column(button(1010, "新類型", [this] { addName(); }),
                   button(kDeleteClass, "刪除 (&D)", [this] { deleteSelected(); }),
                   button(kRenameClass, "修改 (&M)", [this] { renameSelected(); })));
    buttons(ok("確認"), cancel("取消"), help("CMatlibNameDlg"));
}

bool CQuoTypeModDlg::onRename(const QString& from, const QString& to) {
    return reportUnlessStored(RenameQuoClassInDb(from, to));
}

bool CQuoTypeModDlg::onDelete(const QString& name) { return reportUnlessStored(DeleteQuoClassInDb(name)); }

int CQuoTypeModDlg::countOf(const QString& name) const {
    std::vector<QuotationData> products;
    ReadQuoDataFromDb(QuoQueryKind::OfClass, name, 0, products);
    return int(products.size());
}

bool CQuoTypeModDlg::isFixed(const QString& name) const {
    return name == kCabinetClass || name == kScreenClass;
}

void CQuoTypeModDlg::enableButtons() {
    for (const int button : {kDeleteClass, kRenameClass})
        enable(button, !isFixed(text(kNames)));
}
