#pragma once

#include <QtCore/qglobal.h>

// Marks what the kitchen module offers; no other module needs it, but the tests do.
#define KIVCABINET_API Q_DECL_EXPORT
