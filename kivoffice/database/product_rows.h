#pragma once

// Between products and the rows of their table. A column that the table lacks is neither read nor written.

#include "kivadd/material/material_records.h"
#include "platform/sql/record_set.h"

std::vector<QuotationData> productsIn(const CDBRecordset& rows);

// All but number and origin, which a product keeps. `table` is any result that has the table's columns.
SqlRow rowOfProduct(const QuotationData& product, const CDBRecordset& table);
