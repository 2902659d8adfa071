#pragma once

#include "kivhardware/schemes/joint_layout.h"
#include "widgets/column_combo_box.h"

// Offers the catalogue's eccentrics or dowels. A row is always chosen: without items, a blank one.
class HwLabelBox : public CJComboBox {
public:
    explicit HwLabelBox(FittingKind kind);

    void choose(const tagHwLabel& label); // the first item, if this one isn't in the catalogue
    tagHwLabel chosen() const;
    void offer(bool on) { setEnabled(on && hasItems); }

private:
    bool hasItems = false;
};
