#pragma once

#include "kivedit/carcass/backs/back_opening.h"
#include "kivedit/carcass/steps/builder_dialog.h"

class CBackBdDlg : public BuilderDialog {
public:
    enum Mounting { Inserted, FloorStanding };

    CBackBdDlg();
    void onInit() override;
    void onOk() override;

    // Given by the caller
    bool settingsOnly = false; // for the panels between strips, whose sizes and place follow from those
    double baseWidth = 0, baseHeight = 0;
    double standingHeight = 0;

    int mounting = Inserted;
    double L = 0, W = 0;
    double m_back = 0; // from the rear edges of the sides
    Insertion insertion;

private:
    Remembered remembered() override;
    void showMounting();
    void showSizes();
};
