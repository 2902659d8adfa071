#include "kivedit/reports/bill/detail_rows.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/board/workpiece.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/texts.h"
#include "kivedit/custom_parts/custom_part.h"
#include "kivedit/purchased_parts/attached_parts.h"
#include "kivedit/reports/steps/board_rows.h"
#include "kivedit/reports/steps/board_sizes.h"
#include "kivedit/shell/editing_api.h"
#include "kivhardware/drilling/free_hole.h"
#include "partvault/catalogue/records.h"
#include "platform/editor/output.h"

namespace {

constexpr char kCounting[] = "正在統計，請稍候";

// A row that the list has already only raises its count. True when it is a new one, the last of the list.
bool addRow(DetailItems& rows, RowPlaces& places, tagDetailItem row, const QString& kind = {}) {
    const QStringList key{row.name, row.code, row.specs, kind};
    if (const auto place = places.constFind(key); place != places.cend()) {
        rows[*place].count = limitedCount(qint64(rows[*place].count) + row.count);
        return false;
    }
    places.insert(key, rows.size());
    rows.push_back(std::move(row));
    return true;
}

QString priceKey(const DetailLists& lists, double price) {
    return lists.showPrices ? QString::number(price, 'g', 15) : QString();
}

void appendRows(DetailItems& list, const DetailItems& rows) {
    list.insert(list.end(), rows.begin(), rows.end());
}

template <class Part> bool isPartOfKind(const FurniturePart& part) {
    return part.kivIsKindOf(Part::GetThisClass());
}

QString GetBoardBaseMaterialName(const FurnitureBoard& board) {
    const tagBoardMat* base = baseMaterialOf(board);
    return base ? base->name : QString();
}

class Gathering {
public:
    Gathering(DetailLists& lists, int batch, DetailKinds kinds) : lists(lists), batch(batch), kinds(kinds) {}

    void add(FurniturePart& part) {
        if (kinds.boards && isPartOfKind<FurnitureBoard>(part))
            addBoard(static_cast<FurnitureBoard&>(part));
        else if (kinds.fittings && isPartOfKind<HardWare>(part) && !isPartOfKind<HoleHardWare>(part))
            addFitting(static_cast<HardWare&>(part));
        else if (kinds.custom && isPartOfKind<KIV_CustomObj>(part))
            addCustomPart(static_cast<KIV_CustomObj&>(part));
    }

    // The catalogue is asked when equal fittings have become one row.
    void breakUpFittings() {
        ProgressMeter meter(kCounting, int(wholeFittings.size()));
        DetailItems components;
        for (size_t i = 0; i < wholeFittings.size(); ++i) {
            const tagDetailItem& row = wholeFittings[i];
            meter.step();
            bool exploded = false;
            ExplodeHardwareItem(row.className, row.name, row.code, row.specs, row.count, components,
                                exploded);
            if (exploded)
                continue;
            lists.fittings.push_back(row);
            if (!priceNotes[i].isEmpty())
                lists.priceNotes << priceNotes[i];
        }
        appendRows(lists.fittings, components);
    }

private:
    tagDetailItem rowOf(FurniturePart& part) const {
        return {.code = part.GetPartNo(), .name = part.GetName(), .specs = part.GetSpecs(), .count = batch};
    }

    void addBoard(FurnitureBoard& board) {
        addAttachedParts(board, lists); // also where the board itself doesn't count
        if (board.Is2dBoard() != kiv_IsProcess2dBoard())
            return;
        if (board.id != lastBoard) // a typed one comes once for each piece
            piece = workpieceOf(board);
        lastBoard = board.id;
        tagDetailItem row = rowOf(board);
        row.material = GetBoardBaseMaterialName(board);
        addRow(lists.boards, lists.boardPlaces, std::move(row), piece);
    }

