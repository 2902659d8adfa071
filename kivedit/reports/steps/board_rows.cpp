#include "kivedit/reports/steps/board_rows.h"

#include "kivadd/material/material_library.h"
#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/board/workpiece.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/model/part_selection.h"
#include "kivadd/shell/system_parameters.h"
#include "kivadd/shell/texts.h"
#include "kivedit/custom_parts/custom_part.h"
#include "kivedit/reports/steps/board_sizes.h"
#include "kivedit/shell/editing_api.h"
#include "platform/editor/marks.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

#include <QHash>

#include <algorithm>

namespace {

constexpr int kLastSortLevel = 3;

struct KeyedRow {
    tagDifBoard row;
    QStringList keys; // name, number, size
};

// What the system parameters say of each key.
struct KeyRule {
    bool merges;
    int sortLevel;
};
using KeyRules = std::array<KeyRule, 3>;

KeyRules keyRules() {
    const tagParamSet& p = systemParameters();
    return {{{p.BdNameUnion, p.BdNameSort}, {p.BdCodeUnion, p.BdCodeSort}, {p.BdSpecsUnion, p.BdSpecsSort}}};
}

QStringList mergeKeys(const QStringList& keys, const KeyRules& rules) {
    QStringList merging;
    for (size_t key = 0; key < rules.size(); ++key)
        if (rules[key].merges)
            merging << keys[key];
    return merging;
}

void sortByLevels(std::vector<KeyedRow>& rows, const KeyRules& rules) {
    std::vector<size_t> order;
    for (int level = 1; level <= kLastSortLevel; ++level)
        for (size_t key = 0; key < rules.size(); ++key)
            if (rules[key].sortLevel == level)
                order.push_back(key);
    // Of rows that no key tells apart the older comes first; the newer when the last level is in use.
    if (!order.empty() && rules[order.back()].sortLevel == kLastSortLevel)
        std::ranges::reverse(rows);
    std::ranges::stable_sort(rows, [&](const KeyedRow& a, const KeyedRow& b) {
        for (size_t key : order)
            if (const int difference = a.keys[key].compare(b.keys[key]))
                return difference < 0;
        return false;
    });
}

// For workpieceOf(), which compares materials by their texts, and knows which of them lies where. The board
// in the drawing keeps its codes.
void addPricesToCodes(FurnitureBoard& board, MaterialPrice printedPrice) {
    const auto add = [&](tagBdMaterial& material) {
        if (!material.IsFrameBd()) // its timber has the price
            material.code += '\n' + printedPrice(material);
    };
    std::ranges::for_each(board.boardMats, add);
    std::ranges::for_each(board.edgeMats, add);
}

} // namespace

bool hasBaseMaterial(FurnitureBoard& board) {
    if (baseMaterialOf(board))
        return true;
    leaveSelected({}); // only the board that lacks one is lit, not the one of the last time
    putOutLights();
    board.highlight();
    acedAlert("有板沒有指定基材!\n請用\"漏指定板材料檢查\"功能檢查一下!");
    return false;
}

QString chargedPrice(const tagBdMaterial& material) {
    tagBdMaterial charged = material;
    updatePrice(charged);
    return kiv_FtoS(charged.factor, 2) + ' ' + kiv_FtoS(charged.price, 2);
}

bool UnionDifBoards(const AcDbObjectIdArray& ids, std::vector<tagDifBoard>& rows, bool checkBaseMat,
                    MaterialPrice printedPrice) {
    rows.clear();
    const KeyRules rules = keyRules();
    std::vector<KeyedRow> found;
    QHash<QStringList, size_t> places;
    std::optional<AcDbObjectId> last; // a typed board comes once for each piece
    QStringList keys, merging;
    for (AcDbObjectId id : metered("正在將板件信息合并，請稍候", ids)) {
        if (id != last) {
            const std::unique_ptr<FurnitureBoard> board = openListedBoard(id);
            if (!board)
                continue;
            if (checkBaseMat && !hasBaseMaterial(*board))
                return false;
            keys = {board->GetName(), board->GetPartNo(), overallSize(*board).text()};
            merging = mergeKeys(keys, rules);
            if (printedPrice)
                addPricesToCodes(*board, printedPrice);
            if (!merging.isEmpty())
                merging << workpieceOf(*board);
            last = id;
        }
        if (const auto place = places.constFind(merging); place != places.cend() && !merging.isEmpty()) {
            ++found[*place].row.count;
        } else {
            places.insert(merging, found.size());
            found.push_back({{id}, keys});
        }
    }
    sortByLevels(found, rules);
    for (const KeyedRow& keyed : found)
        rows.push_back(keyed.row);
    return true;
}

bool kiv_UnionBoards(const AcDbObjectIdArray& ids, AcDbObjectIdArray& rowIds, std::vector<int>& rowCounts,
                     bool checkBaseMat) {
    std::vector<tagDifBoard> rows;
    const bool merged = UnionDifBoards(ids, rows, checkBaseMat);
    rowIds.clear();
    rowCounts.clear();
    for (const tagDifBoard& row : rows) {
        rowIds.push_back(row.id);
        rowCounts.push_back(row.count);
    }
    return merged;
}

bool kiv_SelectBoards(AcDbObjectIdArray& rowIds, std::vector<int>& rowCounts) {
    AcDbObjectIdArray picked;
    return kiv_ssgetPart(picked, Kiv::ssgetType::Board, false, "\n選擇板: ") &&
           kiv_UnionBoards(picked, rowIds, rowCounts, false);
}

// What makes the price of one that is made like a board
static QStringList makeupOf(const KIV_CustomObj& part) {
    QStringList makeup{fixedText(part.volume, 6), fixedText(part.area, 4),
                       part.autoPrice ? QString() : fixedText(part.price, 2)};
    for (const tagBoardMat& material : part.materials)
        makeup << kiv_BdMat_Label(material, true).toCaseFolded() << chargedPrice(material);
    return makeup;
}

bool UnionDifCustomObjs(const AcDbObjectIdArray& ids, std::vector<tagDifBoard>& rows) {
    rows.clear();
    QHash<QStringList, size_t> places;
    for (KIV_CustomObj& part : opened<KIV_CustomObj>(ids)) {
        const QStringList keys = QStringList{part.GetName().toCaseFolded(), part.GetPartNo().toCaseFolded(),
                                             part.GetSpecs().toCaseFolded()} +
                                 makeupOf(part);
        if (const auto place = places.constFind(keys); place != places.cend()) {
            ++rows[*place].count;
        } else {
            places.insert(keys, rows.size());
            rows.push_back({part.id});
        }
    }
    return true;
}

void forEachBoardRow(const std::vector<tagDifBoard>& rows, const QString& progress,
                     const std::function<void(FurnitureBoard& board, int number, int count)>& visit) {
    int number = 0;
    for (const tagDifBoard& row : metered(progress, rows)) {
        ++number;
        if (const std::unique_ptr<FurnitureBoard> board = openListedBoard(row.id)) {
            board->takeTapeOffGluedEnds();
            visit(*board, number, row.count);
        }
    }
}

const tagBoardMat* baseMaterialOf(const FurnitureBoard& board) {
    const auto base = std::ranges::find_if(board.boardMats, &tagBoardMat::IsBaseMat);
    return base == board.boardMats.end() ? nullptr : &*base;
}
