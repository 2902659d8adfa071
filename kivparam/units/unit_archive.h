#pragma once

#include "kivparam/units/parameters.h"
#include "platform/editor/archive.h"

#include <functional>

// Writes or reads so many records, each through `exchange(record, archive)`. The list grows as records are
// read, so a false count never asks for much memory.
template <class List> void exchangeRecords(Archive& archive, List& list, int count, auto exchange) {
    if (archive.isLoading())
        list.clear();
    for (int i = 0; i < count && archive.ok(); ++i) {
        if (archive.isLoading())
            list.emplace_back();
        std::invoke(exchange, list[i], archive);
    }
}

// The same, with the count ahead of them.
template <class List> void exchangeList(Archive& archive, List& list, auto exchange) {
    exchangeRecords(archive, list, archive.count(int(list.size()), 1), exchange);
}

inline constexpr auto exchangePlain = [](auto& value, Archive& archive) { archive& value; };

inline void exchangeParameter(tagParamData& parameter, Archive& archive) {
    archive& parameter.name& parameter.value& parameter.description;
}
