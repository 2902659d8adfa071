#pragma once

// Puts out all lights, as those that a check or a search has left.
void putOutLights();
// And the temporary vectors.
void putOutMarks();
