/*
 * Lets the user edit the style of a frame door and keeps it for the next time.
 * FrameDoorStyle::stored() reads the last style; the main dialog edits sizes and joint itself and
 * opens further dialogs for glass, cross rails and fittings. Each of these works on its own copy,
 * which is taken back only on OK. The style is written to the store only when the main dialog is
 * confirmed. Values that follow from others are merely greyed here; FrameDoorData::settle() works
 * them out.
 */
#include "kivedit/carcass/doors/frame_door_dialogs.h"

#include "kivadd/shell/piece_size.h"
#include "kivedit/carcass/steps/builder_dialog.h"
#include "kivhardware/connectors/angled_connectors.h"
#include "kivhardware/connectors/bias_line.h"
#include "kivhardware/schemes/label_box.h"

namespace {

// Edits a copy of the cross rails. The choices run from 0 to 3, so the chosen index is the count
// itself.
struct CFrameDoorDivideDlg : Dialog {
    enum Id { kCount = 1118, kWidth = 1228, kFirstDistance = 1229, kEvenly = 1048 };

    CrossRails rails;

    explicit CFrameDoorDivideDlg(const CrossRails& proposed)
        : Dialog(487, "框架門橫擋數據"), rails(proposed) {
        const auto changed = [this] { enableControls(); };
        const auto distance = [this](int i) {
            // The distance fields have consecutive ids from kFirstDistance, and enableControls()
            // finds them by the same sum.
            return row(label(QString("L&%1:").arg(i + 1)), edit(kFirstDistance + i, rails.distances[i]));
        };
        columns(picture(1162, editPicture(801)),
                column(row(label("橫擋數量:"),
                           choice(kCount, rails.count, {"0", "1", "2", "3"}).onAnyChange(changed)),
                       row(label("橫擋寬度:"), pieceSize(edit(kWidth, rails.width))),
                       row(check(kEvenly, "均布 (&M)", rails.evenly).onChange(changed)), distance(0),
                       distance(1), distance(2)));
        buttons(ok("確認"), cancel("取消"), help("CFrameDoorDivideDlg"));
    }

    // Only the spaces above existing rails can be typed in, and only if they aren't even: with two
    // rails, the first two fields are open and the third is grey. The lowest space has no field,
    // as it is what remains.
    void enableControls() {
        enable(kWidth, index(kCount) > 0);
        for (int i = 0; i < CrossRails::kMost; ++i)
            enable(kFirstDistance + i, i < index(kCount) && !isChecked(kEvenly));
    }
};

// Edits a copy of the glass data. Sizes and allowances are taken as typed; nothing is checked
// against the thickness of the door, which isn't known here.
struct CFrameDoorGlassDlg : Dialog {
    enum Id { kInMiddle = 1036, kOffset = 1099, kEqual = 1035, kRight = 1181, kTop = 1124, kBottom = 1123 };

    FrameGlass glass;

    explicit CFrameDoorGlassDlg(const FrameGlass& proposed)
        : Dialog(477, "框架門玻璃以及開槽數據"), glass(proposed) {
        const auto changed = [this] { enableControls(); };
        group("玻璃尺寸及位置", row(label("玻璃厚："), pieceSize(edit(1216, glass.thickness))),
              row(check(kInMiddle, "位于門厚向中間", glass.inMiddle).onAnyChange(changed)),
              row(label("槽邊與門內面距離"), edit(kOffset, glass.grooveOffset)));
        group("玻璃嵌入以及槽單邊余量數據",
              row(check(kEqual, "嵌入值全同", glass.embedsEqual).onChange(changed)),
              row(label("左嵌入:"), edit(1122, glass.embeds.left), label("右嵌入:"),
                  edit(kRight, glass.embeds.right)),
              row(label("上嵌入:"), edit(kTop, glass.embeds.top), label("下嵌入:"),
                  edit(kBottom, glass.embeds.bottom)),
              row(label("槽深余量"), edit(1125, glass.depthAllowance), label("槽寬余量"),
                  edit(1127, glass.widthAllowance)));
        row(check(1231, "如果有橫檔也采用一整塊玻璃", glass.whole));
        buttons(ok("確認"), cancel("取消"), help("CFrameDoorGlassDlg"));
    }

