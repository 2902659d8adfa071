#pragma once

#include "kivadd/material/material_library.h"
#include "platform/dialogs/dialog.h"

// Paint and glue are priced by the square metre or by the gram. The dialog says which, and how many grams of
// each one a square metre takes.
class CMatPaintGlueUnitDlg : public Dialog {
public:
    explicit CMatPaintGlueUnitDlg(const std::vector<tagBdMaterial>& library); // which may be unsaved
    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override { return table != tableAtStart; }

private:
    using Table = MaterialFiles::PaintAndGlue;
    Table tableOfLibrary() const;
    void takeOthersChanges();
    QString shownType() const;
    QString& unitOf(const QString& type);
    tagPaintGlueUnitData* selectedRow();
    void showTab();
    void takeUnit();
    void askForGrams();
    void sameGramsForAll();

    const std::vector<tagBdMaterial> library;
    Table table = tableOfLibrary();
    const Table tableAtStart = table;
};

// The grams for a square metre. False, after one message a run, when the table has no row for the material.
bool LookUpPaintGlueEqualValue(const tagBdMaterial& material, double& grams);
