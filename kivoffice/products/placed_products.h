#pragma once

#include "kivadd/material/material_records.h"
#include "kivoffice/export.h"
#include "platform/drawing/ids.h"

// Which product of the database a placed library drawing stands for. A drawing that has just one product
// stands for that; otherwise the user chooses, and the reference keeps the product's number.

// An item of a quotation.
struct tagUnionQuoData {
    QuotationData product;
    int quantity = 0;
};

inline constexpr char kProductNumberApp[] = "DWG_QUOTATION_DATA";

KIVOFFICE_API void kiv_WriteQuoXdata(AcDbObjectId entity, int number);

// Equal products become one item, with the record of the first.
KIVOFFICE_API std::vector<tagUnionQuoData> UnionQuotationData(const std::vector<QuotationData>& products);

// The items of the library drawings among the entities. One whose product isn't known is marked and asked
// for; false, and no items, when the user gives none.
KIVOFFICE_API bool kiv_GetAllFittingsQuotation1(const AcDbObjectIdArray& entities,
                                                std::vector<tagUnionQuoData>& items);

// Furniture in a block isn't quoted before that is taken apart. A line tells how many blocks show some.
KIVOFFICE_API void tellOfFurnitureInBlocks(size_t blocks);

// Lets the user choose the product of a library drawing, and copy the choice to others of its kind.
void EditProductQuotation(AcDbObjectId entity);

// For other modules; nothing here calls these.

KIVOFFICE_API bool kiv_ReadQuoXdata(AcDbObjectId entity, int& number);

// For entities whose drawing the caller names. Where the product isn't known, the user may leave the entity
// out of the quotation: only then is `quoted` set.
KIVOFFICE_API bool kiv_GetCabinetDwgQuoData(const QString& drawing, AcDbObjectId entity,
                                            QuotationData& product, bool& quoted);
KIVOFFICE_API void kiv_ModifyCabinetQuoData(const QString& drawing, AcDbObjectId entity);
