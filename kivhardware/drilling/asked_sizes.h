#pragma once

// For the commands that ask for their sizes at the command line. Each is false on cancel.

#include "platform/geometry/points.h"

#include <QString>

#include <vector>

// The value is offered, and taken by Enter. One outside the bounds is refused and asked again.
bool askSize(const QString& what, double& value, double lowest, double highest);
bool askCount(const QString& what, int& count, int highest);

// Places along an edge: two are offered, `margin` from its ends; more may follow until Enter.
bool askDistances(const QString& what, double length, double margin, std::vector<double>& distances);

// Shows from which end the distances count, until the command ends. The head opens towards `side`.
void showMeasuringArrow(const AcGePoint3d& from, const AcGePoint3d& to, const AcGeVector3d& side);
