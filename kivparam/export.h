#pragma once

#include <QtCore/qglobal.h>

// Marks what the parametric module offers to the other modules.
#define KIVPARAM_API Q_DECL_EXPORT
