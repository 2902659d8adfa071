#pragma once

#include "kivoffice/export.h"
#include "kivoffice/products/product_columns.h"

#include <QAbstractTableModel>

#include <optional>

// A list of stored products in a dialog. A click on a column's head sorts it, a second one the other way
// round. What is added, changed or deleted here reaches the database at once; when that fails, the user is
// told and the list stays as it was.
class KIVOFFICE_API CListCtrl_QuoDataFromDbDlg : private QAbstractTableModel {
public:
    static constexpr int kId = 1054;

    CListCtrl_QuoDataFromDbDlg(Dialog& dialog, ProductColumns columns);
    Control control(); // for the dialog's constructor

    // In the given order, with the product of that number selected, or else the first.
    void fill(std::vector<QuotationData> rows, std::optional<int> number);
    void SortColumn(int column, bool ascending);

    const QuotationData* selected() const; // null without one
    bool hasChoice(bool required) const;   // false, after a warning, when one is required and none is made

    // These give whether the product was stored; it is the selected one then.
    bool add(QuotationData product);
    bool replaceSelected(QuotationData& product); // which gets what another window has stored meanwhile
    void deleteSelected();                        // asks first

private:
    int rowCount(const QModelIndex&) const override { return int(products.size()); }
    int columnCount(const QModelIndex&) const override { return columns.count(); }
    QVariant data(const QModelIndex& cell, int role) const override;
    QVariant headerData(int column, Qt::Orientation, int role) const override;

    std::optional<int> rowOf(std::optional<int> number) const;
    void changeRows(const std::function<void()>& change); // none is selected afterwards
    void showSorting(int column, bool ascending);

    Dialog& dialog;
    ProductColumns columns;
    std::vector<QuotationData> products; // row for row
    int sortColumn = -1;
    bool sortAscending = true;
};

// Passes on the result of a change to the database, and tells the user when it failed.
bool reportUnlessStored(bool stored);
