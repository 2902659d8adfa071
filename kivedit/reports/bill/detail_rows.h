#pragma once

#include "kivadd/model/board/board_records.h"
#include "kivedit/export.h"
#include "platform/drawing/ids.h"

#include <QHash>

class FurnitureBoard;

// The rows of a bill of materials. A run gathers them, drawing by drawing, and then puts them in order:
//
//     DetailLists lists;
//     GatherDetailItems(parts, batch, lists);
//     FileCustomItems(lists);
//     MergeDetailItems(lists);
using DetailItems = std::vector<tagDetailItem>;
using RowPlaces = QHash<QStringList, size_t>; // by what makes parts one row
struct DetailLists {
    DetailItems boards;
    DetailItems fittings;
    DetailItems purchased;
    DetailItems custom;
    std::vector<int> categories;         // of each custom row: CustomPartData::Category
    RowPlaces boardPlaces, customPlaces; // until the rows are put in order
    bool showPrices = false;             // then what is bought at different prices never shares a row
    QStringList priceNotes; // what makes the price of a fitting differ from installation to installation

    bool empty() const { return boards.empty() && fittings.empty() && purchased.empty() && custom.empty(); }
};

struct DetailKinds {
    bool boards = true;
    bool fittings = true;
    bool custom = true;
};

// Adds the parts, each `batch` times. They may lie in any drawing, and an id may come more than once. Boards
// share a row when they are the same workpiece too. A fitting that the catalogue takes apart gives
// its components.
KIVEDIT_API void GatherDetailItems(const AcDbObjectIdArray& ids, int batch, DetailLists& lists,
                                   DetailKinds kinds = {});

// What a flat part drawing says of its board's fittings and purchased parts: their numbers are those of all
// batches.
void addAttachedParts(FurnitureBoard& board, DetailLists& lists);

// Moves each custom row to the end of the list of its category.
KIVEDIT_API void FileCustomItems(DetailLists& lists);

// Sorts the boards, joins equal fittings and equal purchased parts, and counts in pairs what is sold so.
KIVEDIT_API void MergeDetailItems(DetailLists& lists);
// Whatever the case; rows without a code come last, and rows of one code keep their order.
KIVEDIT_API void SortDetailItemsByCode(DetailItems& boards);
