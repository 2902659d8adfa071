#pragma once

#include "kivadd/material/material_library.h"
#include "kivedit/materials/material_list.h"

// The editor of the material library, which shows one of its named libraries at a time. It works on a copy:
// only OK writes the file.
class CMatLibDlg : public Dialog {
public:
    std::vector<tagBdMaterial> chosen; // after OK: those of the selected rows

    CMatLibDlg();
    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override { return materialLines(library) != materialLines(libraryAtStart); }

private:
    QString libraryName() const;
    void showNames(const QStringList& names, const QString& selected);
    void showLibrary();

    void addMaterial();
    void changeMaterial();
    void deleteMaterials();
    void manageNames();
    void editUnits();

    // The row of a material with this code, name and thickness, or one of these two.
    enum { InOtherLibrary = -1, Nowhere = -2 };
    int FindSameMaterial(const QString& code, const QString& name, const QString& thickness) const;
    bool isNew(const tagBdMaterial& material, int ownRow); // else the user is shown the one that exists

    std::vector<tagBdMaterial> library, libraryAtStart; // all of it
    MaterialList shown;
};