    // Glass in the middle gets its offset from settle(), and equal embeds follow the left one, so
    // the left field alone stays open.
    void enableControls() {
        enable(kOffset, !isChecked(kInMiddle));
        for (int id : {kRight, kTop, kBottom})
            enable(id, !isChecked(kEqual));
    }
};

// Ids need to differ only within one dialog: 1036 also serves in the glass dialog.
enum FittingsId {
    kWanted = 1217,
    kItems = 1006,
    kL1 = 1126,
    kL2 = 1182,
    kRodInMiddle = 1036,
    kRodLength = 1127
};

} // namespace

// Starts from the defaults and lets the store overwrite them. The count and the joint are brought
// into range because they serve as indexes: a stored count of 7 becomes 3, and a joint beyond
// Mitred becomes Mitred, the last of the three pictures.
FrameDoorStyle FrameDoorStyle::stored() {
    FrameDoorStyle style;
    style.remembered().read();
    FrameDoorData& design = style.design;
    design.rails.count = std::clamp(design.rails.count, 0, CrossRails::kMost);
    design.joint = std::clamp(design.joint, FrameJoint::StilesThrough, FrameJoint::Mitred);
    return style;
}

// One table serves both read() and write(). Its entries refer to the members of this style, so it
// must not outlive the style. The keys are what the store is searched by: under a renamed key the
// value kept so far is no longer found. The door's frame is bound but left out, since
// CopyDoorData() gets it for each door.
Remembered FrameDoorStyle::remembered() {
    auto& [frame, widths, thicknesses, joint, rails, glass] = design;
    const auto key = [](const char* member) { return "Style3Dlg." + QString(member); };
    return {"CRotDoorStyle3Dlg",
            {{key("m_ConnectStyle"), joint},
             {key("m_DownL"), widths.bottom},
             {key("m_LeftL"), widths.left},
             {key("m_RightL"), widths.right},
             {key("m_UpL"), widths.top},
             {key("m_DownH"), thicknesses.bottom},
             {key("m_LeftH"), thicknesses.left},
             {key("m_RightH"), thicknesses.right},
             {key("m_UpH"), thicknesses.top},
             {key("m_SlotOffset"), glass.grooveOffset},
             {key("m_GlassH"), glass.thickness},
             {key("m_SlotDepthClear"), glass.depthAllowance},
             {key("m_SlotWidthClear"), glass.widthAllowance},
             {key("m_SlotLInsert"), glass.embeds.left},
             {key("m_SlotRInsert"), glass.embeds.right},
             {key("m_SlotUInsert"), glass.embeds.top},
             {key("m_SlotDInsert"), glass.embeds.bottom},
             {key("m_SlotInMid"), glass.inMiddle},
             {key("m_InsertEqual"), glass.embedsEqual},
             {key("m_WholeGlass"), glass.whole},
             {key("m_FixHardware"), fittings.wanted},
             {key("m_HwData"), fittings.item},
             {key("m_FixL1"), fittings.L1},
             {key("m_FixL2"), fittings.L2},
             {key("m_IsMid"), fittings.rodInMiddle},
             {key("m_BiasRodL"), fittings.rodLength},
             {key("m_DivideNum"), rails.count},
             {key("m_DivideL"), rails.width},
             {key("m_DivideDist1"), rails.distances[0]},
             {key("m_DivideDist2"), rails.distances[1]},
             {key("m_DivideDist3"), rails.distances[2]},
             {key("m_DivideArray"), rails.evenly}}};
}

CRotDoorStyle3Dlg::CRotDoorStyle3Dlg() : Dialog(1564, "框架門樣式數據") {
    constexpr int kJoint = 1211, kPicture = 1162;
    static constexpr int pictures[] = {479, 480, 800};
    // The ids come in the order left, right, top, bottom, which is not the member order of
    // FrameSizes.
    const auto sizes = [this](const QString& title, FrameSizes& of, std::array<int, 4> ids) {
        const auto size = [this](int id, double& value) { return pieceSize(edit(id, value)); };
        return group(title,
                     row(label("左邊框:"), size(ids[0], of.left), label("右邊框:"), size(ids[1], of.right)),
                     row(label("上邊框:"), size(ids[2], of.top), label("下邊框:"), size(ids[3], of.bottom)));
    };
    const Control joints =
        choice(kJoint, joint, {"左右邊框夾上下邊框", "上下邊框夾左右邊框", "邊框斜交"}).onAnyChange([this] {
            // The pictures stand in the order of FrameJoint. The index is held at 0 or above, so a
            // list without a choice shows the first one.
            setPixmap(kPicture, editPicture(pictures[std::max(index(kJoint), 0)]));
        });
    columns(picture(kPicture, editPicture(pictures[0])),
            column(row(label("邊框接合方式(&T):"), joints),
                   sizes("邊框尺寸", style.design.widths, {1212, 1215, 1213, 1214}),
                   sizes("邊框厚度", style.design.thicknesses, {1216, 1217, 1219, 1220}),
                   row(button(1019, "玻璃以及開槽...", [this] { editGlass(); }),
                       button(1020, "橫擋...", [this] { editCrossRails(); }),
                       button(1218, "五金件布置...", [this] { editFittings(); }).hidden())));
    buttons(ok("確認"), cancel("取消"), help("CRotDoorStyle3Dlg"));
}

