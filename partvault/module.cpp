#include "kivadd/module.h"

#include "partvault/catalogue/catalogue.h"

static void start() { startCatalogue(); }

static void stop() { hwDatabase().Close(); }

extern "C" Q_DECL_EXPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode message, int) {
    if (message == AcRx::kInitAppMsg)
        start();
    else if (message == AcRx::kUnloadAppMsg)
        stop();
    return AcRx::kRetOK;
}
