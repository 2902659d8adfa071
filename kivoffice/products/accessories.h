#pragma once

// Further products that go with a product. "Quo_Asse.dat" holds them, one a line, each with a copy of its
// product: later changes in the database don't reach them.

#include "kivadd/material/material_records.h"
#include "kivoffice/export.h"

#include <vector>

struct tagQuoAsseData {
    static constexpr int kLongestSize = 20;

    int quantity = 1;
    QString width, depth, height;
    QuotationData product;
};

KIVOFFICE_API void kiv_GetQuoAsseDataFromFileById(int number, std::vector<tagQuoAsseData>& accessories);

// The product's lines come last then; what another window has made of them since the start stays. Says so
// when the file can't be read or written, and leaves it alone.
KIVOFFICE_API bool replaceAccessories(int number, const std::vector<tagQuoAsseData>& accessories,
                                      const std::vector<tagQuoAsseData>& atStart);
