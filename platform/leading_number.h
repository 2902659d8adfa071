#pragma once

#include <QString>

// The number that a text begins with; 0 when it begins with none.
double leadingNumber(const QString& text);
int leadingInteger(const QString& text);
