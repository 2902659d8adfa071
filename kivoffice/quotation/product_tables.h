#pragma once

#include <QStringList>

// Draws the items of the furniture list, one table for each area, side by side in the current coordinate
// system. Asks for the sizes and for the first table's upper left corner.
void OutputProductTable(const QStringList& furnList);
