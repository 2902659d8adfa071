#pragma once

#include <QtCore/qglobal.h>

// Marks what the fitting module offers to the other modules.
#define KIVHARDWARE_API Q_DECL_EXPORT
