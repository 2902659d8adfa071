// A fitting's list: the part's items, its boards, its placement, then the items of its class.

#include "kivhardware/model/hardware.h"

#include "platform/drawing/database.h"
#include "platform/one_line.h"

#include <algorithm>

static const QString kPlacementMark = "DataAfterV3";
constexpr int kPlacementVersion = 3;
constexpr int kVersionWithBoard = 4; // of one release, which stored the board behind the placement
constexpr int kClassVersion = 1;

void HardWare::PlacementItems(ItemExchange& items) {
    items(currentLayout, fix[0], fix[1], fix[2], fix[3], realModel, takenApart, apartDistance);
}

void HardWare::MovePoints(const AcGeVector3d& way) {
    ItemExchange moved(way);
    PlacementItems(moved);
    OwnItems(moved);
    moveLaterPoints(way);
}

void HardWare::exchange(ItemExchange& items) {
    items.passing(QString("HardWare"));
    items(styleNo);
    items.resize(boards);
    for (AcDbObjectId& board : boards) {
        QString handle = board.handle();
        items.as(XCode::Handle, handle);
        if (items.reader)
            board = id.database()->objectByHandle(handle);
    }
    if (items.reader) {
        currentLayout = XDataReader(*items.reader).text() == kPlacementMark;
        if (!currentLayout)
            return;
    }
    items.passing(kPlacementMark);
    const int version = items.passing(kPlacementVersion);
    PlacementItems(items);
    if (version == kVersionWithBoard)
        items(boardThen[0], boardThen[1]);
    if (items.reader)
        measuredFromEnd = (boardThen[1] - boardThen[0]).dotProduct(fix[1] - fix[0]) < 0;
    // A class that stores nothing may leave this out.
    const bool hasOwnItems = !items.reader || !items.reader->atEnd();
    if (!items.reader) {
        items.passing(ClassName());
        items.passing(kClassVersion);
    } else if (hasOwnItems) {
        items.reader->skip(2);
    }
    items.mayEnd = hasOwnItems;
    OwnItems(items);
}

ResbufList HardWare::PrepareXData() const { return storeItems(FurniturePart::PrepareXData(), *this); }

// The blank or line end behind an item's code may have been taken out of the catalogue since.
void HardWare::FollowCorrectedCode() {
    const tagHwLabel stored = GetLabel();
    tagHwLabel corrected = stored;
    for (QString* text : {&corrected.m_partname, &corrected.m_partno, &corrected.m_styleno})
        *text = onOneLine(*text).trimmed();
    if (corrected == stored)
        return;
    const double drawn = price;
    if (!GetDataFromLib()) {
        SetLabel(corrected);
        if (!GetDataFromLib())
            SetLabel(stored);
    }
    price = drawn;
}

bool HardWare::FromObjectId(AcDbObjectId entity) {
    XDataReader list;
    if (!FurniturePart::FromObjectId(entity, list) || !readItems(list, *this))
        return false;
    // An earlier release left out a corner that lay at the origin.
    if (const auto left = std::ranges::find(home, kNoBoard[0]); left != home.end() && home != kNoBoard)
        *left = {};
    FollowCorrectedCode();
    return true;
}
