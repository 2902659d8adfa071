#pragma once

// Inside the drawing: which entities of model space name a handle in their extended data.

#include "platform/drawing/ids.h"

#include <map>
#include <unordered_map>
#include <unordered_set>

// What was touched since the last question is read again when the next one comes.
class HandleIndex {
public:
    void touch(ObjectSlot* slot) { touched.insert(slot); }
    AcDbObjectIdArray naming(quint64 handle); // in the order of their making

private:
    void reread(ObjectSlot* slot);

    std::unordered_set<ObjectSlot*> touched;
    std::unordered_map<ObjectSlot*, std::vector<quint64>> named;
    std::unordered_map<quint64, std::map<quint64, ObjectSlot*>> namers;
};
