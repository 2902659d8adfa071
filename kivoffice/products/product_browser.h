#pragma once

#include "kivoffice/products/product_list.h"

// Shows the products class by class, keeps them, and lets the user choose one.
class KIVOFFICE_API CQuoDataFromDbDlg : public Dialog {
public:
    QuotationData m_QuoData;    // the chosen product, after OK
    bool m_bSelectData = false; // opens with the product of that number selected
    bool m_bMustSelect = false;
    bool m_bFixClass = false; // shows no other class than this:
    QString m_sFixClass;

    CQuoDataFromDbDlg();
    explicit CQuoDataFromDbDlg(const QString& fixedClass);

    void onInit() override;
    void onOk() override;

private:
    void showClass();
    void addProduct();
    void changeProduct();
    void manageClasses();

    CListCtrl_QuoDataFromDbDlg products{*this, {}};
};

// The browser with a choice required. False, and no change, after Cancel.
bool chooseProduct(QuotationData& product);
bool chooseScreenProduct(QuotationData& product); // among the screen units; it opens on the given one

// For the kitchen: its cabinet units are kept, and one is chosen, at first the one of that code and type.
KIVOFFICE_API void kiv_KitUnitData();
KIVOFFICE_API bool kiv_SelectCabQuoData(const QString& code, const QString& type, QuotationData& record);
