#pragma once

#include "kivoffice/products/placed_products.h"
#include "platform/dialogs/dialog.h"

// The items of one area, to be looked over, changed and added to.
class CQuoDataAsseDlg : public Dialog {
public:
    std::vector<tagUnionQuoData> items; // the caller fills them, and takes them back after OK
    int leftOut = 0;                    // selected boards and columns, which are no products
    int earlier = 0;                    // the first items, which were counted before

    // The caption says that counted items may still be changed.
    CQuoDataAsseDlg(const QString& floor, const QString& area, bool counted);
    void onInit() override;
    bool hasUnsaved() const override;

private:
    void showNotes();
    void addItem();
    void changeProduct();
    void changeQuantity();
    void showChanged(int row);
    void deleteItem();

    std::vector<tagUnionQuoData> itemsAtStart;
};
