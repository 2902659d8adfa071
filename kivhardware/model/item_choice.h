#pragma once

// Items of the catalogue in dialogs.

#include "kivadd/shell/hw_label.h"
#include "kivhardware/export.h"

#include <vector>

class CJComboBox;

// Blanks around the texts and capitals don't count.
KIVHARDWARE_API bool sameHwLabel(const tagHwLabel& a, const tagHwLabel& b);

// In a box whose three columns are name, code and specification: the first row of that item, or -1.
KIVHARDWARE_API int FindHwLabelInCombo(const CJComboBox& box, const tagHwLabel& label);

// Lets the user pick one of the items; `label` is the proposal and the answer. False on cancel.
bool chooseHwItem(const std::vector<tagHwLabel>& items, tagHwLabel& label);
