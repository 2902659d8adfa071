#pragma once

#include "kivadd/model/hand_off.h"
#include "kivcabinet/model/project_runs.h"

// Asks for the terms, which the set keeps, and quotes the runs: their cells by unit or by length, their
// worktop, and the library drawings that stand within their footprints.
void MakeCabinetQuotation(KitchenCabinetSet& set, const RunPlaces& runs);

extern const HandOff kCabinetQuotation;
