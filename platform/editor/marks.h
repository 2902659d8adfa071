#pragma once

// Puts out all lights and temporary vectors, as those that a check or a search has left.
void putOutMarks();
