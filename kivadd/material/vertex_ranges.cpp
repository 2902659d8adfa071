#include "kivadd/material/vertex_ranges.h"

#include <algorithm>

std::vector<VertexRange> plainRanges(VertexRange range, int last) {
    const auto [from, to] = range;
    if (from < to)
        return {range};
    if (from == to)
        return {{0, 1}, {1, last}};
    if (to > 0)
        return {{0, to}, {from, last}};
    return {{from, last}};
}

bool isWithin(VertexRange range, int last) {
    const auto [low, high] = std::minmax(range.from, range.to);
    return low >= 0 && high < last;
}

bool haveOverlap(const std::vector<VertexRange>& ranges, int last) {
    std::vector<VertexRange> plain;
    for (const VertexRange& range : ranges) {
        const auto pieces = plainRanges(range, last);
        plain.insert(plain.end(), pieces.begin(), pieces.end());
    }
    std::ranges::sort(plain, {}, &VertexRange::from);
    const auto meet = [](const VertexRange& a, const VertexRange& b) { return b.from < a.to; };
    return std::ranges::adjacent_find(plain, meet) != plain.end();
}
