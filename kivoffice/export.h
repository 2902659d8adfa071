#pragma once

#include <QtCore/qglobal.h>

// Marks what the office module offers to the other modules.
#define KIVOFFICE_API Q_DECL_EXPORT
