#pragma once

#include <QString>

// The one row of HwSetting.
struct ManagerSettings {
    QString Title;           // of the window
    bool MaxWin = false;     // a new window fills the screen
    bool FixReturn = false;  // the window comes back when an item has been placed
    bool AlertNoDwg = false; // a missing model drawing is reported
};

inline ManagerSettings managerSettings;

void readManagerSettings();
void editManagerSettings(); // in a dialog; they change only if the catalogue takes them
