#include "kivhardware/schemes/scheme_editor.h"

#include "kivadd/shell/field_range.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/settings_store.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivadd/shell/texts.h"
#include "kivhardware/schemes/position_dialog.h"
#include "kivhardware/schemes/scheme_preview.h"
#include "platform/dialogs/messages.h"

#include <QLayout>
#include <QWidget>

#include <algorithm>
#include <array>
#include <cmath>

namespace {

namespace Def {
enum Id {
    NewScheme = 1003,
    DeleteScheme = 1005,
    Positions = 1006,
    Add = 1007,
    Modify = 1008,
    Delete = 1009,
    Insert = 1010,
    CopyScheme = 1011,
    Schemes = 1013,
    Preview = 1014,
    FirstSlotLabel = 1023,
    EqualEnds = 1034
};
}

constexpr std::array kSlotEdits{1033, 1004, 1015, 1016, 1017, 1018, 1019, 1020, 1021, 1022};
constexpr char kParameterRow[] = "parameters";
constexpr int kSlots = kSlotEdits.size();
constexpr int kLongestSchemeName = 99;
constexpr char kSection[] = "CBiasDefDlg", kLastScheme[] = "CurDiposeSel";

} // namespace

CBiasDefDlg::CBiasDefDlg(std::optional<double> jointLength)
    : Dialog(1601, "自定義偏心件+圓榫 布置方案"), jointLength(jointLength) {
    const auto slot = [this](int i) {
        return column(label(Def::FirstSlotLabel + i, {}),
                      edit(kSlotEdits[i]).width(56).onFocusLost([this, i] { takeParameter(i); }));
    };
    label("方案名稱列表");
    row(choice(Def::Schemes).onChange([this] { selectScheme(index(Def::Schemes)); }),
        button(Def::NewScheme, "+", [this] { addScheme({}); }),
        button(Def::DeleteScheme, "--", [this] { deleteScheme(); }), button(Def::CopyScheme, "復制", [this] {
            addScheme({scheme()->name + "Copy", scheme()->positions});
        }));
    widget(Def::Schemes)->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    picture(Def::Preview, 640, 110)
        .onPaint([this](QPainter& painter, QSize area) { paintPreview(painter, area); })
        .onMouse([this](Mouse button, QPoint point) {
            if (button == Mouse::Left)
                pickInPreview(point);
        });
    const Control positions = report(Def::Positions, {{"名稱", 130, Column::Centre},
                                                      {"代號", 90, Column::Centre},
                                                      {"規格", 110, Column::Centre},
                                                      {"遞增位置", 80, Column::Centre},
                                                      {"參數", 60, Column::Centre},
                                                      {"偏移", 50, Column::Centre}})
                                  .onChange([this] {
                                      currentRow = index(Def::Positions);
                                      showCurrentRow();
                                  })
                                  .onDoubleClick([this] { modifyPosition(); });
    columns(positions,
            column(button(Def::Add, "增加", [this] { insertPosition(int(scheme()->positions.size())); }),
                   button(Def::Insert, "前插入", [this] { insertPosition(currentRow); }),
                   button(Def::Modify, "修改", [this] { modifyPosition(); }),
                   button(Def::Delete, "刪除", [this] { deletePosition(); })));
    group(kParameterRow, "參數",
          row(slot(0), slot(1), slot(2), slot(3), slot(4), slot(5), slot(6), slot(7), slot(8), slot(9)),
          check(Def::EqualEnds, "最后一個離邊距與最前一個離邊距相等", equalEnds).onChange([this] {
              refresh();
          }));
    buttons(ok(), cancel(), help("CBiasDefDlg"));
}

void CBiasDefDlg::onInit() {
    for (const Def::Id id : {Def::NewScheme, Def::DeleteScheme, Def::CopyScheme})
        setVisible(id, !jointLength);
    for (const CDiposeScheme& each : schemes)
        addRow(Def::Schemes, each.name);
    int last = 0;
    kiv_R(kSection, kLastScheme, last);
    selectScheme(last >= 0 && last < std::ssize(schemes) ? last : 0);
}

void CBiasDefDlg::onOk() {
    for (const int parameter : kSlotEdits)
        if (isVisible(parameter) && !fitsNumber("參數", text(parameter)))
            return focus(parameter);
    takeTypedParameter();
    if (tooLong) {
        const bool beginsOutside = scheme()->firstOutside(HUGE_VAL) >= 0;
        messageBox((beginsOutside ? "選擇的布置方案有五金件落在定位面的起點之外，"
                                  : "選擇的布置方案總長度超過了定位面的長度，") +
                   QString("\n請重新選擇或修改布置方案!"));
        return;
    }
    kiv_W(kSection, kLastScheme, currentScheme);
    endDialog(OK);
}

CDiposeScheme* CBiasDefDlg::scheme() { return currentScheme < 0 ? nullptr : &schemes[currentScheme]; }

void CBiasDefDlg::addScheme(CDiposeScheme proposal) {
    for (QString name = proposal.name; kiv_ShowEditDlg("布置方案", "方案", name); name = proposal.name) {
        name.truncate(kLongestSchemeName);
        if (findRow(Def::Schemes, name) < 0) {
            schemes.push_back({name, std::move(proposal.positions)});
            return selectScheme(addRow(Def::Schemes, name));
        }
        messageBox("新的方案名稱與已有的名稱相同，請重新輸入方案名稱");
    }
}

