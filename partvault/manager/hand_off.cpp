#include "partvault/manager/hand_off.h"

#include "partvault/conversion/conversion.h"
#include "partvault/manager/manager_window.h"
#include "partvault/manager/settings.h"
#include "platform/editor/prompts.h"

#include <QFile>

static std::vector<tagHwLabel> installed; // the newest first
static std::unique_ptr<CDlgHardwareManager> manager;
static bool showsAllColumns = false;

void HardwareLib() {
    if (!hwDatabase().IsOpen() && !OpenHwDb(hwDatabase()))
        return;
    if (!ConvertLegacyHardwareLibrary())
        return;
    MigrateHardwareDatabases();
    readManagerSettings();
    if (!manager || manager->isDiscarded()) {
        manager = std::make_unique<CDlgHardwareManager>(showsAllColumns);
        if (managerSettings.MaxWin)
            manager->maximise();
    }
    manager->open();
}

void HwlibDebug() { showsAllColumns = true; }

static void dropManagerWindow() {
    if (manager && manager->isOpen())
        manager->onClose(); // keeps what is being typed
    manager.reset();
}

ClosedCatalogue::ClosedCatalogue() : wasOpen(hwDatabase().IsOpen()) {
    dropManagerWindow();
    hwDatabase().Close();
}

ClosedCatalogue::~ClosedCatalogue() {
    if ((wasOpen || QFile::exists(catalogueName())) && OpenHwDb(hwDatabase()))
        readManagerSettings();
}

void stopManager() {
    dropManagerWindow();
    showsAllColumns = false;
    managerSettings = {};
    installed.clear();
}

void hwlib_GetFixedHwInfo(tagHwLabel& item, bool& returnToManager) {
    item = installed.empty() ? tagHwLabel() : installed.front();
    returnToManager = managerSettings.FixReturn;
}

void hwlib_ShowHwLibDlg() {
    QString ignored;
    acedGetString("\n按<Return>鍵返回...", ignored, false);
    HardwareLib();
}

bool hwlib_alertWhenCannotFindDwg() { return managerSettings.AlertNoDwg; }

void setInstallLabel(const tagHwLabel& item) {
    std::erase(installed, item);
    installed.insert(installed.begin(), item);
}

const std::vector<tagHwLabel>& installedItems() { return installed; }
