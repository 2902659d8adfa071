#include "kivadd/shell/messages.h"

void kiv_PressKeyToGoon() {}
bool kiv_ToDeleteIt() { return false; }
void kiv_CannotFindFile(const QString&) {}
bool kiv_GetDwgFileName(const QString&, bool, QString&, const QString&) { return false; }
void kiv_InvokeExcel(const QString&, bool) {}
