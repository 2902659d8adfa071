#pragma once

#include <QtCore/qglobal.h>

// Marks what the core module offers to the other modules.
#define KIVADD_API Q_DECL_EXPORT
