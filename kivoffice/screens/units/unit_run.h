#pragma once

#include <QString>

// Lets the user pick a run point by point and design its screens together, and makes a part of each, with
// columns between them.
void DesignSingleUnitScreens(const QString& style);
