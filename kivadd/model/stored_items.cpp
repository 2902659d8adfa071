#include "kivadd/model/stored_items.h"

#include "kivadd/shell/item_exchange.h"
#include "platform/geometry/matrix.h"

#include <algorithm>

static const resbuf kOpen(XCode::Brace, "{"), kClose(XCode::Brace, "}");

void StoredItem::read(XDataReader& list) const {
    std::visit([&](auto* value) { ItemExchange(list).as(code, *value); }, member);
}

resbuf StoredItem::item() const {
    return std::visit([this](const auto* value) { return resbuf(code, *value); }, member);
}

void StoredItem::moveBy(const AcGeVector3d& way) const {
    if (AcGePoint3d* const* point = std::get_if<AcGePoint3d*>(&member))
        **point += way;
}

void LaterItems::add(const QString& name, const StoredItem& member, bool isSeen, bool onlyIfChanged) {
    items.push_back({name, member, {member.item()}, isSeen, onlyIfChanged});
}

size_t LaterItems::read(const ResbufList& list) {
    unknown.clear();
    for (const Item& item : items) {
        XDataReader missing(item.missing);
        item.member.read(missing);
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
        else if (stored.peek() == item->member.code)
            item->member.read(stored);
    }
    return first - list.begin();
}

void LaterItems::appendTo(ResbufList& list) const {
    for (const Item& item : items) {
        const resbuf value = item.member.item();
        if (item.onlyIfChanged && value == item.missing.front())
            continue;
        list.insert(list.end(),
                    {kOpen, {XCode::Text, item.name}, item.isSeen ? value : value.unseen(), kClose});
    }
    list.insert(list.end(), unknown.begin(), unknown.end());
}

void LaterItems::movePoints(const AcGeVector3d& way) {
    for (const Item& item : items)
        item.member.moveBy(way);
    transformXData(unknown, AcGeMatrix3d::translation(way));
}
