/*
 * Finds the objects whose extended data name a given handle, with maps kept in both directions.
 * Touched slots are merely gathered; naming() rereads them before it answers.
 */
#include "platform/drawing/handle_index.h"

#include "platform/drawing/drawing_data.h"

#include <utility>

void HandleIndex::reread(ObjectSlot* slot) {
    std::vector<quint64>& handles = named[slot];
    // Old entries go first, found through the list from the last reading, since the data may name
    // other handles by now.
    for (quint64 handle : std::exchange(handles, {}))
        namers[handle].erase(slot->order);
    if (slot->erased)
        return;
    for (const auto& [application, list] : slot->object->allXData()) {
        for (const resbuf& item : *list) {
            const QString* text = item.code == XCode::Handle ? std::get_if<QString>(&item.value) : nullptr;
            // Text that is no hexadecimal number becomes 0 and is skipped, as is a handle 0.
            if (const quint64 handle = text ? text->toULongLong(nullptr, 16) : 0) {
                handles.push_back(handle);
                namers[handle][slot->order] = slot;
            }
        }
    }
}

AcDbObjectIdArray HandleIndex::naming(quint64 handle) {
    for (ObjectSlot* slot : std::exchange(touched, {}))
        reread(slot);
    const auto found = namers.find(handle);
    return found == namers.end() ? AcDbObjectIdArray() : idsOf(found->second);
}

AcDbObjectIdArray AcDbDatabase::entitiesNaming(AcDbObjectId object) const {
    return object.database() == this ? d->handles.naming(object.slot->handle) : AcDbObjectIdArray();
}
