// AutoNo: consecutive part numbers, such as H20A-01, H20A-02.

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/remembering_dialog.h"
#include "platform/editor/output.h"

namespace {

struct CAutoPartNoDlg : RememberingDialog {
    QString m_PartNoCap = "H20A";
    int m_StartNo = 1;

    CAutoPartNoDlg() : RememberingDialog(196, "零件自動編號") {
        row(label("編號頭 (&H)"), edit(1160, m_PartNoCap).width(130), label("-"), label("開始號碼 (&S)"),
            edit(1159, m_StartNo).range(0, 999'999'999));
        buttons(ok("確認"), cancel(), help("CAutoPartNoDlg"));
    }

    Remembered remembered() override {
        return {"CAutoPartNoDlg", {{"m_PartNoCap", m_PartNoCap}, {"m_StartNo", m_StartNo}}};
    }
};

QString partNumber(const QString& prefix, int counter) {
    const QString digits = QString::number(counter).rightJustified(2, '0');
    return prefix.isEmpty() ? digits : prefix + '-' + digits;
}

} // namespace

void cmd_AutoNo() {
    const UndoStep step;
    AcDbObjectIdArray boards;
    if (!kiv_ssgetPart(boards, Kiv::ssgetType::FurnitureBoard, false, "\n請選擇板："))
        return;
    CAutoPartNoDlg dialog;
    if (dialog.exec() != Dialog::OK)
        return;
    const QString prefix = dialog.m_PartNoCap.trimmed();
    int counter = dialog.m_StartNo;
    for (AcDbObjectId id : metered("正在編號，請稍候", boards)) {
        if (const auto board = openAs<FurnitureBoard>(id); board && !board->Is2dBoard())
            board->SetPartNo(partNumber(prefix, counter++), true);
    }
}
