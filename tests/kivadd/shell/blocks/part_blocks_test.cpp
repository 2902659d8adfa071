/*
 * Tests how a part becomes a block reference and how entities are got out of it again.
 * InsertBlockToModelSpace builds a block from new entities, texts and copies of entities already
 * in the drawing, then places a reference to it. kiv_RetrieveBlock lists what the block holds, and
 * kiv_ARX_ExtractEntity copies one entity of it back into the drawing.
 */
#include "kivadd/model/furniture_part.h"
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/blocks/part_blocks.h"
#include "platform/drawing/curve_entities.h"
#include "platform/drawing/database.h"

#include <gmock/gmock.h>

namespace {

EntityList oneLine() {
    EntityList entities;
    entities.push_back(std::make_unique<AcDbLine>(AcGePoint3d{0, 0, 0}, AcGePoint3d{10, 0, 0}));
    return entities;
}

// Class names in the order of the ids, so that a single comparison checks both the kinds and their
// order.
QStringList kinds(const AcDbObjectIdArray& ids) {
    QStringList names;
    for (AcDbObjectId id : ids)
        names << AcDbObjectPointer<AcDbEntity>(id)->className();
    return names;
}

} // namespace

TEST(PartBlocks, ReferenceShowsEntitiesTextsAndCopies) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    AcDbObjectId outside =
        drawing.append(std::make_unique<AcDbCircle>(AcGePoint3d{5, 5, 0}, AcGeVector3d::kZAxis, 2));
    EntityList entities = oneLine();
    // The three differ on purpose: only the first has a text and a rotation, and the second is the
    // one expected to hang from its position instead of standing on it.
    const std::vector<tagattdefdata> texts{{"NAME", "name?", "側板", {1, 2, 0}, 3, 0.5},
                                           {"CODE", "", "", {1, 3, 0}, 3, 0},
                                           {"SIZE", "", "", {1, 4, 0}, 3, 0}};
    AcDbObjectId id;
    ASSERT_TRUE(InsertBlockToModelSpace(entities, {outside}, texts, id));
    // The new entities are moved into the block, which empties the list, whereas the circle from
    // the drawing is only copied and stays where it was.
    EXPECT_TRUE(entities.empty());
    EXPECT_FALSE(outside.isErased());

    AcDbObjectIdArray inside = kiv_RetrieveBlock(id);
    EXPECT_EQ(kinds(inside).join(' '), "AcDbLine AcDbAttributeDefinition AcDbAttributeDefinition "
                                       "AcDbAttributeDefinition AcDbCircle");
    AcDbObjectPointer<AcDbBlockReference> reference(id, AcDb::kForWrite);
    ASSERT_TRUE(reference);
    // The block's own id gives the same list as the reference.
    EXPECT_EQ(kiv_RetrieveBlock(reference->block), inside);
    ASSERT_EQ(reference->attributes.size(), 3u);
    for (int i = 0; i < 3; i++) {
        const AcDbAttribute& text = reference->attributes[i];
        EXPECT_EQ(text.tag, texts[i].tag);
        EXPECT_EQ(text.alignmentPoint, texts[i].position);
        EXPECT_EQ(text.horizontalMode, AcDb::kTextCenter);
        EXPECT_EQ(text.verticalMode, i == 1 ? AcDb::kTextTop : AcDb::kTextBase);
        EXPECT_EQ(text.colorIndex(), 3);
    }
    EXPECT_EQ(reference->attributes[0].textString, "側板");
    EXPECT_EQ(reference->attributes[0].rotation, 0.5);

    // Index 0 is the line, so 2 and 3 are the definitions of CODE and SIZE. A constant definition
    // yields no attribute and an invisible one yields a hidden attribute, so two of three come
    // back once the old ones are deleted.
    AcDbObjectPointer<AcDbAttributeDefinition>(inside[2], AcDb::kForWrite)->constant = true;
    AcDbObjectPointer<AcDbAttributeDefinition>(inside[3], AcDb::kForWrite)->invisible = true;
    DeleteBlockRefAttributes(*reference);
    AppendBlockAttributes(reference->block, *reference);
    ASSERT_EQ(reference->attributes.size(), 2u);
    EXPECT_FALSE(reference->attributes[0].invisible);
    EXPECT_TRUE(reference->attributes[1].invisible);
}

TEST(PartBlocks, NothingToShowMakesNoBlock) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    AcDbObjectId line = drawing.append(std::make_unique<AcDbLine>()), id;
    // Counted after the line was added, so that any difference comes from the call itself.
    size_t blocks = drawing.blocks().size(), entities = drawing.entities().size();
    EntityList none;
    // An entity to copy and a text are not enough: without new entities the call fails, leaves the
    // id null and adds neither a block nor a reference.
    EXPECT_FALSE(InsertBlockToModelSpace(none, {line}, {tagattdefdata{}}, id));
    EXPECT_TRUE(id.isNull());
    EXPECT_EQ(drawing.blocks().size(), blocks);
    EXPECT_EQ(drawing.entities().size(), entities);
}

TEST(PartBlocks, EntitiesAreCopiedOutOfAReference) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    EntityList entities = oneLine();
    AcDbObjectId id;
    ASSERT_TRUE(InsertBlockToModelSpace(entities, {}, {}, id));
    AcDbObjectPointer<AcDbBlockReference>(id, AcDb::kForWrite)
        ->transformBy(AcGeMatrix3d::translation({0, 100, 0}));

    // The flag decides whether the copy is placed as the reference shows it. The reference was
    // moved by 100 in Y, so the line ends at 10,100 with true and at 10,0, as stored in the block,
    // with false.
    AcDbObjectPointer<AcDbLine> seen(kiv_ARX_ExtractEntity(id, 0, true)),
        stored(kiv_ARX_ExtractEntity(id, 0, false));
    ASSERT_TRUE(seen && stored);
    EXPECT_EQ(seen->endPoint, AcGePoint3d(10, 100, 0));
    EXPECT_EQ(stored->endPoint, AcGePoint3d(10, 0, 0));

    // The block holds one entity, so 0 is the only valid index; 1 and -1 give a null id.
    EXPECT_TRUE(kiv_ARX_ExtractEntity(id, 1, true).isNull());
    EXPECT_TRUE(kiv_ARX_ExtractEntity(id, -1, true).isNull());
    // An entity that is no reference has nothing to extract or list, and neither has a null id.
    AcDbObjectId line = drawing.append(std::make_unique<AcDbLine>());
    EXPECT_TRUE(kiv_ARX_ExtractEntity(line, 0, true).isNull());
    EXPECT_TRUE(kiv_RetrieveBlock(line).empty());
    EXPECT_TRUE(kiv_RetrieveBlock({}).empty());
}