void CBiasDefDlg::deleteScheme() {
    if (!kiv_ToDeleteIt())
        return;
    schemes.erase(schemes.begin() + currentScheme);
    removeRow(Def::Schemes, currentScheme);
    selectScheme(currentScheme);
}

void CBiasDefDlg::selectScheme(int index) {
    currentScheme = std::min(index, int(schemes.size()) - 1);
    currentRow = scheme() && !scheme()->positions.empty() ? 0 : -1;
    setIndex(Def::Schemes, currentScheme);
    for (const int parameter : kSlotEdits)
        setText(parameter, {});
    for (const Def::Id id : {Def::DeleteScheme, Def::CopyScheme, Def::Add})
        enable(id, scheme());
    refresh();
}

void CBiasDefDlg::insertPosition(int row) {
    CBiasDefSchemeDlg dialog(*scheme());
    if (dialog.exec() != OK)
        return;
    scheme()->positions.insert(scheme()->positions.begin() + row, dialog.position);
    if (dialog.position.isEccentric())
        scheme()->setOffset(dialog.position.offset);
    currentRow = row;
    refresh();
}

void CBiasDefDlg::modifyPosition() {
    if (currentRow < 0)
        return;
    CBiasDefSchemeDlg dialog(*scheme(), scheme()->positions[currentRow]);
    if (dialog.exec() != OK)
        return;
    if (!scheme()->first(FittingKind::Eccentric))
        scheme()->setOffset(dialog.position.offset);
    scheme()->positions[currentRow] = dialog.position;
    scheme()->setLabel(dialog.position.kind, dialog.position.label);
    refresh();
}

void CBiasDefDlg::deletePosition() {
    std::vector<CHardwarePos>& positions = scheme()->positions;
    positions.erase(positions.begin() + currentRow);
    currentRow = std::min(currentRow, int(positions.size()) - 1);
    refresh();
}

void CBiasDefDlg::takeParameter(int slot) {
    if (!scheme() || slot >= scheme()->parameters().size() || !isNumberOrEmpty(text(kSlotEdits[slot])))
        return;
    scheme()->setValue(scheme()->parameters()[slot], number(kSlotEdits[slot]));
    refresh();
}

// Enter and a click into the preview leave the keyboard in the field.
void CBiasDefDlg::takeTypedParameter() {
    for (int slot = 0; slot < kSlots; slot++)
        if (widget(kSlotEdits[slot])->hasFocus())
            takeParameter(slot);
}

void CBiasDefDlg::refresh() {
    equalEnds = isChecked(Def::EqualEnds);
    tooLong = false;
    if (jointLength && scheme()) {
        const bool fitted = !equalEnds || FitDisposeSchemeToFace(*scheme(), *jointLength);
        tooLong = !fitted || scheme()->firstOutside(*jointLength) >= 0;
    }
    showPositions();
    showParameters();
}

void CBiasDefDlg::showPositions() {
    clearRows(Def::Positions);
    if (scheme()) {
        const bool offsetCounts = !scheme()->first(FittingKind::Eccentric);
        for (const CHardwarePos& position : scheme()->positions) {
            const auto& [name, partNo, specification] = position.label;
            addRow(Def::Positions, {name, partNo, specification, QString::asprintf("%.f", position.increment),
                                    position.parameter,
                                    offsetCounts ? QString::asprintf("%.f", position.offset) : QString()});
        }
    }
    setIndex(Def::Positions, currentRow);
    showCurrentRow();
}

void CBiasDefDlg::showCurrentRow() {
    for (const Def::Id id : {Def::Insert, Def::Modify, Def::Delete})
        enable(id, currentRow >= 0);
    repaint(Def::Preview);
}

void CBiasDefDlg::showParameters() {
    const QStringList names = jointLength && scheme() ? scheme()->parameters() : QStringList();
    for (int slot = 0; slot < kSlots; slot++) {
        const bool used = slot < names.size(), fitted = equalEnds && slot == names.size() - 1;
        if (used) {
            setText(Def::FirstSlotLabel + slot, names[slot]);
            if (fitted || isNumberOrEmpty(text(kSlotEdits[slot]))) // OK names what is no number
                setText(kSlotEdits[slot], kiv_FtoS(scheme()->value(names[slot]), 1));
        }
        setVisible(Def::FirstSlotLabel + slot, used);
        setVisible(kSlotEdits[slot], used);
        enable(kSlotEdits[slot], !fitted);
    }
    setVisible(Def::EqualEnds, !names.isEmpty());
    if (names.isEmpty() == isVisible(kParameterRow)) {
        setVisible(kParameterRow, !names.isEmpty());
        widget(kParameterRow)->parentWidget()->layout()->activate(); // or the window keeps its old height
        window()->adjustSize();
    }
}

void CBiasDefDlg::paintPreview(QPainter& painter, QSize area) {
    SchemePreview::paintBackground(painter, area);
    if (currentRow >= 0)
        SchemePreview(*scheme(), jointLength, area).paint(painter, currentRow);
}

void CBiasDefDlg::pickInPreview(QPoint point) {
    const int hit = scheme() ? SchemePreview(*scheme(), jointLength, size(Def::Preview)).rowAt(point) : -1;
    if (hit < 0)
        return;
    takeTypedParameter();
    currentRow = hit;
    refresh();
}
