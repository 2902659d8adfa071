#pragma once

#include "kivoffice/products/placed_products.h"

// Adds the items of the screens among the entities, priced by the piece or by area as the user chooses. A
// screen that lacks a product is marked and asked for; false, and no items, when the user gives none.
KIVOFFICE_API bool GetFoldScreensQuotation(const AcDbObjectIdArray& entities,
                                           std::vector<tagUnionQuoData>& items);
