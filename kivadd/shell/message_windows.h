#pragma once

#include "kivadd/export.h"

#include <QString>

// Two windows that stay open beside the drawing while a command runs. A script prints what they are told.

// One line: a result, or a value that changes while the user drags.
KIVADD_API void kiv_MsgShowDlg_Show(bool visible);
KIVADD_API void kiv_MsgShowDlg_SetMsg(const QString& text);
KIVADD_API void showDraggedValue(const QString& text); // the same, but no script prints it

// The window that shows the dragged value is open while this lives.
class DragDisplay {
public:
    DragDisplay() { kiv_MsgShowDlg_Show(true); }
    ~DragDisplay() { kiv_MsgShowDlg_Show(false); }
    DragDisplay(const DragDisplay&) = delete;
    DragDisplay& operator=(const DragDisplay&) = delete;
};

// The findings of a checking command.
KIVADD_API void kiv_CheckMsgDlg_SetTitle(const QString& title);
KIVADD_API void kiv_CheckMsgDlg_ShowWindow(bool visible);
KIVADD_API void kiv_CheckMsgDlg_AddMsg(const QString& text);
KIVADD_API void kiv_CheckMsgDlg_SetEmpty();
