#include "kivadd/module.h"

extern "C" Q_DECL_EXPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode, int) { return AcRx::kRetOK; }
