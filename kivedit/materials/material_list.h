#pragma once

#include "kivadd/material/material_records.h"
#include "platform/dialogs/dialog.h"

// A dialog's report list of materials, together with the materials that its rows show.
class MaterialList {
public:
    MaterialList(Dialog& dialog, int id) : dialog(dialog), id(id) {}

    // For the dialog's layout: all columns, sorted by a click on a head; or only name, code and thickness.
    // `clicks` counts those clicks, and so outlives the dialog: each one turns the order round.
    Control sortable(int& clicks);
    Control brief();

    const std::vector<tagBdMaterial>& materials() const { return shown; }
    const tagBdMaterial* selected() const; // null when none is

    void show(std::vector<tagBdMaterial> materials);
    void append(const tagBdMaterial& material); // these two select the row
    void replace(int row, const tagBdMaterial& material);
    void remove(int row);
    void sortByType(int clicks);

    // For a list that shows one group of many records.
    void showGroup(const std::vector<tagBdMaterial>& records, const QString& group);
    std::vector<tagBdMaterial>::iterator recordOf(int row, std::vector<tagBdMaterial>& records) const;

private:
    void sortBy(int column, int clicks);

    Dialog& dialog;
    int id;
    std::vector<tagBdMaterial> shown; // in the order of the rows
};
