// Lets the module link while its handlers are being written.

[[gnu::weak]] void cmd_MatPrice() {}
// A weak definition gives way at link time to an ordinary one of the same name, so a finished
// handler needs no change here. Until then the command runs and does nothing.
[[gnu::weak]] void cmd_PaintGlueUnit() {}
[[gnu::weak]] void cmd_ToBuyPartsLib() {}
[[gnu::weak]] void cmd_CurrentMat() {}
[[gnu::weak]] void cmd_BoardMat() {}
[[gnu::weak]] void cmd_CtmPropAssign() {}
[[gnu::weak]] void cmd_PriceList() {}
[[gnu::weak]] void cmd_DetailTable() {}
[[gnu::weak]] void cmd_MatList() {}
[[gnu::weak]] void cmd_ProcessTerm() {}
[[gnu::weak]] void cmd_ProcessMode() {}
[[gnu::weak]] void cmd_BdProcedure() {}
[[gnu::weak]] void cmd_DetailDef() {}
[[gnu::weak]] void cmd_ExcelFormDef() {}
[[gnu::weak]] void cmd_ReportNoDwg() {}
[[gnu::weak]] void cmd_CL_MatList() {}
