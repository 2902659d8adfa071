#include "kivadd/shell/help.h"

void kiv_KivOnlineHelp(const QString&) {}
bool kiv_IsKivDebug() { return false; }
void kiv_ShowCHM(const QString&) {}
