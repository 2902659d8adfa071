/*
 * Handles blocks and the references that place them: what a block holds, which blocks are in use,
 * where a reference puts its contents and how large they are. blockTransform is the centre of it,
 * as extents, exploding, attributes and the visitor all take a block's contents through it into
 * the space around the reference. Blocks may be nested, so the recursive walks stop at
 * kDeepestBlock, and withAllShown takes up each block just once.
 */
#include "platform/drawing/blocks.h"

#include "platform/drawing/database.h"
#include "platform/drawing/drawing_data.h"
#include "platform/drawing/foreign_entity.h"
#include "platform/drawing/part_hooks.h"

#include <algorithm>

// A block that shows itself, as a damaged file may hold, ends here.
static constexpr size_t kDeepestBlock = 32;

std::unique_ptr<AcDbObject> AcDbBlockTableRecord::copy() const {
    return std::make_unique<AcDbBlockTableRecord>(*this);
}

// Takes ownership of the entity. A null entity or an erased block gives a null id, and an entity
// refused in this way is destroyed.
AcDbObjectId AcDbBlockTableRecord::append(std::unique_ptr<AcDbEntity> entity) {
    if (!entity || objectId().isErased())
        return {};
    return AcDbObjectId(objectId().slot->data->addEntity(std::move(entity), objectId().slot));
}

AcDbObjectIdArray AcDbBlockTableRecord::entities() const {
    AcDbObjectIdArray ids;
    if (objectId().isErased())
        return ids;
    ids.reserve(objectId().slot->members.size());
    for (const auto& [order, slot] : objectId().slot->members)
        ids.push_back(AcDbObjectId(slot));
    return ids;
}

ObjectSlot* blockShownBy(const ObjectSlot* entity) {
    const AcDbObject& object = *entity->object;
    if (object.isKindOf(AcDbBlockReference::GetThisClass()))
        return static_cast<const AcDbBlockReference&>(object).block.slot;
    if (object.isKindOf(AcDbForeignEntity::GetThisClass()))
        return static_cast<const AcDbForeignEntity&>(object).block.slot;
    return nullptr;
}

std::vector<ObjectSlot*> withAllShown(std::vector<ObjectSlot*> blocks) {
    std::unordered_set<ObjectSlot*> known(blocks.begin(), blocks.end());
    // Goes by index because the list grows while it is walked: if the first block shows A and A
    // shows B, both are appended and searched in turn. The known set also ends the walk when
    // blocks show each other.
    for (size_t i = 0; i < blocks.size(); ++i) {
        for (const auto& [order, entity] : blocks[i]->members) {
            if (ObjectSlot* shown = blockShownBy(entity);
                shown && !shown->erased && known.insert(shown).second)
                blocks.push_back(shown);
        }
    }
    return blocks;
}

std::vector<ObjectSlot*> DrawingData::blocksInUse(const BlockTest& countsByItself) const {
    std::vector<ObjectSlot*> used;
    for (const auto& [order, block] : blocks) {
        if (block == modelSpace || block == paperSpace ||
            countsByItself(static_cast<AcDbBlockTableRecord&>(*block->object)))
            used.push_back(block);
    }
    used = withAllShown(std::move(used));
    // purgeBlocks searches this list by halves, which needs it in rising order.
    std::ranges::sort(used, {}, &ObjectSlot::order);
    return used;
}

int AcDbDatabase::purgeBlocks(bool anonymousOnly) {
    // When only anonymous blocks may go, the named ones count as used by themselves, and so does
    // whatever they show. Use is traced from the starting blocks, so two blocks that show only
    // each other are not reached and go too.
    const std::vector<ObjectSlot*> used = d->blocksInUse(
        [&](const AcDbBlockTableRecord& block) { return anonymousOnly && !block.isAnonymous(); });
    AcDbObjectIdArray unused = blocks();
    std::erase_if(unused, [&](AcDbObjectId block) {
        return std::ranges::binary_search(used, block.slot->order, {}, &ObjectSlot::order);
    });
    for (AcDbObjectId block : unused)
        erase(block);
    return int(unused.size());
}

