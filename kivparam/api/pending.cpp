// Lets the module link while its handlers are being written. A real handler takes the place of its line.

[[gnu::weak]] void cmd_ImportFromZel() {}
[[gnu::weak]] void cmd_ImportUnitFromZel() {}
[[gnu::weak]] void cmd_ExportZelQuoDataToXls() {}
[[gnu::weak]] void cmd_ExportBdToZel() {}
