/*
 * Builds an anonymous block from a part's entities and gives references to it the attributes that
 * match its definitions. MakeAnonymousBlock fills the block record. InsertBlockToModelSpace calls
 * it first, then adds the attributes to a new reference, and hands that reference to the drawing
 * last, because the append takes the pointer over. AppendBlockAttributes reads the definitions
 * back from the record, so they must be in the block before it runs. It adds to the reference's
 * list without emptying it; DeleteBlockRefAttributes does the emptying.
 */
#include "kivadd/shell/blocks/part_blocks.h"

#include "kivadd/shell/drawing/layers.h"
#include "platform/drawing/database.h"

namespace {

constexpr int kAttributeColour = 3;
constexpr int kAttributeLength = 25;

// The texts stand below each other; the second one hangs from its point.
std::unique_ptr<AcDbAttributeDefinition> makeDefinition(const tagattdefdata& data, bool hanging) {
    auto definition = std::make_unique<AcDbAttributeDefinition>();
    // Centred text is placed by its alignment point, so both points get the same value.
    definition->position = definition->alignmentPoint = data.position;
    definition->height = data.height;
    definition->rotation = data.rotation;
    definition->prompt = data.prompt;
    definition->textString = data.text;
    definition->tag = data.tag;
    definition->horizontalMode = AcDb::kTextCenter;
    definition->verticalMode = hanging ? AcDb::kTextTop : AcDb::kTextBase;
    definition->fieldLength = kAttributeLength;
    definition->setColorIndex(kAttributeColour);
    kiv_SetObjLayer(definition.get(), "2d", false);
    return definition;
}

// The reference's attribute takes its values over from the definition one by one. Both points are
// shifted by `move`, from block coordinates to where the reference stands; height and rotation
// come over unchanged.
AcDbAttribute makeAttribute(const AcDbAttributeDefinition& definition, const AcGeVector3d& move) {
    AcDbAttribute attribute;
    attribute.setPropertiesFrom(definition);
    attribute.invisible = definition.invisible;
    attribute.horizontalMode = definition.horizontalMode;
    attribute.verticalMode = definition.verticalMode;
    attribute.position = definition.position + move;
    attribute.alignmentPoint = definition.alignmentPoint + move;
    attribute.height = definition.height;
    attribute.rotation = definition.rotation;
    attribute.tag = definition.tag;
    attribute.fieldLength = definition.fieldLength;
    attribute.textString = definition.textString;
    return attribute;
}

} // namespace

bool MakeAnonymousBlock(EntityList& entities, const AcDbObjectIdArray& cloneIds,
                        const std::vector<tagattdefdata>& attributes, AcDbObjectId& block) {
    // Checked before addBlock, so that a call without entities leaves neither an empty block in
    // the drawing nor a changed `block`.
    if (entities.empty())
        return false;
    AcDbDatabase& drawing = AcDbDatabase::working();
    // "*U" asks the drawing for an unnamed block and lets it complete the name itself.
    block = drawing.addBlock("*U");
    AcDbObjectPointer<AcDbBlockTableRecord> record(block, AcDb::kForWrite);
    if (!record)
        return false;
    for (std::unique_ptr<AcDbEntity>& entity : entities)
        record->append(std::move(entity));
    // After the moves the list still holds null pointers; clearing it keeps the caller from
    // meeting them.
    entities.clear();
    for (size_t i = 0; i < attributes.size(); i++)
        record->append(makeDefinition(attributes[i], i == 1));
    drawing.deepClone(cloneIds, block);
    return true;
}

bool InsertBlockToModelSpace(EntityList& entities, const AcDbObjectIdArray& cloneIds,
                             const std::vector<tagattdefdata>& attributes, AcDbObjectId& reference) {
    AcDbObjectId block;
    if (!MakeAnonymousBlock(entities, cloneIds, attributes, block))
        return false;
    auto insert = std::make_unique<AcDbBlockReference>(block);
    AppendBlockAttributes(block, *insert);
    reference = AcDbDatabase::working().append(std::move(insert));
    return true;
}

void AppendBlockAttributes(AcDbObjectId block, AcDbBlockReference& reference) {
    AcDbObjectPointer<AcDbBlockTableRecord> record(block);
    if (!record)
        return;
    for (AcDbObjectId id : record->entities()) {
        AcDbObjectPointer<AcDbAttributeDefinition> definition(id);
        // The pointer is empty for the block's ordinary entities, which are passed over. A
        // constant definition shows its text through the block itself and needs no attribute.
        // Subtracting the origin turns the reference's position into the vector that makeAttribute
        // expects.
        if (definition && !definition->constant)
            reference.attributes.push_back(makeAttribute(*definition, reference.position - AcGePoint3d{}));
    }
}

void DeleteBlockRefAttributes(AcDbBlockReference& reference) { reference.attributes.clear(); }
