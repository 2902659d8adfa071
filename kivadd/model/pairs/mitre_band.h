#pragma once

#include "kivadd/export.h"

class Board;

// A slanted end of a rectangular board is a triangular band. Its angle is that between the cut and the
// thickness, in radians, below zero when the side of face 5 is the longer one.

// The band can't be nearer than one degree to square, nor to flat.
enum class EndShape { Square, Mitred, TooFlat };
KIVADD_API EndShape endShape(double angle);

// The edge (1 to 4) gets a band that fills the mitre. When it is square it has none: a profile goes with its
// material, plain tape stays. Its neighbours keep theirs.
KIVADD_API void bandMitre(Board& board, int edge, double angle);
