/*
 * Checks the ranges that a user gave along a closed outline. Each is first cut into runs that
 * don't pass the closing vertex, so that sorting them and comparing neighbours finds an overlap.
 */
#include "kivadd/material/vertex_ranges.h"

#include "platform/dialogs/messages.h"

std::vector<VertexRange> plainRanges(VertexRange range, int last) {
    const auto [from, to] = range;
    if (from < to)
        return {range};
    // The whole round, whichever vertex it starts from: with last = 4, 2 to 2 gives 0 to 1 and 1
    // to 4.
    if (from == to)
        return {{0, 1}, {1, last}};
    // With last = 4, 3 to 1 gives 0 to 1 and 3 to 4; a range ending at 0 has no first piece.
    if (to > 0)
        return {{0, to}, {from, last}};
    return {{from, last}};
}

bool isWithin(VertexRange range, int last) {
    const auto [low, high] = std::minmax(range.from, range.to);
    return low >= 0 && high < last;
}

static bool haveOverlap(const std::vector<VertexRange>& ranges, int last) {
    std::vector<VertexRange> plain;
    for (const VertexRange& range : ranges) {
        const auto pieces = plainRanges(range, last);
        plain.insert(plain.end(), pieces.begin(), pieces.end());
    }
    std::ranges::sort(plain, {}, &VertexRange::from);
    // Runs that only touch, such as 0 to 2 and 2 to 4, don't overlap.
    const auto meet = [](const VertexRange& a, const VertexRange& b) { return b.from < a.to; };
    return std::ranges::adjacent_find(plain, meet) != plain.end();
}

bool acceptRanges(const std::vector<VertexRange>& ranges, int last) {
    if (!std::ranges::all_of(ranges, [last](VertexRange r) { return isWithin(r, last); })) {
        messageBox("分段區域超出范圍, 請修改!");
        return false;
    }
    if (haveOverlap(ranges, last)) {
        messageBox("分段有重疊,請修改!");
        return false;
    }
    return true;
}

QStringList vertexNumbers(int last) {
    QStringList numbers;
    for (int i = 1; i <= last; ++i)
        numbers += QString::number(i);
    return numbers;
}
