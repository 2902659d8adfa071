#pragma once

#include "kivadd/export.h"
#include "kivadd/shell/item_exchange.h"

#include <functional>

// A member of a part that its list holds, with the group code that it has there.
struct StoredItem {
    template <class Value>
    StoredItem(short code, Value* member) : exchange([=](ItemExchange& items) { items.as(code, *member); }) {}

    std::function<void(ItemExchange&)> exchange;
};

// What parts have come to store since their lists were laid down. It stands behind everything else, each item
// in braces and under a name of its own. So releases that don't know it read the part all the same, and those
// that look for it do without it in an older drawing.
class KIVADD_API LaterItems {
public:
    // Where a drawing lacks the item, the member gets the value back that it has at this call.
    void add(const QString& name, const StoredItem& member, bool isSeen, bool onlyIfChanged);

    // Gives the place in the list at which these items begin.
    size_t read(const ResbufList& list);
    void appendTo(ResbufList& list) const;

    void movePoints(const AcGeVector3d& way);

private:
    struct Item : StoredItem {
        QString name;
        ResbufList missing; // the one item that stands for it
        bool isSeen;
        bool onlyIfChanged; // left out while the member has that value
    };
    std::vector<Item> items;
    ResbufList unknown; // of a newer release; they are stored again as they came
};
