#pragma once

#include "platform/editor/modules.h"

// What the command table needs to know of modules.
// The file name of the module that runs its entry point now; empty: the program itself.
QString callingModule();
void callModule(const QString& fileName, AcRx::AppMsgCode message, int code = 0);
