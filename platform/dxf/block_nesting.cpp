#include "platform/dxf/block_nesting.h"

#include "platform/drawing/drawing_data.h"
#include "platform/drawing/foreign_entity.h"

#include <unordered_map>

bool canBeUnfolded(const DrawingData& data, const std::vector<ObjectSlot*>& blocks, int onlyCounted) {
    constexpr int deepest = 200;
    struct Unfolded {
        int waiting = 0; // for blocks that it shows
        int depth = 0;
        quint64 entities = 0;
        std::vector<ObjectSlot*> shownIn;
    };
    std::unordered_map<ObjectSlot*, Unfolded> all;
    std::vector<ObjectSlot*> ready;
    for (ObjectSlot* block : blocks) {
        Unfolded& own = all[block];
        own.entities = block->members.size();
        for (const auto& [place, slot] : block->members) {
            if (ObjectSlot* shown = blockShownBy(slot); shown && !shown->erased) {
                all[shown].shownIn.push_back(block);
                ++own.waiting;
            }
        }
        if (own.waiting == 0)
            ready.push_back(block);
    }
    auto living = std::ranges::count(data.slots, false, &ObjectSlot::isGone) - onlyCounted;
    for (const auto& [order, block] : data.blocks) // others, as those of parts before a change
        living -= all.contains(block) ? 0 : 1 + std::ssize(block->members);
    const quint64 most = 1'000'000 + 10'000 * quint64(living);
    for (size_t i = 0; i < ready.size(); ++i) {
        const Unfolded& inner = all[ready[i]];
        if (inner.depth > deepest || inner.entities > most)
            return false;
        for (ObjectSlot* holder : inner.shownIn) {
            Unfolded& outer = all[holder];
            outer.depth = std::max(outer.depth, inner.depth + 1);
            outer.entities += inner.entities;
            if (--outer.waiting == 0)
                ready.push_back(holder);
        }
    }
    return ready.size() == blocks.size();
}
