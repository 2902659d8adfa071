
/*
 * Lets the user set the sizes of one segment's band profile and its joint with the board.
 * EditSealProfile() picks the dialog for the kind; edit() fills it with copies and writes them
 * back only after OK. Each dialog builds its controls in its constructor and adds the common end
 * with finish(). Few sizes are checked here: the profile's AssertDataValid() corrects them against
 * the board's thickness.
 */
#include "kivadd/material/edges/edge_dialogs.h"
#include "kivadd/material/edges/edge_joint_dialog.h"
#include "kivadd/material/edges/edge_pictures.h"
#include "kivadd/shell/small_dialogs.h"
#include "platform/dialogs/messages.h"

// One dialog for each profile. They edit a copy of the segment's profile and of its joint.

// What they have in common: the picture, the flags, the way to the joint.
struct SealProfileDlg : Dialog {
    CEdge_Connect joint;

protected:
    using Dialog::Dialog;

    // The picture is a sample of the kind and doesn't change with the sizes typed in. kind is
    // captured by value because painting happens after this has returned.
    Control drawing(int kind) {
        return picture(1162, 220, 170).onPaint([kind](QPainter& painter, QSize size) {
            paintSealProfile(painter, size, kind);
        });
    }

    // While the band is as high as the board, its height isn't asked for.
    Control sameHeightBox(ControlId id, bool& sameHeight, int heightLabel, int heightEdit) {
        // Kept for onInit() as well, so that the fields are right before the first click. The ids
        // are copied into it, as it outlives this call.
        showHeight = [=, this] {
            for (int control : {heightLabel, heightEdit})
                setVisible(control, !isChecked(id));
        };
        return check(id, "與板厚同高 (&A)", sameHeight).tip("封邊的高度(H)與板厚相同").onChange(showHeight);
    }
    Control directionBox(SealEdge& profile) {
        return check(1014, "反向 (&R)", profile.direction).tip("封邊在板厚方向反向");
    }
    Control centredBox(SealEdge& profile) {
        return check(1031, "居中 (&M)", profile.centred).tip("封邊在板厚方向居中");
    }

    void finish(const char* topic) {
        row(button(1011, "與板的接合方式...", [this] {
            // Changes only this dialog's joint; it reaches the segment when the profile dialog is
            // closed with OK too.
            CSealEdgeConnectDlg dialog;
            dialog.joint = joint;
            if (dialog.exec() == OK)
                joint = dialog.joint;
        }));
        buttons(ok(), cancel(), help(topic));
    }

    void onInit() override {
        if (showHeight)
            showHeight();
    }

    // What brings the height fields in line with the choice made. CSealStyle7Dlg puts its own in
    // here, which disables the field instead of hiding it.
    std::function<void()> showHeight;
};

struct CSealStyle1Dlg : SealProfileDlg {
    SealStyle1 profile;

    CSealStyle1Dlg() : SealProfileDlg(131, "單邊倒圓封邊") {
        // The ids of label and field for H are given twice, in their row and to sameHeightBox(),
        // and have to match.
        columns(drawing(kSealOneRound),
                column(row(label(1165, "H:"), edit(1003, profile.H)), row(label("R:"), edit(1002, profile.R)),
                       sameHeightBox(1013, profile.sameHeight, 1165, 1003), directionBox(profile),
                       centredBox(profile), check(1058, "加裝飾槽 (&L)", profile.groove)));
        finish("CSealStyle1Dlg");
    }
};

struct CSealStyle2Dlg : SealProfileDlg {
    SealStyle2 profile;

    CSealStyle2Dlg() : SealProfileDlg(133, "雙邊倒圓封邊") {
        columns(drawing(kSealTwoRound),
                column(row(label(1165, "H:"), edit(1030, profile.H)),
                       row(label("R1:"), edit(1029, profile.R1)), row(label("R2:"), edit(1032, profile.R2)),
                       sameHeightBox(1013, profile.sameHeight, 1165, 1030), directionBox(profile),
                       centredBox(profile), check(1058, "加裝飾槽 (&L)", profile.groove)));
        finish("CSealStyle2Dlg");
    }

    // Two zeros are refused here because AssertDataValid() would turn them into R1 = H / 2. A
    // single zero is accepted.
    void onOk() override {
        if (!updateData())
            return;
        if (profile.R1 <= 0 && profile.R2 <= 0)
            messageBox("R1,R2不能同時為0!");
        else
            endDialog(OK);
    }
};

struct CSealStyle3Dlg : SealProfileDlg {
    SealStyle3 profile;

    CSealStyle3Dlg() : SealProfileDlg(134, "半圓形封邊") {
        // The radius takes the part of the height here: with the flag set it becomes half the
        // board's thickness, so R is what gets hidden.
        columns(drawing(kSealHalfRound), column(row(label(1059, "R:"), edit(1015, profile.R)),
                                                sameHeightBox(1016, profile.sameHeight, 1059, 1015),
                                                centredBox(profile), directionBox(profile)));
        finish("CSealStyle3Dlg");
    }
};

struct CSealStyle4Dlg : SealProfileDlg {
    SealStyle4 profile;

