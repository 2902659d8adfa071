#pragma once

#include "kivhardware/model/hardware.h"

#include <functional>

// The whole of a command that the catalogue's manager starts: places the installed item as one undo step,
// then goes back to the manager if the user wants that. Typed, the command takes the item of its kind that
// was installed last, or else the first of the catalogue.
void placeInstalledItem(HardWare&& kind, const std::function<void(const tagHwLabel& item)>& place);
