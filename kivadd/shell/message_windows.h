#pragma once

#include "kivadd/export.h"

#include <QString>

// Two windows that stay open beside the drawing while a command runs.

// One line that changes while the user drags.
KIVADD_API void kiv_MsgShowDlg_Show(bool visible);
KIVADD_API void kiv_MsgShowDlg_SetMsg(const QString& text);

// The findings of a checking command.
KIVADD_API void kiv_CheckMsgDlg_SetTitle(const QString& title);
KIVADD_API void kiv_CheckMsgDlg_ShowWindow(bool visible);
KIVADD_API void kiv_CheckMsgDlg_AddMsg(const QString& text);
KIVADD_API void kiv_CheckMsgDlg_SetEmpty();
