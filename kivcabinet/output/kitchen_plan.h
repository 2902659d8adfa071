#pragma once

#include "kivcabinet/model/kitchen.h"

// The plan of a project, from its records alone: one block of lines, which the user drags to its place by the
// first point of the first run. A cancel leaves nothing of it.
void DrawKitchenPlan(const KitchenCabinetSet& set, const QString& project);