// Moves the block's origin to zero, then scales, turns within the plane of the normal, and shifts
// to the position. With a rotation of 90 degrees and sx = 2, a point one unit along x from the
// origin lands two units along the plane's second axis. Without a readable block the shift of the
// origin is left out.
AcGeMatrix3d AcDbBlockReference::blockTransform() const {
    AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(normal);
    double c = std::cos(rotation), s = std::sin(rotation);
    AcGeMatrix3d placed;
    placed.setCoordSystem(position, (plane.axis(0) * c + plane.axis(1) * s) * scale.sx,
                          (plane.axis(1) * c - plane.axis(0) * s) * scale.sy, plane.axis(2) * scale.sz);
    AcDbObjectPointer<AcDbBlockTableRecord> shown(block);
    return shown ? placed * AcGeMatrix3d::translation(AcGePoint3d{} - shown->origin) : placed;
}

// Takes a matrix apart into position, scale, normal and rotation, the reverse of blockTransform. A
// skewed matrix cannot be expressed by these and is refused before any field has changed.
bool AcDbBlockReference::setBlockTransform(const AcGeMatrix3d& matrix) {
    constexpr AcGeTol square{1e-6, 1e-6};
    AcGeVector3d x = matrix.axis(0), y = matrix.axis(1), z = matrix.axis(2);
    if (!x.isPerpendicularTo(y, square) || !y.isPerpendicularTo(z, square) || !z.isPerpendicularTo(x, square))
        return false;
    AcDbObjectPointer<AcDbBlockTableRecord> shown(block);
    position = matrix * (shown ? shown->origin : AcGePoint3d{});
    scale = {x.length(), y.length(), z.length()};
    normal = z.normal();
    // Lengths are never negative, so a mirroring has to be put into sx. For x = (-1, 0, 0) with y
    // and z unchanged, sx becomes -1 and x is turned back to (1, 0, 0), which gives a rotation of
    // 0.
    if (matrix.det() < 0) {
        scale.sx = -scale.sx;
        x = -x;
    }
    AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(normal);
    rotation = AcGeVector2d{x.dotProduct(plane.axis(0)), x.dotProduct(plane.axis(1))}.angle();
    return true;
}

bool AcDbBlockReference::transformGeometry(const AcGeMatrix3d& matrix) {
    if (!setBlockTransform(matrix * blockTransform()))
        return false;
    // Attributes lie in the same space as the reference, not in that of the block, so they take
    // the bare matrix, and only once the reference has accepted it.
    for (AcDbAttribute& attribute : attributes)
        attribute.transformBy(matrix);
    return true;
}

// Boxes stay exact when each axis of the matrix lies along an axis of the world.
static bool keepsBoxes(const AcGeMatrix3d& matrix) {
    for (int i = 0; i < 3; ++i) {
        AcGeVector3d axis = matrix.axis(i);
        double greatest = std::max({std::abs(axis.x), std::abs(axis.y), std::abs(axis.z)});
        // An axis along the world has its whole length in one component: (0, 2, 0) gives 2 - 2 = 0
        // and passes, (0.6, 0.8, 0) gives 1 - 0.8 = 0.2 and fails. Quarter turns, mirrorings and
        // scaling therefore pass.
        if (axis.length() - greatest > 1e-12 * greatest)
            return false;
    }
    return true;
}

