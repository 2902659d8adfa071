#pragma once

#include "platform/dialogs/dialog.h"

// The help button of the kitchen dialogs, which has a number of its own.
Control kitchenHelp(Dialog& dialog, const QString& topic);
