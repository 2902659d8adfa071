#include "kivadd/shell/message_windows.h"

#include "platform/dialogs/dialog.h"
#include "platform/dialogs/driver.h"

#include <QWidget>
#include <QWindow>

namespace {

constexpr QPoint kMessagePlace{20, 90}, kReportPlace{20, 180}; // one below the other: both may be open

struct CMsgShowDlg : Dialog {
    static constexpr int message = 1171;

    CMsgShowDlg() : Dialog(239, "動態信息顯示") { edit(message).width(220).readOnly(); }
};

struct CCheckMsgDlg : Dialog {
    static constexpr int findings = 1054;

    CCheckMsgDlg() : Dialog(265, "檢查信息顯示") { list(findings).lines(12).width(420); }
};

} // namespace

// Both keep what they show from one command to the next. They outlive the application object, so that they
// are never destroyed.
template <class Window> static Window& window() {
    static Window& only = *new Window;
    return only;
}

static void setShown(Dialog& dialog, bool visible, QPoint fromCorner) {
    if (!visible)
        return dialog.close();
    const bool isNew = !dialog.window();
    dialog.show();
    const QWindow* own = isNew ? dialog.window()->windowHandle() : nullptr;
    if (const QWindow* program =
            own ? own->transientParent() : nullptr) // at its corner, not over the drawing's middle
        dialog.moveTo(program->geometry().topLeft() + fromCorner);
}

void kiv_MsgShowDlg_Show(bool visible) { setShown(window<CMsgShowDlg>(), visible, kMessagePlace); }
void showDraggedValue(const QString& text) { window<CMsgShowDlg>().setText(CMsgShowDlg::message, text); }
void kiv_MsgShowDlg_SetMsg(const QString& text) {
    showDraggedValue(text);
    printShown(window<CMsgShowDlg>(), text);
}

void kiv_CheckMsgDlg_SetTitle(const QString& title) { window<CCheckMsgDlg>().setTitle(title); }
void kiv_CheckMsgDlg_ShowWindow(bool visible) { setShown(window<CCheckMsgDlg>(), visible, kReportPlace); }
void kiv_CheckMsgDlg_AddMsg(const QString& text) {
    window<CCheckMsgDlg>().addRow(CCheckMsgDlg::findings, text);
    printShown(window<CCheckMsgDlg>(), text);
}
void kiv_CheckMsgDlg_SetEmpty() { window<CCheckMsgDlg>().clearRows(CCheckMsgDlg::findings); }
