#include "kivadd/shell/message_windows.h"

void kiv_MsgShowDlg_Show(bool) {}
void kiv_MsgShowDlg_SetMsg(const QString&) {}
void kiv_CheckMsgDlg_SetTitle(const QString&) {}
void kiv_CheckMsgDlg_ShowWindow(bool) {}
void kiv_CheckMsgDlg_AddMsg(const QString&) {}
void kiv_CheckMsgDlg_SetEmpty() {}
