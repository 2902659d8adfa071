/*
 * Finds the entities of a block, directly or through a reference to it, and hands them out as
 * copies in the drawing or as curves in memory. The other lookups build on kiv_RetrieveBlock,
 * whose empty list for a wrong id makes them return null or nothing.
 */
#include "kivadd/shell/blocks/block_entities.h"

#include "kivadd/shell/drawing/entity_helpers.h"
#include "platform/drawing/database.h"

AcDbObjectIdArray kiv_RetrieveBlock(AcDbObjectId blockOrReference) {
    AcDbObjectPointer<AcDbBlockReference> reference(blockOrReference);
    AcDbObjectPointer<AcDbBlockTableRecord> block(reference ? reference->block : blockOrReference);
    return block ? block->entities() : AcDbObjectIdArray();
}

AcDbObjectId kiv_ARX_CloneEntity(AcDbObjectId entity, const AcGeMatrix3d& matrix) {
    return AcDbDatabase::working().cloneWithMatrix(entity, matrix);
}

AcDbObjectId kiv_ARX_ExtractEntity(AcDbObjectId reference, int index, bool transform) {
    AcDbObjectPointer<AcDbBlockReference> insert(reference);
    if (!insert)
        return {};
    AcDbObjectIdArray entities = kiv_RetrieveBlock(insert->block);
    if (index < 0 || index >= int(entities.size()))
        return {};
    return kiv_ARX_CloneEntity(entities[index], transform ? insert->blockTransform() : AcGeMatrix3d());
}

std::optional<Curve> lineAsDrawn(AcDbObjectId part, int place) {
    const AcDbObjectIdArray entities = kiv_RetrieveBlock(part);
    // Of 5 entities, place 1 is index 4, the last, and place 5 is index 0. Place 6 gives -1 and
    // place 0 would give 5, past the end, so both are refused below.
    const int index = int(entities.size()) - place;
    return place > 0 && index >= 0 ? curveOf(entities[index]) : std::nullopt;
}

std::optional<Curve> keptLine(AcDbObjectId part, int place) {
    std::optional<Curve> line = lineAsDrawn(part, place);
    const double scale = kiv_GetBlockTransformMatrix(part).scale();
    // The size of the reference is applied, not its position or direction.
    if (line && std::abs(scale - 1) > AcGeTol{}.equalVector)
        line->transformBy(AcGeMatrix3d::scaling(scale));
    return line;
}
