#include "kivadd/shell/message_windows.h"

#include "platform/dialogs/dialog_window.h"
#include "platform/dialogs/driver.h"
#include "platform/drawing/database.h"
#include "platform/editor/marks.h"

#include <QHeaderView>
#include <QLayout>
#include <QScrollBar>
#include <QWindow>

#include <algorithm>

namespace {

constexpr QPoint kMessagePlace{20, 90}, kReportPlace{20, 180}; // one below the other: both may be open

struct CMsgShowDlg : Dialog {
    static constexpr int message = 1171;

    CMsgShowDlg() : Dialog(239, "動態信息顯示") { edit(message).width(220).readOnly(); }
};

struct CCheckMsgDlg : Dialog {
    static constexpr int findings = 1054;

    CCheckMsgDlg() : Dialog(265, "檢查信息顯示") { list(findings); }

    // The user has seen them: what they have lit and drawn goes, too.
    void onCancel() override {
        Dialog::onCancel();
        putOutMarks();
        AcDbDatabase::working().reportChanges();
    }
    void onOk() override { onCancel(); }

    // No larger than its lines need: the boards that they name lie behind it.
    void fitToLines() {
        constexpr int kMostLines = 12, kWidest = 760;
        auto* table = static_cast<Table*>(widget(findings));
        const int lines = std::clamp(table->rowCount(), 1, kMostLines);
        const int bar = table->rowCount() > lines ? table->verticalScrollBar()->sizeHint().width() : 0;
        const int frame = 2 * table->frameWidth();
        const int text = static_cast<QAbstractItemView*>(table)->sizeHintForColumn(0);
        table->setMinimumWidth(std::min(text + bar + frame, kWidest));
        table->wanted.setHeight(lines * table->verticalHeader()->defaultSectionSize() + frame);
        table->setFixedHeight(table->wanted.height());
        if (bar) // a larger window shows more of them
            table->setMaximumHeight(QWIDGETSIZE_MAX);
        if (QWidget* own = window()) { // it would keep the size of a longer report
            for (QWidget* each : {table->parentWidget(), own})
                each->layout()->activate();
            own->resize(own->sizeHint());
        }
    }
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
void kiv_CheckMsgDlg_ShowWindow(bool visible) {
    window<CCheckMsgDlg>().close(); // an open one would stay where other boards were to be seen
    if (!visible)
        return;
    window<CCheckMsgDlg>().fitToLines();
    setShown(window<CCheckMsgDlg>(), true, kReportPlace);
}
void kiv_CheckMsgDlg_AddMsg(const QString& text) {
    window<CCheckMsgDlg>().addRow(CCheckMsgDlg::findings, text);
    printShown(window<CCheckMsgDlg>(), text);
}
void kiv_CheckMsgDlg_SetEmpty() { window<CCheckMsgDlg>().clearRows(CCheckMsgDlg::findings); }
