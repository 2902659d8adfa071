/*
 * Keeps the members of a group in order and finds the groups of an entity. Membership is stored
 * twice, in the group's list and in a map in each member's slot, so append() and remove() change
 * both sides; the map is used once the group itself has an id. Erased members may stay in the
 * list, and the queries pass over them.
 */
#include "platform/drawing/groups.h"

#include "platform/drawing/drawing_data.h"

AcDbObjectIdArray AcDbGroup::entities() const {
    AcDbObjectIdArray living;
    for (AcDbObjectId member : members) {
        if (!member.isErased())
            living.push_back(member);
    }
    return living;
}

AcDbObjectId AcDbGroup::firstEntity() const {
    const auto first = std::ranges::find(members, false, &AcDbObjectId::isErased);
    return first == members.end() ? AcDbObjectId() : *first;
}

bool AcDbGroup::has(AcDbObjectId entity) const {
    if (entity.isErased())
        return false;
    // A group without an id has no order to look up in the entity's slot, so its own list is
    // searched.
    return objectId().isNull() ? std::find(members.begin(), members.end(), entity) != members.end()
                               : entity.slot->groups.count(objectId().slot->order) > 0;
}

// Erased members are swept out when the list is full, just before it would grow, which spreads the
// cost over many additions.
void AcDbGroup::append(AcDbObjectId entity) {
    if (entity.isErased() || has(entity))
        return;
    // Erased members would pile up where parts are built anew again and again.
    if (members.size() == members.capacity())
        std::erase_if(members, [](AcDbObjectId member) { return member.isErased(); });
    members.push_back(entity);
    if (ObjectSlot* own = objectId().slot)
        entity.slot->groups[own->order] = own;
}

void AcDbGroup::putFirst(AcDbObjectId member) {
    // The others keep their order: C put first in A, B, C gives C, A, B.
    if (const auto place = std::ranges::find(members, member); place != members.end())
        std::rotate(members.begin(), place, place + 1);
}

void AcDbGroup::remove(AcDbObjectId entity) {
    std::erase(members, entity);
    if (entity.slot && objectId().slot)
        entity.slot->groups.erase(objectId().slot->order);
}

void AcDbGroup::clear() {
    // Goes over a copy, since remove() shortens the list itself.
    for (AcDbObjectId member : AcDbObjectIdArray(members))
        remove(member);
}

bool AcDbGroup::isPlain() const {
    return name.startsWith(QLatin1Char('*')) && description.isEmpty() && extendedData.empty();
}

AcDbObjectIdArray groupsHolding(const AcDbObjectIdArray& entities) {
    // Keyed by order, so a group that holds several of the entities appears once.
    std::map<quint64, ObjectSlot*> byOrder;
    for (AcDbObjectId entity : entities) {
        if (!entity.isErased())
            byOrder.insert(entity.slot->groups.begin(), entity.slot->groups.end());
    }
    return idsOf(byOrder);
}

AcDbObjectId firstGroupOf(AcDbObjectId entity) {
    const bool hasNone = entity.isErased() || entity.slot->groups.empty();
    return hasNone ? AcDbObjectId() : AcDbObjectId(entity.slot->groups.begin()->second);
}

AcDbObjectId plainGroupOf(AcDbObjectId entity) {
    if (entity.isErased())
        return {};
    const auto isPlain = [](const auto& group) {
        return static_cast<const AcDbGroup&>(*group.second->object).isPlain();
    };
    // The map runs by rising order, so the first plain group found is the oldest.
    const auto plain = std::ranges::find_if(entity.slot->groups, isPlain);
    return plain == entity.slot->groups.end() ? AcDbObjectId() : AcDbObjectId(plain->second);
}

void AcDbGroup::highlightAll(bool on) const {
    for (AcDbObjectId member : entities()) {
        if (AcDbObjectPointer<AcDbEntity> entity(member); entity)
            on ? entity->highlight() : entity->unhighlight();
    }
}
