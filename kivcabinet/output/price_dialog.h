#pragma once

#include "kivcabinet/model/kitchen.h"

// Asks for the pricing scheme, the worktop and the prices of a metre. A cancel leaves the set alone.
bool askForQuotationTerms(KitchenCabinetSet& set);
