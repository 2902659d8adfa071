#pragma once

#include "kivadd/shell/hw_label.h"
#include "kivadd/shell/settings_store.h"
#include "kivedit/carcass/doors/frame_door_data.h"
#include "kivedit/export.h"
#include "platform/dialogs/dialog.h"

class HwLabelBox;

// The fittings that would join the pieces of a frame. They are remembered, but no door gets any.
struct FrameFittings {
    bool wanted = true;
    tagHwLabel item;
    double L1 = 9, L2 = 32;
    bool rodInMiddle = true;
    double rodLength = 20;
};

// How the user likes his frame doors: a design without size and place.
struct FrameDoorStyle {
    FrameDoorData design{
        .widths = {60, 60, 60, 60}, .rails = {}, .glass = {.thickness = 6, .grooveOffset = 3}};
    FrameFittings fittings;

    static FrameDoorStyle stored();
    Remembered remembered();
};

// OK makes its values the stored style.
class CRotDoorStyle3Dlg : public Dialog {
public:
    CRotDoorStyle3Dlg();
    void onOk() override;

    const FrameDoorData& design() const { return style.design; }

private:
    void editGlass();
    void editCrossRails();
    void editFittings();

    FrameDoorStyle style = FrameDoorStyle::stored();
    int joint = int(style.design.joint);
};

class KIVEDIT_API CFrameDoorHwDlg : public Dialog {
public:
    CFrameDoorHwDlg(const FrameFittings& proposed, FrameJoint joint);
    void onInit() override;
    void onOk() override;

    FrameFittings fittings;

private:
    void enableControls();

    const FrameJoint joint;
    HwLabelBox* const items;
};
