#pragma once

#include "kivadd/shell/hw_label.h"
#include "partvault/export.h"

// Between the manager window and the commands that place fittings. The window notes the item that the user
// installs and starts its kind's command, which does this:
//
//     tagHwLabel item;
//     bool returnToManager = false;
//     hwlib_GetFixedHwInfo(item, returnToManager);
//     ... place it ...
//     if (returnToManager)
//         hwlib_ShowHwLibDlg();

// Takes over older catalogues, reads the settings and shows the manager window.
PARTVAULT_API void HardwareLib();
void HwlibDebug();  // later windows show the columns 說明, 圖片 and 模型名 too
void stopManager(); // when the module goes

// While this lives, the manager window and the catalogue are closed, and its file can be copied or replaced.
class PARTVAULT_API ClosedCatalogue {
public:
    ClosedCatalogue();
    ~ClosedCatalogue();
    ClosedCatalogue(const ClosedCatalogue&) = delete;

private:
    bool wasOpen;
};

// The item installed last; its texts are empty before the first.
PARTVAULT_API void hwlib_GetFixedHwInfo(tagHwLabel& item, bool& returnToManager);
// All that were installed, of every kind, the newest first.
PARTVAULT_API const std::vector<tagHwLabel>& installedItems();
// Waits for Return, so that the user can look at his work, and brings the window back.
PARTVAULT_API void hwlib_ShowHwLibDlg();
// Whether the user wants to hear of a model drawing that is missing.
PARTVAULT_API bool hwlib_alertWhenCannotFindDwg();

// What the window does before it starts the command.
PARTVAULT_API void setInstallLabel(const tagHwLabel& item);
