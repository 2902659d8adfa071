/*
 * Handles a unit that has two ids: `id` is the group, `keyEntity` the member with the data.
 * FurniturePart works on `id` alone, so the methods here swap the two or go to the key entity
 * directly.
 */
#include "kivadd/model/furniture_unit.h"

#include "kivadd/model/motion.h"
#include "kivadd/shell/drawing/layers.h"
#include "platform/drawing/groups.h"
#include "platform/drawing/text_entities.h"

bool FurnitureUnit::ReadGroup(AcDbObjectId groupId, XDataReader& rest, AcDbObjectIdArray& members) {
    const AcDbObjectPointer<AcDbGroup> group(groupId);
    members = group ? group->entities() : AcDbObjectIdArray();
    keyEntity = members.empty() ? AcDbObjectId() : members.front();
    const bool read = FurniturePart::FromObjectId(keyEntity, rest);
    // FromObjectId has put the key entity here. Of a group A, B, C, A becomes the key entity and B
    // and C stay in `members`.
    id = groupId;
    if (read)
        members.erase(members.begin());
    return read;
}

void FurnitureUnit::PrepareKeyPoint(const AcGePoint3d& at) {
    auto point = std::make_unique<AcDbPoint>(at);
    kiv_SetObjLayer(point.get(), "Hidden", true);
    entities.clear();
    entities.push_back(std::move(point));
}

bool FurnitureUnit::BuildKeyEntity() {
    // The base then rebuilds the key entity, or makes one if it is null; the swap back picks up
    // its id.
    const AcDbObjectId group = std::exchange(id, keyEntity);
    const bool done = FurniturePart::Rebuild();
    keyEntity = std::exchange(id, group);
    return done;
}

bool FurnitureUnit::SetShift(double amount) {
    if (!FromObjectId(id))
        return false;
    // Set after reading, which could bring back the stored amount.
    shift = amount;
    const ResbufList list = PartList();
    const AcDbObjectPointer<AcDbEntity> entity(keyEntity, AcDb::kForWrite);
    return entity && !list.empty() && entity->setXData(list);
}

// A unit standing open by 300 is moved by -300; 0 is stored only if the move succeeds.
void FurnitureUnit::close() {
    if (movePart(keyEntity, {mobileStyle, axis1, axis2}, -shift))
        SetShift(0);
}

static bool highlightGroup(AcDbObjectId id, bool on) {
    const AcDbObjectPointer<AcDbGroup> group(id);
    if (group)
        group->highlightAll(on);
    return bool(group);
}

bool FurnitureUnit::highlight() const { return highlightGroup(id, true); }

bool FurnitureUnit::unhighlight() const { return highlightGroup(id, false); }
