#pragma once

#include "platform/drawing/ids.h"

// Draws the holes that fittings make in the boards, as lines that go with their board.
void ShowBoardHoles(const AcDbObjectIdArray& boards);
