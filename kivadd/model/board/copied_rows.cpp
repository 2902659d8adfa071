#include "kivadd/model/board/copied_rows.h"

#include "kivadd/model/board/board.h"

#include <algorithm>
#include <span>

namespace {

bool copyEach(FurniturePart& part, std::span<const AttributeRow> rows) {
    return std::ranges::count_if(rows, [&](const AttributeRow& row) { return row.copy(part); }) > 0;
}

bool makesOutline(const AttributeRow& row) {
    return row.label.endsWith("(L)") || row.label.endsWith("(W)") || row.label == kShapeRow;
}

} // namespace

// Its bands keep their edges. What lies on the edges of the other board comes behind sizes and style.
bool copyRowsTo(FurniturePart& part, const std::vector<AttributeRow>& rows) {
    const auto rest = std::find_if(rows.rbegin(), rows.rend(), makesOutline).base();
    auto* board = dynamic_cast<Board*>(&part);
    if (!board || rest == rows.begin())
        return copyEach(part, rows);
    const BoardOutline former = board->bandedOutline();
    const bool takes = copyEach(part, {rows.begin(), rest});
    board->keepBands(former);
    return copyEach(part, {rest, rows.end()}) || takes;
}
