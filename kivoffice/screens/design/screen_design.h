#pragma once

class FoldScreenBase;

// Shows the design dialog on a screen's segments and sizes. True when the screen took the result; it is not
// rebuilt. Cancel, and a screen without segments, leave everything as it is.

// A run along a centre line.
bool designRun(FoldScreenBase& screen, int& stripFlag);
// Single units. The designer sees each wider than it is stored, by the allowance on both sides.
bool designUnits(FoldScreenBase& screen, double& sideAllow);
