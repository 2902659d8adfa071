#include "kivadd/shell/module.h"

void kiv_RegistryCmds(const std::vector<func_entry>&) {}
void kiv_GetUserName(QString&) {}
