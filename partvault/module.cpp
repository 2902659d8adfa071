#include "kivadd/module.h"

#include "partvault/catalogue/catalogue.h"
#include "partvault/manager/hand_off.h"

static const QString kGroup = "PARTVAULT";

static void start() {
    addMenu("五金(&H)", {"五金庫"});
    addCommand(kGroup, "HWLIB", HardwareLib, {"五金庫", "五金件庫管理"});
    addCommand(kGroup, "HwlibDebug", HwlibDebug);
    startCatalogue();
}

static void stop() {
    stopManager();
    hwDatabase().Close();
    removeGroup(kGroup);
}

extern "C" Q_DECL_EXPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode message, int) {
    if (message == AcRx::kInitAppMsg)
        start();
    else if (message == AcRx::kUnloadAppMsg)
        stop();
    return AcRx::kRetOK;
}
