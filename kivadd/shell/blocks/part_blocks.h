#pragma once

// Every part is shown by one reference at the origin to an anonymous block that is made anew on each
// rebuild. These operations make the block and keep the reference's attributes in step with it.

#include "kivadd/export.h"
#include "platform/drawing/entity.h"

class AcDbBlockReference;

// Text that a part's block shows and that stays editable on the reference.
struct KIVADD_API tagattdefdata {
    QString tag;
    QString prompt;
    QString text;
    AcGePoint3d position;
    double height = 0;
    double rotation = 0; // radians
};

// The block gets the new entities, then the attribute definitions, then copies of `cloneIds`. Without an
// entity there is no block. `entities` is empty afterwards.
KIVADD_API bool MakeAnonymousBlock(EntityList& entities, const AcDbObjectIdArray& cloneIds,
                                   const std::vector<tagattdefdata>& attributes, AcDbObjectId& block);

// One attribute for each attribute definition of the block that isn't constant.
KIVADD_API void AppendBlockAttributes(AcDbObjectId block, AcDbBlockReference& reference);
KIVADD_API void DeleteBlockRefAttributes(AcDbBlockReference& reference);

// For other modules; nothing here calls these.

// As MakeAnonymousBlock, with a new reference to the block in model space.
KIVADD_API bool InsertBlockToModelSpace(EntityList& entities, const AcDbObjectIdArray& cloneIds,
                                        const std::vector<tagattdefdata>& attributes,
                                        AcDbObjectId& reference);
