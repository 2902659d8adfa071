#include "partvault/manager/hand_off.h"

#include "partvault/manager/settings.h"
#include "platform/editor/prompts.h"

static tagHwLabel installLabel;

void HardwareLib() {}

void hwlib_GetFixedHwInfo(tagHwLabel& item, bool& returnToManager) {
    item = installLabel;
    returnToManager = managerSettings.FixReturn;
}

void hwlib_ShowHwLibDlg() {
    QString ignored;
    acedGetString("\n按<Return>鍵返回...", ignored, false);
    HardwareLib();
}

bool hwlib_alertWhenCannotFindDwg() { return managerSettings.AlertNoDwg; }

void setInstallLabel(const tagHwLabel& item) { installLabel = item; }