bool AcDbBlockReference::getGeomExtents(AcDbExtents& extents) const {
    extents = {};
    AcDbObjectPointer<AcDbBlockTableRecord> shown(block);
    // Counts nested calls, since a reference inside the block comes back to this method. Every way
    // out after the increment must pass the decrement.
    thread_local size_t depth = 0;
    if (!shown || depth >= kDeepestBlock)
        return false;
    ++depth;
    AcGeMatrix3d matrix = blockTransform();
    const bool straight = keepsBoxes(matrix);
    for (AcDbObjectId id : shown->entities()) {
        AcDbObjectPointer<AcDbEntity> entity(id);
        if (entity->visibility() == AcDb::kInvisible || isUnseen(*entity) ||
            block.database()->isLayerFrozen(entity->layer()) ||
            entity->isKindOf(AcDbAttributeDefinition::GetThisClass()))
            continue;
        // A turned box is larger than the box of the turned entity: a circle of radius 1 turned by
        // 45 degrees would reach 1.41 instead of 1. Such entities are measured as moved copies;
        // the corners serve when the matrix is straight or there is no copy.
        std::unique_ptr<AcDbEntity> moved = straight ? nullptr : entity->transformedCopy(matrix);
        AcDbExtents part;
        if (!(moved ? *moved : *entity).getGeomExtents(part) || part.empty)
            continue;
        if (moved) {
            extents.addExt(part);
            continue;
        }
        // The three bits of corner choose between least and greatest: 5 is binary 101 and takes
        // the greatest x and z with the least y.
        for (int corner = 0; corner < 8; ++corner) {
            extents.addPoint(matrix * AcGePoint3d{(corner & 1 ? part.maxPoint : part.minPoint).x,
                                                  (corner & 2 ? part.maxPoint : part.minPoint).y,
                                                  (corner & 4 ? part.maxPoint : part.minPoint).z});
        }
    }
    --depth;
    return !extents.empty;
}

EntityList AcDbBlockReference::explode() const {
    EntityList parts;
    AcDbObjectPointer<AcDbBlockTableRecord> shown(block);
    if (!shown)
        return parts;
    AcGeMatrix3d matrix = blockTransform();
    for (AcDbObjectId id : shown->entities()) {
        // Entities that give no transformed copy are left out of the result.
        if (auto part = AcDbObjectPointer<AcDbEntity>(id)->transformedCopy(matrix))
            parts.push_back(std::move(part));
    }
    return parts;
}

// Appends one attribute for each definition in the block that is not constant, so a second call
// would add them again. The reference must already be in place, because the attributes are moved
// by its transform as it stands now.
void AcDbBlockReference::addAttributes() {
    AcDbObjectPointer<AcDbBlockTableRecord> shown(block);
    if (!shown)
        return;
    AcGeMatrix3d matrix = blockTransform();
    for (AcDbObjectId id : shown->entities()) {
        AcDbObjectPointer<AcDbAttributeDefinition> definition(id);
        if (!definition || definition->constant)
            continue;
        AcDbAttribute attribute;
        static_cast<AcDbText&>(attribute) = *definition;
        attribute.setPropertiesFrom(*definition);
        attribute.tag = definition->tag;
        attribute.fieldLength = definition->fieldLength;
        attribute.invisible = definition->invisible;
        attribute.transformBy(matrix);
        attributes.push_back(attribute);
    }
}

static void visitShown(const AcDbEntity& entity, const AcGeMatrix3d& place, AcDbObjectIdArray& references,
                       const ShownVisitor& visit) {
    if (entity.visibility() == AcDb::kInvisible || AcDbDatabase::working().isLayerFrozen(entity.layer()))
        return;
    if (!entity.isKindOf(AcDbBlockReference::GetThisClass()))
        return visit(entity, place, references);
    const auto& reference = static_cast<const AcDbBlockReference&>(entity);
    const AcDbObjectPointer<AcDbBlockTableRecord> block(reference.block);
    if (!block || references.size() == kDeepestBlock)
        return;
    // The inner transform acts first, then those of the references around it. For a line in a
    // block shown by R2, itself inside a block shown by R1, place is T1 * T2 and references holds
    // R2, R1, the innermost first.
    const AcGeMatrix3d inside = place * reference.blockTransform();
    references.insert(references.begin(), reference.objectId());
    for (AcDbObjectId id : block->entities()) {
        if (const AcDbObjectPointer<AcDbEntity> member(id); member && !isUnseen(*member))
            visitShown(*member, inside, references, visit);
    }
    // The array is shared by the whole walk, so each level takes its own entry out again before
    // the next member of the outer block is visited.
    references.erase(references.begin());
}

// An entity that is not a reference is itself visited, with an empty list of references, unless it
// is invisible or on a frozen layer.
void forEachShown(const AcDbEntity& entity, const ShownVisitor& visit) {
    AcDbObjectIdArray references;
    visitShown(entity, {}, references, visit);
}
