#pragma once

#include "platform/editor/archive.h"

#include <functional>

// Writes or reads a count and that many records, each through `exchange(record, archive)`. The list grows as
// records are read, so a false count never asks for much memory.
template <class List> void exchangeList(Archive& archive, List& list, auto exchange) {
    const int count = archive.count(int(list.size()), 1);
    if (archive.isLoading())
        list.clear();
    for (int i = 0; i < count && archive.ok(); ++i) {
        if (archive.isLoading())
            list.emplace_back();
        std::invoke(exchange, list[i], archive);
    }
}
