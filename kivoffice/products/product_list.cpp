#include "kivoffice/products/product_list.h"

#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/list_merge.h"
#include "kivadd/shell/text_files.h"
#include "kivoffice/database/product_database.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"

#include <algorithm>

bool reportUnlessStored(bool stored) {
    if (!stored)
        acedAlert("無法寫入產品資料庫,數據沒有改變!");
    return stored;
}

CListCtrl_QuoDataFromDbDlg::CListCtrl_QuoDataFromDbDlg(Dialog& dialog, ProductColumns columns)
    : dialog(dialog), columns(std::move(columns)) {}

Control CListCtrl_QuoDataFromDbDlg::control() {
    return columns.view(dialog, kId, *this).onHeaderClick([this](int column) {
        SortColumn(column, column != sortColumn || !sortAscending);
    });
}

QVariant CListCtrl_QuoDataFromDbDlg::data(const QModelIndex& cell, int role) const {
    if (role == Qt::TextAlignmentRole)
        return Qt::AlignCenter;
    return role == Qt::DisplayRole ? columns.cell(cell.column(), products[cell.row()]) : QVariant();
}

QVariant CListCtrl_QuoDataFromDbDlg::headerData(int column, Qt::Orientation orientation, int role) const {
    return orientation == Qt::Horizontal && role == Qt::DisplayRole ? columns.title(column) : QVariant();
}

std::optional<int> CListCtrl_QuoDataFromDbDlg::rowOf(std::optional<int> number) const {
    const auto found = std::ranges::find(products, number.value_or(0), &QuotationData::number);
    return number && found != products.end() ? std::optional(int(found - products.begin())) : std::nullopt;
}

void CListCtrl_QuoDataFromDbDlg::changeRows(const std::function<void()>& change) {
    beginResetModel();
    change();
    endResetModel();
}

void CListCtrl_QuoDataFromDbDlg::fill(std::vector<QuotationData> rows, std::optional<int> number) {
    changeRows([&] { products = std::move(rows); });
    showSorting(-1, true);
    dialog.setIndex(kId, rowOf(number).value_or(0));
}

void CListCtrl_QuoDataFromDbDlg::showSorting(int column, bool ascending) {
    sortColumn = column;
    sortAscending = ascending;
    dialog.showSortArrow(kId, column, ascending);
}

void CListCtrl_QuoDataFromDbDlg::SortColumn(int column, bool ascending) {
    showSorting(column, ascending);
    const auto number = selected() ? std::optional(selected()->number) : std::nullopt;
    changeRows([&] {
        std::ranges::stable_sort(products, [&](const QuotationData& a, const QuotationData& b) {
            return ascending ? columns.isBefore(column, a, b) : columns.isBefore(column, b, a);
        });
    });
    dialog.setIndex(kId, rowOf(number).value_or(-1));
}

const QuotationData* CListCtrl_QuoDataFromDbDlg::selected() const {
    const int row = dialog.index(kId);
    return row < 0 ? nullptr : &products[row];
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
    changeRows([&] { products.push_back(std::move(product)); });
    dialog.setIndex(kId, int(products.size()) - 1);
    return true;
}

bool CListCtrl_QuoDataFromDbDlg::replaceSelected(QuotationData& product) {
    const int row = dialog.index(kId);
    if (row < 0)
        return false;
    const WritingTurn turn;
    if (std::unique_ptr<QuotationData> stored; kiv_ReadQuoDatabyId(product.number, stored))
        takeOthersChanges(products[row], product, *stored);
    if (!reportUnlessStored(UpdateQuoDataInDb(product)))
        return false;
    changeRows([&] { products[row] = product; });
    dialog.setIndex(kId, row);
    return true;
}

void CListCtrl_QuoDataFromDbDlg::deleteSelected() {
    const int row = rowToDelete(dialog, kId);
    if (row < 0)
        return;
    const WritingTurn turn;
    const auto contentOf = [this](const QuotationData& product) {
        return QByteArrayList{columns.cells(product).join('^').toUtf8()};
    };
    if (std::unique_ptr<QuotationData> stored;
        kiv_ReadQuoDatabyId(products[row].number, stored) &&
        !keepsMine(stored->name, contentOf(products[row]), {}, contentOf(*stored))) {
        changeRows([&] { products[row] = *stored; });
        return dialog.setIndex(kId, row);
    }
    if (!reportUnlessStored(DeleteQuoDataInDb(products[row].number)))
        return;
    changeRows([&] { products.erase(products.begin() + row); });
    dialog.setIndex(kId, std::max(row - 1, 0));
}
