// Lets the module link while its handlers are being written.

[[gnu::weak]] void cmd_Product2dTo3d() {}
// A weak definition gives way to an ordinary one of the same name at link time, so a finished
// handler can be linked without touching this line.
[[gnu::weak]] void cmd_Product3dTo2d() {}
[[gnu::weak]] void cmd_QuoDataLib() {}
[[gnu::weak]] void cmd_CreateQuoReport() {}
[[gnu::weak]] void cmd_ModifyQuoData() {}
[[gnu::weak]] void cmd_OutputQuoData() {}
[[gnu::weak]] void cmd_CreateQuoReport1() {}
[[gnu::weak]] void cmd_BackUp() {}
[[gnu::weak]] void cmd_HideLeader() {}
[[gnu::weak]] void cmd_ShowLeader() {}
[[gnu::weak]] void cmd_hExport() {}
[[gnu::weak]] void cmd_Kiv() {}
[[gnu::weak]] void cmd_ToAcad() {}
