#pragma once

// Inside the drawing: which blocks are shown by a reference.

#include <map>
#include <QtGlobal>
#include <unordered_map>
#include <unordered_set>

struct ObjectSlot;

// Looks again at what was touched since the last question, so that clearing away a part's former block costs
// the same in any drawing.
class BlockUses {
public:
    void touch(ObjectSlot* slot) { touched.insert(slot); }
    // Living blocks that no living reference shows, in the order of their making.
    const std::map<quint64, ObjectSlot*>& unused();
    // A reference that is still open may yet be pointed at another block, and is looked at again next time.
    void catchUp();

private:
    void look(ObjectSlot* slot);
    void show(ObjectSlot* reference, ObjectSlot* block);
    void sort(ObjectSlot* block);

    std::unordered_set<ObjectSlot*> touched;
    std::unordered_map<ObjectSlot*, ObjectSlot*> shown; // reference and block
    std::unordered_map<ObjectSlot*, int> references;    // how many show a block
    std::unordered_map<ObjectSlot*, bool> gone;         // blocks, as they were at the last look
    std::map<quint64, ObjectSlot*> withoutAny;
};
