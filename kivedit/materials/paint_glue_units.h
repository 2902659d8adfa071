#pragma once

#include "kivadd/material/material_records.h"
#include "platform/dialogs/dialog.h"

// Paint and glue are priced by the square metre or by the gram. The dialog says which, and how many grams of
// each one a square metre takes.
class CMatPaintGlueUnitDlg : public Dialog {
public:
    explicit CMatPaintGlueUnitDlg(const std::vector<tagBdMaterial>& library); // which may be unsaved
    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override { return unsaved; }

private:
    QString shownType() const;
    QString& unitOf(const QString& type);
    tagPaintGlueUnitData* selectedRow();
    void showTab();
    void takeUnit();
    void askForGrams();
    void sameGramsForAll();

    QString paintUnit, glueUnit;
    std::vector<tagPaintGlueUnitData> table;
    bool unsaved = false;
};

// The grams for a square metre. False, after one message a run, when the table has no row for the material.
bool LookUpPaintGlueEqualValue(const tagBdMaterial& material, double& grams);
