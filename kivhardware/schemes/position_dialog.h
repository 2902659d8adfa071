#pragma once

#include "kivhardware/schemes/label_box.h"
#include "kivhardware/schemes/scheme.h"
#include "platform/dialogs/dialog.h"

// One fitting of a scheme.
class CBiasDefSchemeDlg : public Dialog {
public:
    // A new one takes the items and the offset that the scheme already has.
    explicit CBiasDefSchemeDlg(const CDiposeScheme& scheme);
    CBiasDefSchemeDlg(const CDiposeScheme& scheme, const CHardwarePos& modified);

    void onInit() override;
    void onOk() override;

    CHardwarePos position;

private:
    CBiasDefSchemeDlg();
    void showKind();
    void showAdjustable();

    HwLabelBox* const eccentrics = new HwLabelBox(FittingKind::Eccentric);
    HwLabelBox* const dowels = new HwLabelBox(FittingKind::Dowel);
    bool eccentricFixed = false, dowelFixed = false;
    int kindButton = 0;
    double dowelOffset = CHardwarePos::kUsualOffset;
    bool offsetAsked = false;
};
