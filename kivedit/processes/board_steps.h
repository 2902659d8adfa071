#pragma once

#include "kivedit/processes/schemes.h"

class FurnitureBoard;

// The lines of the process sheet for `count` equal boards, which have this number on it. Their fields are
// number, name, code, step, size, quantity, material, requirement and an empty one.
QStringList standardStepLines(FurnitureBoard& board, int number, int count);
QStringList schemeStepLines(FurnitureBoard& board, int number, int count,
                            const std::vector<tagOneProcData>& steps);
