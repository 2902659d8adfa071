#pragma once

#include "kivadd/material/material_records.h"
#include "kivoffice/export.h"
#include "platform/dialogs/dialog.h"

#include <optional>

// The fields of one product. It stores nothing, and leaves the number alone.
class KIVOFFICE_API CFsQuoDataDlg : public Dialog {
public:
    QuotationData record;
    std::optional<QStringList> suppliedClasses; // offered in place of the database's
    bool classChoice = true;

    CFsQuoDataDlg();
    bool edits(QuotationData& product); // shows it; false, and no change, unless it ends with OK

    void onInit() override;
    void onOk() override;

private:
    void ShowQuotationData();
    bool SaveQuotationData();
    void choosePicture(int field);
};

bool editProduct(QuotationData& product);

// The quotation's files keep their fields apart with '^'. False, after a warning, when one of these controls
// holds it; the first has the focus then.
bool freeOfSeparator(Dialog& dialog, std::initializer_list<ControlId> controls);

// For other modules; nothing here calls these.
KIVOFFICE_API bool kiv_FsQuoDataDlg(QuotationData& record); // with the kitchen's classes
// Takes the place of the file window behind the pictures' buttons; none brings that back.
using PictureChooser = std::function<bool(const QString& present, QString& chosen)>;
KIVOFFICE_API void kiv_RegPicFileOpenDlg(PictureChooser chooser);
