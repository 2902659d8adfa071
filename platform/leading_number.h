#pragma once

#include <QString>

// The number that a text begins with; 0 when it begins with none.
double leadingNumber(const QString& text);
int leadingInteger(const QString& text);

// With so many decimals, as the hand-off files have always had it: an exact half goes to the even digit.
QString fixedText(double value, int decimals);
