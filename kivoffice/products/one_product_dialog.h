#pragma once

#include "kivoffice/products/product_list.h"

// Asks which of a library drawing's products a placed one stands for. The right button keeps the list.
class KIVOFFICE_API CQuotationOneDlg : public Dialog {
public:
    static constexpr int kCopyTo = 100; // a result like OK; the user wants to give the choice to others
    enum class Mode { MarkedBlock = 0, Plain = 1, AttributeEditing = 2 };

    Mode mode = Mode::Plain;
    QString drawingName;
    QString defaultColourPicture, defaultFramePicture; // for a product that has none
    bool choiceRequired = false;
    bool copyAllowed = true;

    std::optional<int> productNumber; // the block's present product, then the chosen one
    QuotationData chosen;

    CQuotationOneDlg();

    void onInit() override;
    void onOk() override;

private:
    bool AcceptSelectedProduct();
    QString caption() const;
    void showMenu();
    void addProduct();
    void changeProduct();
    void editAccessories();

    CListCtrl_QuoDataFromDbDlg products{*this, ProductColumns().hiding({ProductColumn::Drawing})};
};
