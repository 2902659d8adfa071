#include "kivcabinet/editor/outline_dialogs.h"

#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/settings_store.h"
#include "kivcabinet/editor/board_details.h"
#include "kivcabinet/model/help_button.h"
#include "kivcabinet/model/project_runs.h"
#include "platform/dialogs/messages.h"
#include "widgets/diagram.h"

constexpr int kName = 1139;

OutlineDialog::OutlineDialog(int number, const QString& title, KitchenCabinet& run, QStringList runTexts,
                             bool isNew)
    : Dialog(number, title), isNew(isNew), run(run), before(run), takenTexts(std::move(runTexts)) {
    if (!isNew)
        takenTexts.removeAll(runText(run.kind, run.name));
}

Control OutlineDialog::nameRow() { return row(label("名稱"), edit(kName, name)); }

void OutlineDialog::layOut(int pictureNumber, Control fields, int detailsButton) {
    const auto editDetails = [this] {
        if (CCabDetailDlg(details, hasGroundCorner()).exec() == OK)
            onDetailsChanged();
    };
    columns(picture("picture", diagram(QString(":/kivcabinet/%1.svg").arg(pictureNumber))),
            column(fields, row(button(detailsButton, "櫥柜細節...", editDetails))));
    buttons(ok("下一步"), cancel(), kitchenHelp(*this, className()));
}

void OutlineDialog::onInit() {
    name = run.name;
    for (int number = 2; takenTexts.contains(runText(run.kind, name)); ++number)
        name = run.name + QString::number(number);
    details = run.details;
    updateData(false);
    focus(kName);
}

void OutlineDialog::onOk() {
    if (!updateData())
        return;
    if (takenTexts.contains(runText(run.kind, name))) {
        messageBox("該名稱的櫥柜已存在, 請重新指定名稱!", Buttons::Ok, Icon::None);
        return focus(kName);
    }
    if (const QString reason = unbuildable(details, hasGroundCorner()); !reason.isEmpty()) {
        messageBox("櫥柜細節中有無法生成的尺寸, 請修改!\n\n" + reason, Buttons::Ok, Icon::Stop);
        return;
    }
    run.name = name;
    run.details = details;
    takeHeights();
    endDialog(OK);
}

CGrndCabOutlineDlg::CGrndCabOutlineDlg(GroundKitchenCabinet& run, const QStringList& runTexts, bool isNew)
    : OutlineDialog(1576, "地柜", run, runTexts, isNew), run(run) {
    layOut(523,
           column(nameRow(), row(label("柜腳高度"), edit(1040, m_FootH).decimals(1).range(0, kLargestPiece)),
                  row(label("頂板伸出"), edit(1006, m_TopExt).decimals(1))),
           1043);
}

void CGrndCabOutlineDlg::onInit() {
    m_FootH = run.footHeight;
    m_TopExt = run.topOverhang;
    if (isNew)
        remembered().read();
    OutlineDialog::onInit();
    if (isNew)
        ReadBoardDetailSettings(details);
}

void CGrndCabOutlineDlg::takeHeights() {
    run.footHeight = m_FootH;
    run.topOverhang = m_TopExt;
    remembered().write();
}

void CGrndCabOutlineDlg::onDetailsChanged() { WriteBoardDetailSettings(details); }

Remembered CGrndCabOutlineDlg::remembered() {
    return {"CGrndCabOutlineDlg", {{"m_FootH", m_FootH}, {"m_TopExt", m_TopExt}}};
}

CWallCabOutlineDlg::CWallCabOutlineDlg(WallKitchenCabinet& run, const QStringList& runTexts, bool isNew)
    : OutlineDialog(1569, "吊柜", run, runTexts, isNew), run(run) {
    layOut(484,
           column(nameRow(),
                  row(label("柜頂標高"), edit(1012, topElevation).decimals(1).range(0, kLargestPiece))),
           1044);
}

void CWallCabOutlineDlg::onInit() {
    topElevation = run.topElevation;
    OutlineDialog::onInit();
}

void CWallCabOutlineDlg::takeHeights() { run.topElevation = topElevation; }
