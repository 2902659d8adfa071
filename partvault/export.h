#pragma once

#include <QtCore/qglobal.h>

// Marks what the hardware catalogue offers to the other modules.
#define PARTVAULT_API Q_DECL_EXPORT
