#pragma once

#include "kivadd/material/material_records.h"
#include "kivadd/shell/remembering_dialog.h"

#include <optional>

// One material of the library. Its group stays as the caller sets it.
class CMatLibDataDlg : public RememberingDialog {
public:
    tagBdMaterial material{.m_type = {}};

    // A new material starts from the last one that was entered.
    explicit CMatLibDataDlg(std::optional<tagBdMaterial> edited = {});
    void onInit() override;
    void onOk() override;

private:
    Remembered remembered() override;
    bool isThicknessTyped() const;
    void tidy();
    bool canBeMeant() const; // says why not

    std::optional<tagBdMaterial> edited;
};
