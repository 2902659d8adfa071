#pragma once

#include "platform/geometry/points.h"

#include <QString>

// Numbers and points as they are typed: 18.5 and 10,0 or 10,0,2.5. False for everything else.
bool numberFromText(const QString& text, double& number);
bool pointFromText(const QString& text, AcGePoint3d& point);

// The same as they are shown: at most six decimals, no trailing zeros.
QString numberText(double value);
QString pointText(const AcGePoint3d& point);
