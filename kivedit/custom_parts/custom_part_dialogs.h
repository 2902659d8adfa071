#pragma once

#include "kivedit/custom_parts/custom_part.h"
#include "platform/dialogs/dialog.h"

// The properties of a custom part. Fittings and purchased parts have a price of their own, and what has one
// needs neither materials nor a volume.
struct CCustomObjDataDlg : Dialog {
    QString name, partNo;
    CustomPartData data;

    CCustomObjDataDlg();
    void onInit() override;
    void onOk() override;

private:
    void followChoices();
    void pickName();
    void editMaterials();
};
