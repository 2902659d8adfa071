#pragma once

#include <QtCore/qglobal.h>

// Marks what the core module offers to the other modules.
#ifdef BUILDING_kivadd
#define KIVADD_API Q_DECL_EXPORT
#else
#define KIVADD_API Q_DECL_IMPORT
#endif
