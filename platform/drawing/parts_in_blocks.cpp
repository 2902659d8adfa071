#include "platform/drawing/parts_in_blocks.h"

#include "platform/drawing/blocks.h"
#include "platform/drawing/part_hooks.h"

bool PartsInBlocks::isIn(AcDbObjectId entity) {
    const AcDbObjectPointer<AcDbBlockReference> reference(entity);
    if (!reference || reference->hasXData(partHooks().application) || counts(entity))
        return false;
    const auto [known, isNew] = blocks.try_emplace(reference->block, false);
    if (isNew) {
        const AcDbObjectIdArray shown = AcDbObjectPointer<AcDbBlockTableRecord>(known->first)->entities();
        blocks[reference->block] =
            std::ranges::any_of(shown, [this](AcDbObjectId part) { return counts(part) || isIn(part); });
    }
    return blocks[reference->block];
}

int PartsInBlocks::countBlocks(const AcDbObjectIdArray& entities) {
    return int(std::ranges::count_if(entities, [this](AcDbObjectId id) { return isIn(id); }));
}
