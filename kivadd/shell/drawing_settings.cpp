/*
 * Getters answer with a fixed 0 or false; the other calls change nothing, their reference
 * arguments included.
 */
#include "kivadd/shell/drawing_settings.h"

short kiv_GetOsMode() { return 0; }
void kiv_SetOsMode(short) {}
void kiv_OSNAP_OFF() {}
void kiv_OSNAP_ON() {}
bool kiv_GetOrthomode() { return false; }
void kiv_SetOrthomode(bool) {}
void kiv_ICON_ON() {}
void kiv_ICON_OFF() {}
void kiv_GetCurrentDwgName(QString&, QString&, bool&) {}
void kiv_LoadRender() {}
