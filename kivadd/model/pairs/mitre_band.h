#pragma once

#include "kivadd/export.h"

class Board;

// A slanted end of a rectangular board is a triangular band. Its angle is that between the cut and the
// thickness, in radians, below zero when the side of face 5 is the longer one.

// The band can't be nearer than one degree to square, nor to flat.
enum class EndShape { Square, Mitred, TooFlat };
KIVADD_API EndShape endShape(double angle);

// The edge (1 to 4) gets a band that fills the mitre, or none, nor its material, when it is square. Its
// neighbours keep theirs.
KIVADD_API void bandMitre(Board& board, int edge, double angle);

// Whether two boards were joined with a mitre.
KIVADD_API bool areMitred(const Board& a, const Board& b);
