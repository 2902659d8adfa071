#include "kivadd/boardshape/board_pairs.h"
#include "kivadd/commands.h"

void commands::AngAdjust() {}
void commands::AngDisplay() {}
