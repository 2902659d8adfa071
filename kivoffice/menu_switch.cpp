/*
 * Switches the editor between this program's menu and the plain drawing menu, after a message that
 * tells the user how to come back.
 */
#include "platform/dialogs/messages.h"
#include "platform/editor/commands.h"

void cmd_Kiv() { acedCommand("menu", {"kiv.mnu"}); }

void cmd_ToAcad() {
    messageBox("在命令行輸入 Kiv 然后回車,\n即可回到騰岳家具設計系統!\n\n請記錄 Kiv , 不要忘記!!",
               Buttons::Ok, Icon::Information);
    acedCommand("menu", {"acad.mnu"});
}
