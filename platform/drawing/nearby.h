#pragma once

// Inside the drawing: which entities of model space lie at a place.

#include "platform/drawing/entity.h"

#include <unordered_map>
#include <unordered_set>

// A grid of cells with the entities that reach into them. What was touched since the last question is
// measured again when the next one comes, so that changes cost nothing here.
class NearbyIndex {
public:
    void touch(ObjectSlot* slot) { touched.insert(slot); }
    // In the order of their making.
    std::vector<ObjectSlot*> find(const AcDbExtents& box, const ObjectSlot* modelSpace);

private:
    struct Cell {
        int x, y, z;
        bool operator==(const Cell&) const = default;
    };
    struct CellHash {
        size_t operator()(const Cell& c) const {
            return (size_t(c.x) * 73856093) ^ (size_t(c.y) * 19349663) ^ (size_t(c.z) * 83492791);
        }
    };
    struct Entry {
        AcDbExtents box;
        std::vector<ObjectSlot*> blocks; // that it shows, directly or inside of others
    };

    static bool cellsOf(const AcDbExtents& box, double most, std::vector<Cell>& cells);
    void remeasure(const ObjectSlot* modelSpace);
    void put(ObjectSlot* slot);
    void take(ObjectSlot* slot);

    std::unordered_set<ObjectSlot*> touched, frozenLayers;
    std::unordered_map<ObjectSlot*, Entry> entries;
    std::unordered_map<Cell, std::unordered_set<ObjectSlot*>, CellHash> grid;
    std::unordered_set<ObjectSlot*> large; // would fill too many cells
    AcDbExtents filled;                    // around all that has ever been in the grid
    // The entities that show a block.
    std::unordered_map<ObjectSlot*, std::unordered_set<ObjectSlot*>> showing;
};
