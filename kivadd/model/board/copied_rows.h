#pragma once

#include "kivadd/model/attribute_rows.h"

// Gives a part what the rows of another one show; it isn't rebuilt. False when it takes none of them.
bool copyRowsTo(FurniturePart& part, const std::vector<AttributeRow>& rows);
