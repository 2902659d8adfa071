#pragma once

#include "kivparam/units/param_unit.h"

// The six pages on which a board of a unit is designed. `place` is where it stands among the unit's boards,
// or will: it can be based only on those before it. Parameters that the user adds on the way join the unit's.
// False leaves board and unit as they were.
bool runBoardWizard(Param_Board& board, Param_Unit& unit, int place);