    CSealStyle4Dlg() : SealProfileDlg(247, "鴨嘴形封邊") {
        columns(drawing(kSealDuckBill),
                column(row(label(1165, "H:"), edit(1034, profile.H)),
                       row(label("R1:"), edit(1033, profile.R1)), row(label("R2:"), edit(1032, profile.R2)),
                       row(label("Ang:"), edit(1035, profile.Ang)),
                       sameHeightBox(1013, profile.sameHeight, 1165, 1034), directionBox(profile),
                       centredBox(profile)));
        finish("CSealStyle4Dlg");
    }
};

struct CSealStyle5Dlg : SealProfileDlg {
    SealStyle5 profile;

    CSealStyle5Dlg() : SealProfileDlg(485, "三角形封邊造型") {
        columns(drawing(kSealTriangle), column(row(label("Ang:"), edit(1227, profile.Ang)),
                                               row(label(1165, "H:"), edit(1226, profile.H)),
                                               sameHeightBox(1013, profile.sameHeight, 1165, 1226),
                                               directionBox(profile), centredBox(profile)));
        finish("CSealStyle5Dlg");
    }
};

struct CSealStyle7Dlg : SealProfileDlg {
    SealStyle7 profile;

    CSealStyle7Dlg() : SealProfileDlg(372, "自定義封邊樣式") {
        // Only the third choice, a given size, lets H be edited.
        const auto sizeChosen = [this] { enable(1133, isChecked(1132)); };
        columns(
            drawing(kSealCustom),
            column(
                group(
                    "大小模式",
                    radio(1056, "與板厚同高", mode).tip("封邊高度(H)與板厚相向").onChange(sizeChosen),
                    radio(1005, "按截面線實際大小", mode)
                        .tip("封邊的大小按所畫封邊截面線的大小")
                        .onChange(sizeChosen),
                    radio(1132, "指定大小", mode).tip("指定封邊的尺寸來確定封邊的大小").onChange(sizeChosen)),
                row(label("封邊高度(H)"), edit(1133, profile.H)),
                row(label("圓弧等分數"), edit(1003, divisions).range(2, 30)),
                check(1014, "上下反向", profile.direction).tip("封邊在板厚方向反向"),
                check(1031, "居中", profile.centred).tip("封邊在板厚方向居中"),
                check(1015, "左右反向", profile.leftRight).tip("封邊在板面方向反向")));
        finish("CSealStyle7Dlg");
        showHeight = sizeChosen;
    }

    // Needs profile to be set already. An unknown sizeMode is shown as a given height. Radio
    // buttons count from 0 and the stored modes from 1, so the buttons have to stand in the order
    // of the modes.
    void load() {
        const bool known =
            profile.sizeMode == SealStyle7::kBoardThickness || profile.sizeMode == SealStyle7::kAsDrawn;
        mode = (known ? profile.sizeMode : SealStyle7::kGivenHeight) - 1;
        divisions = int(profile.arcDivisions);
    }

    // updateData() fills mode and divisions, which aren't part of the profile, so they are carried
    // over before closing.
    void onOk() override {
        if (!updateData())
            return;
        profile.sizeMode = mode + 1;
        profile.arcDivisions = unsigned(divisions);
        endDialog(OK);
    }

private:
    int mode = 0; // the radio button, from 0
    int divisions = 4;
};

namespace {

template <class Dlg, class Profile> bool edit(Profile& profile, CEdge_Connect& joint) {
    Dlg dialog;
    dialog.profile = profile;
    dialog.joint = joint;
    // Only CSealStyle7Dlg has a load(). It must stay public: a private one would fail this test
    // and be skipped without an error.
    if constexpr (requires { dialog.load(); })
        dialog.load();
    if (dialog.exec() != Dialog::OK)
        return false;
    profile = dialog.profile;
    joint = dialog.joint;
    return true;
}

// A strip has only its thickness, and is always glued on.
bool editStrip(SealStyle6& strip, CEdge_Connect& joint) {
    // A copy, so that cancelling or a thickness of zero or less leaves the strip as it was.
    double thickness = strip.width;
    if (!askNumber("封邊線條的厚度", "厚度", thickness, 1) || thickness <= 0)
        return false;
    strip.width = thickness;
    // Replaces a joint left from another profile, since the joint dialog can't be reached from
    // here.
    joint.type = CEdge_Connect::kGlued;
    return true;
}

} // namespace

// Segments count from 1, so 0 and anything past the last are refused. True means that sizes and
// joint were taken over; the kind itself isn't stored here.
bool EditSealProfile(int kind, int segment, SealEdge_Data& data) {
    if (segment < 1 || segment > int(data.segments.size()))
        return false;
    // Bound by reference, so edit() writes straight into data.
    auto& [from, to, unused, styles, joint] = data.segments[segment - 1];
    switch (kind) {
    case kSealOneRound:
        return edit<CSealStyle1Dlg>(styles.style1, joint);
    case kSealTwoRound:
        return edit<CSealStyle2Dlg>(styles.style2, joint);
    case kSealHalfRound:
        return edit<CSealStyle3Dlg>(styles.style3, joint);
    case kSealDuckBill:
        return edit<CSealStyle4Dlg>(styles.style4, joint);
    case kSealTriangle:
        return edit<CSealStyle5Dlg>(styles.style5, joint);
    case kSealStrip:
        return editStrip(styles.style6, joint);
    case kSealCustom:
        return edit<CSealStyle7Dlg>(styles.style7, joint);
    default:
        return false;
    }
}
