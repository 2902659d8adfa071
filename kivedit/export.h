#pragma once

#include <QtCore/qglobal.h>

// Marks what the editing module offers to the other modules.
#define KIVEDIT_API Q_DECL_EXPORT