    void addFitting(HardWare& fitting) {
        const double drawn = fitting.priceInDrawing();
        if (!addRow(wholeFittings, fittingPlaces, rowOf(fitting), priceKey(lists, drawn)))
            return;
        tagDetailItem& row = wholeFittings.back();
        row.className = fitting.ClassName();
        const QString item = fitting.itemText(), known = kiv_FtoS(drawn, 2);
        if (!fitting.GetPrice(row.price))
            priceNotes << (drawn > 0 ? QString("[%1] 五金件庫中沒有，按圖上的價格 %2 統計").arg(item, known)
                                     : QString("[%1] 五金件庫中沒有，圖上也沒有價格，按 0 統計").arg(item));
        else if (drawn > 0 && drawn != row.price)
            priceNotes << QString("[%1] 圖上的價格是 %2，按五金件庫的 %3 統計")
                              .arg(item, known, kiv_FtoS(row.price, 2));
        else
            priceNotes << QString();
    }

    void addCustomPart(KIV_CustomObj& part) {
        if (addRow(lists.custom, lists.customPlaces, rowOf(part), priceKey(lists, part.price))) {
            lists.custom.back().price = part.price;
            lists.categories.push_back(part.category);
        }
    }

    DetailLists& lists;
    const int batch;
    const DetailKinds kinds;
    DetailItems wholeFittings;
    QStringList priceNotes; // one for each of them
    RowPlaces fittingPlaces;
    AcDbObjectId lastBoard;
    QString piece; // of the last board
};

void joinEqualRows(const DetailLists& lists, DetailItems& rows) {
    DetailItems single = std::exchange(rows, {});
    RowPlaces places;
    for (tagDetailItem& row : single) {
        const QString key = priceKey(lists, row.price);
        addRow(rows, places, std::move(row), key);
    }
}

void countInPairs(tagDetailItem& fitting) {
    static const std::pair<QString, QString> unitOfPair[] = {
        {DrawerSlideData::kind, "付"}, {DoorSlideWheelData::kind, "付"}, {ClothesRodHolderData::kind, "對"}};
    for (const auto& [kind, unit] : unitOfPair) {
        if (sameText(fitting.className, kind)) {
            if (fitting.count > 1) { // a single one stays in the list
                if (fitting.count % 2 > 0)
                    tell(QString("\n%1 只不成對，清單只算成對的：%2").arg(fitting.count).arg(fitting.name));
                fitting.count /= 2;
            }
            fitting.price *= 2;
            fitting.unit = unit;
        }
    }
}

} // namespace

void GatherDetailItems(const AcDbObjectIdArray& ids, int batch, DetailLists& lists, DetailKinds kinds) {
    Gathering gathering(lists, batch, kinds);
    std::unique_ptr<FurniturePart> part;
    for (AcDbObjectId id : metered(kCounting, ids)) {
        if ((part && part->id == id) || KIV_OpenPart(part, id))
            gathering.add(*part);
    }
    gathering.breakUpFittings();
}

void addAttachedParts(FurnitureBoard& board, DetailLists& lists) {
    DetailItems fittings, purchased;
    board.GetAsseArray(fittings, purchased);
    appendRows(lists.fittings, fittings);
    appendRows(lists.purchased, purchased);
}

void FileCustomItems(DetailLists& lists) {
    DetailItems* const byCategory[] = {&lists.boards, &lists.fittings, &lists.purchased};
    for (size_t row = 0; row < lists.custom.size(); ++row) {
        if (const int category = lists.categories[row]; category >= 0 && category < std::ssize(byCategory))
            byCategory[category]->push_back(lists.custom[row]);
    }
    lists.custom.clear();
    lists.categories.clear();
    lists.customPlaces.clear();
}

void MergeDetailItems(DetailLists& lists) {
    lists.boardPlaces.clear();
    SortDetailItemsByCode(lists.boards);
    joinEqualRows(lists, lists.fittings);
    std::ranges::for_each(lists.fittings, countInPairs);
    joinEqualRows(lists, lists.purchased);
}

void SortDetailItemsByCode(DetailItems& boards) {
    std::ranges::stable_sort(boards, [](const tagDetailItem& a, const tagDetailItem& b) {
        return !a.code.isEmpty() && (b.code.isEmpty() || a.code.compare(b.code, Qt::CaseInsensitive) < 0);
    });
}
