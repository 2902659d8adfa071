/*
 * Switches the debug mode and opens the online help or book.
 */
#include "kivadd/shell/help.h"

void cmd_KivDebug() { setKivDebug(!kiv_IsKivDebug()); }
void cmd_KivOnlineHelp() { kiv_KivOnlineHelp("foreword"); }
void cmd_KivBook() { kiv_ShowCHM("KivBook.chm"); }
