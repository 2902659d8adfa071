#include "kivhardware/schemes/position_dialog.h"

#include "platform/dialogs/messages.h"

namespace {
namespace Pos {
enum Id {
    IsEccentric = 1007,
    IsDowel = 1008,
    Eccentrics = 1009,
    Increment = 1010,
    Offset = 1011,
    Dowels = 1012,
    Adjustable = 1048,
    Parameter = 1478,
    OffsetLabel = 1651
};
}
} // namespace

CBiasDefSchemeDlg::CBiasDefSchemeDlg() : Dialog(1602, "偏心件(圓榫) 布置位置") {
    const auto kind = [this](Pos::Id id, const QString& text) {
        return radio(id, text, kindButton).onChange([this] { showKind(); }).width(80);
    };
    row(kind(Pos::IsEccentric, "偏心件"), custom(Pos::Eccentrics, eccentrics).width(300));
    row(kind(Pos::IsDowel, "元榫"), custom(Pos::Dowels, dowels).width(300));
    row(label("遞增:"), edit(Pos::Increment, position.increment));
    row(label(Pos::OffsetLabel, "偏移:"), edit(Pos::Offset, position.offset));
    row(check(Pos::Adjustable, "遞增距離可以調整").onChange([this] { showAdjustable(); }));
    row(label("遞增距離描述參數: "), edit(Pos::Parameter, position.parameter));
    buttons(ok(), cancel(), help("CBiasDefSchemeDlg"));
}

CBiasDefSchemeDlg::CBiasDefSchemeDlg(const CDiposeScheme& scheme) : CBiasDefSchemeDlg() {
    const CHardwarePos* eccentric = scheme.first(FittingKind::Eccentric);
    const CHardwarePos* dowel = scheme.first(FittingKind::Dowel);
    eccentricFixed = eccentric;
    dowelFixed = dowel;
    if (dowel) {
        dowels->choose(dowel->label);
        dowelOffset = dowel->offset;
    }
    if (eccentric) {
        eccentrics->choose(eccentric->label);
        dowelOffset = eccentric->offset;
    }
    offsetAsked = scheme.positions.empty();
}

CBiasDefSchemeDlg::CBiasDefSchemeDlg(const CDiposeScheme& scheme, const CHardwarePos& modified)
    : CBiasDefSchemeDlg() {
    position = modified;
    kindButton = modified.isEccentric() ? 0 : 1;
    eccentrics->choose(modified.label);
    dowels->choose(modified.label);
    dowelOffset = modified.offset;
    offsetAsked = !scheme.first(FittingKind::Eccentric);
}

void CBiasDefSchemeDlg::onInit() {
    if (dowelOffset <= -1) { // stands for "none yet"
        dowelOffset = CHardwarePos::kUsualOffset;
        offsetAsked = true;
    }
    showKind();
    setChecked(Pos::Adjustable, !position.parameter.isEmpty());
    showAdjustable();
}

void CBiasDefSchemeDlg::showKind() {
    const bool isDowel = isChecked(Pos::IsDowel);
    setNumber(Pos::Offset, isDowel ? dowelOffset : CHardwarePos::kUsualOffset, 0);
    for (const Pos::Id id : {Pos::Offset, Pos::OffsetLabel})
        setVisible(id, isDowel && offsetAsked);
    eccentrics->offer(!isDowel && !eccentricFixed);
    dowels->offer(isDowel && !dowelFixed);
}

void CBiasDefSchemeDlg::showAdjustable() {
    enable(Pos::Parameter, isChecked(Pos::Adjustable));
    if (!isChecked(Pos::Adjustable))
        setText(Pos::Parameter, {});
}

void CBiasDefSchemeDlg::onOk() {
    setText(Pos::Parameter, text(Pos::Parameter).trimmed());
    if (!updateData())
        return;
    if (!position.parameter.isEmpty() && position.parameter.front().isDigit()) {
        messageBox("參數不能以數字開頭!");
        return focus(Pos::Parameter);
    }
    position.kind = isChecked(Pos::IsDowel) ? FittingKind::Dowel : FittingKind::Eccentric;
    position.label = (position.isEccentric() ? eccentrics : dowels)->chosen();
    endDialog(OK);
}
