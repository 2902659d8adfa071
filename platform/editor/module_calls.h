#pragma once

#include "platform/editor/modules.h"

// How the command table reaches the modules.

// The file name of the module whose entry point runs now; empty: the program itself.
QString callingModule();
void callModule(const QString& fileName, AcRx::AppMsgCode message, int code = 0);
