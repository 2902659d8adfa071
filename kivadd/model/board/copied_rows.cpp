#include "kivadd/model/board/copied_rows.h"

#include "kivadd/material/material_library.h"
#include "kivadd/model/board/board.h"
#include "kivadd/model/board/curve_board.h"
#include "kivadd/model/board/moved_end.h"
#include "platform/editor/output.h"

#include <algorithm>
#include <span>

namespace {

bool copyEach(FurniturePart& part, std::span<const AttributeRow> rows) {
    return std::ranges::count_if(rows, [&](const AttributeRow& row) { return row.copy(part); }) > 0;
}

bool makesOutline(const AttributeRow& row) {
    return row.label.endsWith("(L)") || row.label.endsWith("(W)") || row.label == kShapeRow;
}

bool isBare(const tagEdgeMat& tape) { return kiv_IsNoSealEdge(tape); }
bool isBare(const tagOneSegEdgeData& band) { return band.kind == kSealNone; }

// Whether the edges have the same bands, wherever they run.
template <class Band> bool haveSameBands(std::vector<Band> a, std::vector<Band> b) {
    for (std::vector<Band>* bands : {&a, &b}) {
        std::erase_if(*bands, [](const Band& band) { return isBare(band); });
        bands->erase(std::unique(bands->begin(), bands->end()), bands->end());
    }
    return a == b;
}

// Whether two boards have the same in a row of the one. The other may call a size something else, but the
// letter behind it is the same.
bool areAlike(const FurnitureBoard& a, const FurnitureBoard& b, const QString& row) {
    constexpr double kSame = 1e-3;
    constexpr std::pair<const char*, double FurnitureBoard::*> kSizes[] = {
        {"(L)", &FurnitureBoard::L}, {"(W)", &FurnitureBoard::W}, {"(H)", &FurnitureBoard::H}};
    for (const auto& [letter, size] : kSizes) {
        if (row.endsWith(letter))
            return std::abs(a.*size - b.*size) < kSame;
    }
    if (row == kShapeRow) {
        const auto *first = dynamic_cast<const Board*>(&a), *second = dynamic_cast<const Board*>(&b);
        return first && second && first->style == second->style;
    }
    return row == kPartNoRow ? a.partNo == b.partNo
           : row == "材料"   ? a.boardMats == b.boardMats && haveSameBands(a.edgeMats, b.edgeMats)
                           : row == "封邊樣式" && haveSameBands(a.sealEdge.segments, b.sealEdge.segments);
}

// Whether it may not have got there. A side has no use for what only doors have.
bool mayBeLost(const AttributeRow& row, const FurnitureBoard& to) {
    if (row.copy.isFor(to.GetRuntimeClass()))
        return row.label.endsWith(')') || row.label == kShapeRow;
    return row.copy.isFor(Board::GetThisClass()) || row.copy.isFor(CurveBoard::GetThisClass());
}

// Sizes alone leave a board that is cut aslant its slope. Each may change the other there, hence two rounds.
void keepSlope(Board& board, double formerLength, double formerWidth) {
    std::vector<Resize> copied{lengthOf(board), widthOf(board)};
    board.L = formerLength;
    board.W = formerWidth;
    std::erase_if(copied, [&](const Resize& size) { return size.wanted == board.*size.size; });
    for (int round = 0; round < 2; ++round) {
        for (const Resize& size : copied) {
            if (!moveOutlineEnds(board, {size}))
                board.*size.size = size.wanted;
        }
    }
}

} // namespace

// Its bands keep their edges. What lies on the edges of the other board comes behind sizes and style.
bool copyRowsTo(FurniturePart& part, const std::vector<AttributeRow>& rows) {
    const auto rest = std::find_if(rows.rbegin(), rows.rend(), makesOutline).base();
    auto* board = dynamic_cast<Board*>(&part);
    if (!board || rest == rows.begin())
        return copyEach(part, rows);
    const BoardOutline former = board->bandedOutline();
    const double length = board->L, width = board->W;
    const bool takes = copyEach(part, {rows.begin(), rest});
    if (std::ranges::find(rows, kShapeRow, &AttributeRow::label) == rows.end())
        keepSlope(*board, length, width);
    board->keepBands(former);
    return copyEach(part, {rest, rows.end()}) || takes;
}

void UntakenRows::look(const FurniturePart& from, FurniturePart& to, const QString& name,
                       const std::vector<AttributeRow>& rows) {
    const auto* source = dynamic_cast<const FurnitureBoard*>(&from);
    auto* board = dynamic_cast<FurnitureBoard*>(&to);
    if (!source || !board || board->Is2dBoard())
        return;
    QStringList labels;
    for (const AttributeRow& row : rows) {
        if (mayBeLost(row, *board) && !areAlike(*source, *board, row.label))
            labels += row.label;
        if (row.label == "厚(H)")
            board->tellMisfit();
    }
    if (!labels.isEmpty())
        boards[labels.join("、")] += name;
}

void UntakenRows::tell() const {
    constexpr int kNamed = 5;
    for (auto [labels, names] : boards) {
        const auto count = names.size();
        names.removeDuplicates();
        names = names.mid(0, kNamed);
        const QString more = count > names.size() ? QString(" 等 %1 塊板").arg(count) : QString();
        ::tell("\n" + names.join(", ") + more + " 的「" + labels + "」不能照樣復制，請檢查。");
    }
}
