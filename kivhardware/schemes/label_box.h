#pragma once

#include "kivhardware/export.h"
#include "kivhardware/model/joint_layout.h"
#include "widgets/column_combo_box.h"

// Offers items of the catalogue. A row is always chosen: without items, a blank one.
class KIVHARDWARE_API HwLabelBox : public CJComboBox {
public:
    explicit HwLabelBox(std::vector<tagHwLabel> offered);
    explicit HwLabelBox(FittingKind kind); // all eccentrics, or all dowels

    void choose(const tagHwLabel& label); // the first item, if this one isn't in the catalogue
    const tagHwLabel& chosen() const;
    void offer(bool on) { setEnabled(on && hasItems); }

private:
    std::vector<tagHwLabel> items;
    bool hasItems = false;
};
