#pragma once

#include "kivedit/materials/material_list.h"

#include <optional>

// The current materials: the few of the library that the user works with. The dialog keeps their list, and is
// also where others let the user pick one.
class CMatCurrentDlg : public Dialog {
public:
    std::optional<tagBdMaterial> chosen; // after OK: that of the selected row

    CMatCurrentDlg();
    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override; // in whatever order and at what price they stand

private:
    void load();
    bool save(bool replacesAll = false);
    void openFile();
    void saveAs();
    void addFromLibrary();
    void deleteSelected();
    void deleteAll();

    MaterialList current;
    std::vector<tagBdMaterial> currentAtStart;
    bool hasLibrary = false; // when the list was loaded
};

// Shows the dialog. None when it is cancelled or no row is selected.
std::optional<tagBdMaterial> pickCurrentMaterial();

bool ShowMatCurrentDialog(); // true after OK
