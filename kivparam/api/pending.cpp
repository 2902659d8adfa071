// Lets the module link while its handlers are being written. A real handler takes the place of its line.

#include "kivparam/api/param_api.h"

bool kiv_CallParamUnitByDesign(KivParamUnit::CallType, Param_Unit&) { return false; }

[[gnu::weak]] void cmd_ParamUnit() {}
[[gnu::weak]] void cmd_ImportFromZel() {}
[[gnu::weak]] void cmd_ImportUnitFromZel() {}
[[gnu::weak]] void cmd_ExportZelQuoDataToXls() {}
[[gnu::weak]] void cmd_ExportBdToZel() {}