// Changes the style in memory only; it reaches the store through onOk().
void CRotDoorStyle3Dlg::editGlass() {
    if (CFrameDoorGlassDlg dialog(style.design.glass); dialog.exec() == OK)
        style.design.glass = dialog.glass;
}

// Cancelling drops the dialog's copy, so the rails stay as they were.
void CRotDoorStyle3Dlg::editCrossRails() {
    if (CFrameDoorDivideDlg dialog(style.design.rails); dialog.exec() == OK)
        style.design.rails = dialog.rails;
}

// The fields are read first because the fittings on offer depend on the joint now chosen, which
// may differ from the one in style.design.
void CRotDoorStyle3Dlg::editFittings() {
    if (!updateData())
        return;
    if (CFrameDoorHwDlg dialog(style.fittings, FrameJoint(joint)); dialog.exec() == OK)
        style.fittings = dialog.fittings;
}

// If the fields can't be taken over, the dialog stays open and nothing is stored. `joint` is the
// number behind the list and has to go into the design before the write. The button for the
// fittings is hidden, so they are switched off whatever the store held.
void CRotDoorStyle3Dlg::onOk() {
    if (!updateData())
        return;
    style.design.joint = FrameJoint(joint);
    style.fittings.wanted = false;
    style.remembered().write();
    endDialog(OK);
}

// The joint decides which fittings are listed: BiasAng2 for a mitred frame, BiasLine2 for the
// other two. It is fixed while the dialog is open, so the list and the caption of the rod length
// are chosen once, here.
CFrameDoorHwDlg::CFrameDoorHwDlg(const FrameFittings& proposed, FrameJoint joint)
    : Dialog(478, "框架門五金件數據"), fittings(proposed), joint(joint),
      items(new HwLabelBox(joint == FrameJoint::Mitred ? BiasAng2().GetHwLabelArray()
                                                       : BiasLine2().GetHwLabelArray())) {
    const auto changed = [this] { enableControls(); };
    row(check(kWanted, "布置五金件", fittings.wanted).onChange(changed), custom(kItems, items));
    group("布置位置：", row(label("L1"), edit(kL1, fittings.L1), label("L2"), edit(kL2, fittings.L2)));
    group("連接杆的長度分配", row(check(kRodInMiddle, "連接杆均分", fittings.rodInMiddle).onChange(changed)),
          row(label(1178, joint == FrameJoint::StilesThrough  ? "連接杆在上下邊框中的長度："
                          : joint == FrameJoint::RailsThrough ? "連接杆在左右邊框中的長度："
                                                              : "連接杆在上邊框中的長度："),
              edit(kRodLength, fittings.rodLength)));
    buttons(ok("確認"), cancel("取消"), help("CFrameDoorHwDlg"));
}

// The list box isn't tied to a value as the edit fields are, so the current item is set here and
// fetched in onOk().
void CFrameDoorHwDlg::onInit() {
    moveTo({360, 200});
    items->choose(fittings.item);
    enableControls();
}

// The rod settings depend on the joint: a mitred frame has both greyed, the others open the length
// only when the rod isn't divided evenly.
void CFrameDoorHwDlg::enableControls() {
    for (int id : {kItems, kL1, kL2})
        enable(id, isChecked(kWanted));
    enable(kRodInMiddle, joint != FrameJoint::Mitred);
    enable(kRodLength, joint != FrameJoint::Mitred && !isChecked(kRodInMiddle));
}

void CFrameDoorHwDlg::onOk() {
    // Fetched before the base class ends the dialog, as the caller copies `fittings` right after
    // exec().
    fittings.item = items->chosen();
    Dialog::onOk();
}
