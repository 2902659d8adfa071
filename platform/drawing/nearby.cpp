/*
 * Finds the entities of model space whose boxes meet a given box, through a grid of cubic cells.
 * Touched slots are gathered and measured again at the next search, together with the entities
 * that show a touched block. Boxes over too many cells are kept in a list of their own, which each
 * search looks through. Cells yield mere candidates; the boxes decide.
 */
#include "platform/drawing/nearby.h"

#include "platform/drawing/drawing_data.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kCellSize = 500; // about that of a board
constexpr double kMostCells = 64; // for one entity

bool meet(const AcDbExtents& a, const AcDbExtents& b) {
    // Boxes that merely touch count as meeting.
    return a.minPoint.x <= b.maxPoint.x && b.minPoint.x <= a.maxPoint.x && a.minPoint.y <= b.maxPoint.y &&
           b.minPoint.y <= a.maxPoint.y && a.minPoint.z <= b.maxPoint.z && b.minPoint.z <= a.maxPoint.z;
}

void collectBlocks(const AcDbObject& object, std::vector<ObjectSlot*>& blocks) {
    if (!object.isKindOf(AcDbBlockReference::GetThisClass()))
        return;
    ObjectSlot* block = static_cast<const AcDbBlockReference&>(object).block.slot;
    // A block already in the list is not entered again, which also ends the descent if blocks
    // refer to each other in a circle.
    if (!block || std::find(blocks.begin(), blocks.end(), block) != blocks.end())
        return;
    blocks.push_back(block);
    for (const auto& [order, member] : block->members)
        collectBlocks(*member->object, blocks);
}

bool isFrozenLayer(const ObjectSlot& slot) {
    return slot.object && !slot.erased && slot.object->isKindOf(AcDbLayerTableRecord::GetThisClass()) &&
           static_cast<const AcDbLayerTableRecord&>(*slot.object).frozen;
}

} // namespace

// False for a box that is too large, or not a place at all.
bool NearbyIndex::cellsOf(const AcDbExtents& box, double most, std::vector<Cell>& cells) {
    const AcGePoint3d &a = box.minPoint, &b = box.maxPoint;
    // Rounds down on both sides of zero: a box from -100 to 700 covers cells -1, 0 and 1, so 3
    // along that axis.
    auto cell = [](double value) { return std::floor(value / kCellSize); };
    const double count =
        (cell(b.x) - cell(a.x) + 1) * (cell(b.y) - cell(a.y) + 1) * (cell(b.z) - cell(a.z) + 1);
    const double farthest =
        std::max({std::abs(a.x), std::abs(a.y), std::abs(a.z), std::abs(b.x), std::abs(b.y), std::abs(b.z)});
    // Written as negations so that a NaN is refused too. The count is a double, which a huge box
    // can't overflow, and the distance limit keeps cell numbers within an int.
    if (!(count <= most) || !(farthest < 1e9 * kCellSize))
        return false;
    for (int x = int(cell(a.x)); x <= int(cell(b.x)); ++x) {
        for (int y = int(cell(a.y)); y <= int(cell(b.y)); ++y) {
            for (int z = int(cell(a.z)); z <= int(cell(b.z)); ++z)
                cells.push_back({x, y, z});
        }
    }
    return true;
}

// An entity without extent still gets an entry, since a change to a block that it shows may give
// it one.
void NearbyIndex::put(ObjectSlot* slot) {
    Entry entry;
    const auto& entity = static_cast<const AcDbEntity&>(*slot->object);
    collectBlocks(entity, entry.blocks);
    for (ObjectSlot* block : entry.blocks)
        showing[block].insert(slot);
    std::vector<Cell> cells;
    if (!entity.getGeomExtents(entry.box))
        entry.box.empty = true;
    else if (cellsOf(entry.box, kMostCells, cells))
        filled.addExt(entry.box);
    else
        large.insert(slot);
    for (const Cell& cell : cells)
        grid[cell].insert(slot);
    entries[slot] = std::move(entry);
}

void NearbyIndex::take(ObjectSlot* slot) {
    const auto found = entries.find(slot);
    if (found == entries.end())
        return;
    for (ObjectSlot* block : found->second.blocks)
        showing[block].erase(slot);
    std::vector<Cell> cells;
    // Cells are worked out from the stored box, as the entity may have moved since; they must be
    // the ones that put() filled.
    if (!found->second.box.empty && !cellsOf(found->second.box, kMostCells, cells))
        large.erase(slot);
    for (const Cell& cell : cells) {
        if (auto& members = grid[cell]; members.erase(slot) && members.empty())
            grid.erase(cell);
    }
    entries.erase(found);
}

void NearbyIndex::remeasure(const ObjectSlot* modelSpace) {
    std::unordered_set<ObjectSlot*> moved;
    for (ObjectSlot* slot : std::exchange(touched, {})) {
        // Blocks reach as far as their entities on layers that aren't frozen.
        const bool wasFrozen = frozenLayers.erase(slot), isFrozen = isFrozenLayer(*slot);
        if (isFrozen)
            frozenLayers.insert(slot);
        // Freezing or thawing a layer can change the reach of any block, so all entities that show
        // one are measured again.
        if (wasFrozen || isFrozen) {
            for (const auto& [block, entities] : showing)
                moved.insert(entities.begin(), entities.end());
        }
        ObjectSlot* block = slot->object ? slot->owner() : nullptr;
        // Those with an entry count even if they have left model space, or their old boxes would
        // stay.
        if (block == modelSpace || entries.count(slot))
            moved.insert(slot);
        // The slot may itself be a block or lie in one; either way the entities that show that
        // block may reach elsewhere now.
        for (ObjectSlot* changed : {slot, block}) {
            if (auto shown = showing.find(changed); shown != showing.end())
                moved.insert(shown->second.begin(), shown->second.end());
        }
    }
    for (ObjectSlot* slot : moved) {
        take(slot);
        if (!slot->erased && slot->owner() == modelSpace)
            put(slot);
    }
}

std::vector<ObjectSlot*> NearbyIndex::find(const AcDbExtents& box, const ObjectSlot* modelSpace) {
    remeasure(modelSpace);
    std::unordered_set<ObjectSlot*> candidates = large;
    std::vector<Cell> cells;
    AcDbExtents searched = box; // a box may be open upwards and downwards
    // If the filled boxes reach from z 0 to 800, a box without limits in z is searched from 0 to
    // 800, in 2 layers of cells.
    for (double* z : {&searched.minPoint.z, &searched.maxPoint.z})
        *z = std::clamp(*z, filled.minPoint.z, filled.maxPoint.z);
    // With more cells than entries, going through the entries is cheaper: 40 cells against 30
    // entries takes the other branch.
    if (cellsOf(searched, double(entries.size()), cells)) {
        for (const Cell& cell : cells) {
            if (auto members = grid.find(cell); members != grid.end())
                candidates.insert(members->second.begin(), members->second.end());
        }
    } else {
        for (const auto& [slot, entry] : entries)
            candidates.insert(slot);
    }
    std::vector<ObjectSlot*> found;
    for (ObjectSlot* slot : candidates) {
        const Entry& entry = entries.at(slot);
        // Tested against the box as given, since the clamped one may reach cells that the caller's
        // doesn't.
        if (!entry.box.empty && meet(entry.box, box))
            found.push_back(slot);
    }
    // The set has no dependable order; sorting makes the answer follow the order of making.
    std::sort(found.begin(), found.end(),
              [](const ObjectSlot* a, const ObjectSlot* b) { return a->order < b->order; });
    return found;
}
