#pragma once

#include "kivadd/shell/hw_label.h"
#include "kivhardware/model/row_rule.h"

#include <vector>

enum class FittingKind { Eccentric = 1, Dowel = 2 }; // the numbers stand in the file of schemes

struct LayoutRow {
    FittingKind kind = FittingKind::Eccentric;
    double increment = 0; // from the fitting before; for the first, from the start of the joint
    double offset = 0;    // of a dowel's axis from the chosen face, unless an eccentric says where it lies
    RowRule rule;
};

// The eccentrics and dowels of one joint, in their order along it.
struct JointLayout {
    std::vector<LayoutRow> rows;
    tagHwLabel eccentric, dowel;
};
