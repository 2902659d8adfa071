#include "kivadd/model/stored_items.h"

#include "platform/geometry/matrix.h"

#include <algorithm>

static const resbuf kOpen(XCode::Brace, "{"), kClose(XCode::Brace, "}");

void LaterItems::add(const QString& name, const StoredItem& member, bool isSeen, bool onlyIfChanged) {
    items.push_back({member, name, storeItems({}, member), isSeen, onlyIfChanged});
}

size_t LaterItems::read(const ResbufList& list) {
    unknown.clear();
    for (const Item& item : items) {
        XDataReader missing(item.missing);
        readItems(missing, item);
    }
    const auto first = std::ranges::find(list, kOpen);
    for (auto begin = first, end = first; begin != list.end(); begin = end) {
        end = std::find(begin, list.end(), kClose);
        end += end != list.end();
        XDataReader stored(list, begin - list.begin(), end - list.begin());
        stored.skip();
        const auto item = std::ranges::find(items, stored.text(), &Item::name);
        if (item == items.end())
            unknown.insert(unknown.end(), begin, end);
        else if (stored.peek() == item->missing.front().code)
            readItems(stored, *item);
    }
    return first - list.begin();
}

void LaterItems::appendTo(ResbufList& list) const {
    for (const Item& item : items) {
        const resbuf value = storeItems({}, item).front();
        if (item.onlyIfChanged && value == item.missing.front())
            continue;
        list.insert(list.end(),
                    {kOpen, {XCode::Text, item.name}, item.isSeen ? value : value.unseen(), kClose});
    }
    list.insert(list.end(), unknown.begin(), unknown.end());
}

void LaterItems::movePoints(const AcGeVector3d& way) {
    ItemExchange moved(way);
    for (const Item& item : items)
        item.exchange(moved);
    transformXData(unknown, AcGeMatrix3d::translation(way));
}
