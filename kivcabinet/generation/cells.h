#pragma once

#include "kivcabinet/generation/generation.h"

// Builds the cells where their frames and elevations say. One that can't be built is left out.
void GenerateCells(KitchenCabinet& run, const CellOptions& options);
