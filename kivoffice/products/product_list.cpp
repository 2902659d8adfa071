#include "kivoffice/products/product_list.h"

#include "kivadd/shell/list_editing.h"
#include "kivoffice/database/product_database.h"
#include "platform/dialogs/messages.h"

bool reportUnlessStored(bool stored) {
    if (!stored)
        messageBox("無法寫入產品資料庫,數據沒有改變!");
    return stored;
}

CListCtrl_QuoDataFromDbDlg::CListCtrl_QuoDataFromDbDlg(Dialog& dialog, ProductColumns columns)
    : dialog(dialog), columns(std::move(columns)) {}

Control CListCtrl_QuoDataFromDbDlg::control() {
    return columns.report(dialog, kId).onHeaderClick([this](int column) {
        SortColumn(column, column != sortColumn || !sortAscending);
    });
}

void CListCtrl_QuoDataFromDbDlg::fill(std::vector<QuotationData> rows, std::optional<int> number) {
    dialog.clearRows(kId);
    products.clear();
    showSorting(-1, true);
    int chosen = 0;
    for (QuotationData& product : rows) {
        if (product.number == number)
            chosen = int(products.size());
        append(std::move(product));
    }
    dialog.setIndex(kId, chosen);
}

int CListCtrl_QuoDataFromDbDlg::append(QuotationData product) {
    const int row = dialog.addRow(kId, columns.cells(product));
    dialog.setRowData(kId, row, int(products.size()));
    products.push_back(std::move(product));
    return row;
}

void CListCtrl_QuoDataFromDbDlg::showSorting(int column, bool ascending) {
    sortColumn = column;
    sortAscending = ascending;
    dialog.showSortArrow(kId, column, ascending);
}

void CListCtrl_QuoDataFromDbDlg::SortColumn(int column, bool ascending) {
    showSorting(column, ascending);
    std::vector<const QuotationData*> shown(dialog.rowCount(kId));
    for (int row = 0; row < int(shown.size()); ++row)
        shown[row] = &products[dialog.rowData(kId, row)];
    dialog.sortRows(kId, [&](int a, int b) {
        return columns.isBefore(column, *shown[ascending ? a : b], *shown[ascending ? b : a]);
    });
}

const QuotationData* CListCtrl_QuoDataFromDbDlg::selected() const {
    const int row = dialog.index(kId);
    return row < 0 ? nullptr : &products[dialog.rowData(kId, row)];
}

bool CListCtrl_QuoDataFromDbDlg::hasChoice(bool required) const {
    if (selected() || !required)
        return true;
    messageBox("必須選擇一項!");
    return false;
}

bool CListCtrl_QuoDataFromDbDlg::add(QuotationData product) {
    if (!reportUnlessStored(AddOneQuoDataToDb(product)))
        return false;
    dialog.setIndex(kId, append(std::move(product)));
    return true;
}

bool CListCtrl_QuoDataFromDbDlg::replaceSelected(const QuotationData& product) {
    const int row = dialog.index(kId);
    if (row < 0 || !reportUnlessStored(UpdateQuoDataInDb(product)))
        return false;
    products[dialog.rowData(kId, row)] = product;
    dialog.setRowCells(kId, row, columns.cells(product));
    return true;
}

void CListCtrl_QuoDataFromDbDlg::deleteSelected() {
    const int row = rowToDelete(dialog, kId);
    if (row >= 0 && reportUnlessStored(DeleteQuoDataInDb(selected()->number)))
        deleteRow(dialog, kId, row, ThenSelect::Previous);
}
