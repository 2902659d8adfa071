#include "kivedit/reports/bill/detail_rows.h"

#include "kivadd/model/board/furniture_board.h"
#include "kivadd/model/part_factory.h"
#include "kivadd/shell/texts.h"
#include "kivedit/custom_parts/custom_part.h"
#include "kivedit/purchased_parts/attached_parts.h"
#include "kivedit/reports/steps/board_rows.h"
#include "kivedit/shell/editing_api.h"
#include "kivhardware/drilling/free_hole.h"
#include "partvault/catalogue/records.h"
#include "platform/editor/output.h"

#include <QHash>

namespace {

constexpr char kCounting[] = "正在統計，請稍候";

// Adds rows to a list; one that the list has already only raises its count.
class RowCounter {
public:
    enum Equality { ByLabel, ByLabelAndMaterial };

    explicit RowCounter(DetailItems& rows, Equality equality = ByLabel) : rows(rows), equality(equality) {
        for (size_t place = 0; place < rows.size(); ++place)
            places.try_emplace(keyOf(rows[place]), place);
    }

    // True when the row is a new one, the last of the list.
    bool add(tagDetailItem row) {
        const auto [place, isNew] = places.try_emplace(keyOf(row), rows.size());
        if (isNew)
            rows.push_back(std::move(row));
        else
            rows[place->second].count = limitedCount(qint64(rows[place->second].count) + row.count);
        return isNew;
    }

private:
    using Key = std::array<QString, 4>;
    struct KeyHash {
        size_t operator()(const Key& key) const { return qHashRange(key.begin(), key.end()); }
    };
    Key keyOf(const tagDetailItem& row) const {
        return {row.name, row.code, row.specs, equality == ByLabelAndMaterial ? row.material : QString()};
    }

    DetailItems& rows;
    const Equality equality;
    std::unordered_map<Key, size_t, KeyHash> places;
};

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
        for (const tagDetailItem& row : wholeFittings) {
            meter.step();
            bool exploded = false;
            ExplodeHardwareItem(row.className, row.name, row.code, row.specs, row.count, components,
                                exploded);
            if (!exploded)
                lists.fittings.push_back(row);
        }
        appendRows(lists.fittings, components);
    }

private:
    tagDetailItem rowOf(FurniturePart& part) const {
        return {.code = part.GetPartNo(), .name = part.GetName(), .specs = part.GetSpecs(), .count = batch};
    }

    void addBoard(FurnitureBoard& board) {
        if (board.Is2dBoard() == kiv_IsProcess2dBoard()) {
            tagDetailItem row = rowOf(board);
            row.material = GetBoardBaseMaterialName(board);
            boards.add(std::move(row));
        }
        DetailItems attachedFittings, attachedPurchases;
        board.GetAsseArray(attachedFittings, attachedPurchases);
        appendRows(lists.fittings, attachedFittings);
        appendRows(lists.purchased, attachedPurchases);
    }

    void addFitting(HardWare& fitting) {
        if (fittings.add(rowOf(fitting))) {
            fitting.GetPrice(wholeFittings.back().price);
            wholeFittings.back().className = fitting.ClassName();
        }
    }

    void addCustomPart(KIV_CustomObj& part) {
        if (custom.add(rowOf(part))) {
            lists.custom.back().price = part.price;
            lists.categories.push_back(part.category);
        }
    }

    DetailLists& lists;
    const int batch;
    const DetailKinds kinds;
    DetailItems wholeFittings;
    RowCounter boards{lists.boards, RowCounter::ByLabelAndMaterial};
    RowCounter fittings{wholeFittings};
    RowCounter custom{lists.custom};
};

void joinEqualRows(DetailItems& rows) {
    DetailItems single = std::exchange(rows, {});
    RowCounter counter(rows);
    for (tagDetailItem& row : single)
        counter.add(std::move(row));
}

void countInPairs(tagDetailItem& fitting) {
    static const std::pair<QString, QString> unitOfPair[] = {
        {DrawerSlideData::kind, "付"}, {DoorSlideWheelData::kind, "付"}, {ClothesRodHolderData::kind, "對"}};
    for (const auto& [kind, unit] : unitOfPair) {
        if (sameText(fitting.className, kind)) {
            fitting.count -= fitting.count / 2; // a single one is bought as a pair too
            fitting.price *= 2;
            fitting.unit = unit;
        }
    }
}

} // namespace

void GatherDetailItems(const AcDbObjectIdArray& ids, int batch, DetailLists& lists, DetailKinds kinds) {
    Gathering gathering(lists, batch, kinds);
    {
        ProgressMeter meter(kCounting, int(ids.size()));
        std::unique_ptr<FurniturePart> part;
        for (AcDbObjectId id : ids) {
            meter.step();
            if ((part && part->id == id) || KIV_OpenPart(part, id))
                gathering.add(*part);
        }
    }
    gathering.breakUpFittings();
}

void FileCustomItems(DetailLists& lists) {
    DetailItems* const byCategory[] = {&lists.boards, &lists.fittings, &lists.purchased};
    for (size_t row = 0; row < lists.custom.size(); ++row) {
        if (const int category = lists.categories[row]; category >= 0 && category < std::ssize(byCategory))
            byCategory[category]->push_back(lists.custom[row]);
    }
    lists.custom.clear();
    lists.categories.clear();
}

void MergeDetailItems(DetailLists& lists) {
    SortDetailItemsByCode(lists.boards);
    joinEqualRows(lists.fittings);
    std::ranges::for_each(lists.fittings, countInPairs);
    joinEqualRows(lists.purchased);
}

void SortDetailItemsByCode(DetailItems& boards) {
    std::ranges::stable_sort(boards, [](const tagDetailItem& a, const tagDetailItem& b) {
        return !a.code.isEmpty() && (b.code.isEmpty() || a.code.compare(b.code, Qt::CaseInsensitive) < 0);
    });
}
