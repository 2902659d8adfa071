/*
 * Keeps a running count of the references that show each block, so that unused blocks are found
 * without going through the whole drawing. Touched slots wait until unused() is asked; catchUp
 * then looks at them, show moves the counts, and sort puts a block into withoutAny or takes it
 * out.
 */
#include "platform/drawing/block_uses.h"

#include "platform/drawing/drawing_data.h"
#include "platform/drawing/foreign_entity.h"

#include <utility>

ObjectSlot* blockShownBy(const ObjectSlot* entity) {
    const AcDbObject& object = *entity->object;
    if (object.isKindOf(AcDbBlockReference::GetThisClass()))
        return static_cast<const AcDbBlockReference&>(object).block.slot;
    if (object.isKindOf(AcDbForeignEntity::GetThisClass()))
        return static_cast<const AcDbForeignEntity&>(object).block.slot;
    return nullptr;
}

const std::map<quint64, ObjectSlot*>& BlockUses::unused() {
    catchUp();
    return withoutAny;
}

void BlockUses::catchUp() {
    // The set is emptied first because touch() below inserts into it again, which must not disturb
    // the loop.
    for (ObjectSlot* slot : std::exchange(touched, {})) {
        look(slot);
        if (!slot->writers.expired())
            touch(slot);
    }
}

void BlockUses::look(ObjectSlot* slot) {
    if (!slot->object) {
        show(slot, nullptr);
        withoutAny.erase(slot->order);
    } else if (slot->object->isKindOf(AcDbEntity::GetThisClass())) {
        show(slot, slot->isGone() ? nullptr : blockShownBy(slot));
    } else if (slot->object->isKindOf(AcDbBlockTableRecord::GetThisClass())) {
        sort(slot);
        // The references inside come and go with their block.
        const auto [known, isNew] = gone.try_emplace(slot, slot->isGone());
        // A known block whose state has not changed needs no look at its members; a new one always
        // gets it.
        if (!isNew && std::exchange(known->second, slot->isGone()) == slot->isGone())
            return;
        for (const auto& [order, member] : slot->members) {
            if (blockShownBy(member))
                look(member);
        }
    }
}

void BlockUses::show(ObjectSlot* reference, ObjectSlot* block) {
    auto known = shown.find(reference);
    ObjectSlot* former = known == shown.end() ? nullptr : known->second;
    // Looking twice at the same reference must not count it twice. When it moves from A to B, A's
    // count falls from 1 to 0 and A becomes unused, while B's rises.
    if (former == block)
        return;
    if (block)
        shown[reference] = block;
    else
        shown.erase(reference);
    if (former) {
        --references[former];
        sort(former);
    }
    if (block) {
        ++references[block];
        sort(block);
    }
}

void BlockUses::sort(ObjectSlot* block) {
    if (!block->erased && references[block] == 0)
        withoutAny[block->order] = block;
    else
        withoutAny.erase(block->order);
}

int AcDbDatabase::purgeBlocks(bool anonymousOnly) {
    int removed = 0;
    for (bool found = true; found;) {
        found = false;
        // Walks a copy, since the index may change while blocks are erased. A block that cannot be
        // erased does not set found, so the rounds come to an end.
        for (const auto& [order, block] : std::map(d->blockUses.unused())) {
            bool wanted = !anonymousOnly || static_cast<AcDbBlockTableRecord&>(*block->object).isAnonymous();
            if (wanted && erase(AcDbObjectId(block))) {
                found = true; // blocks that only this one showed are next
                ++removed;
            }
        }
    }
    return removed;
}
