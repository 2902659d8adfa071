// A fitting's list: the part's items, its boards, its placement, then the items of its class.

#include "kivhardware/model/hardware.h"

#include "platform/drawing/database.h"

namespace {

const QString kPlacementMark = "DataAfterV3";
constexpr int kPlacementVersion = 3;
constexpr int kVersionWithBoard = 4; // of one release, which stored the board behind the placement
constexpr int kClassVersion = 1;

void appendItems(ResbufList& list, const QString& mark, int version, const std::vector<StoredItem>& items) {
    list.insert(list.end(), {{XCode::Text, mark}, {XCode::Short, version}});
    for (const StoredItem& item : items)
        list.push_back(item.item());
}

} // namespace

std::vector<StoredItem> HardWare::PlacementItems() {
    return {{XCode::Short, &currentLayout}, {XCode::WorldPoint, &fix[0]},     {XCode::WorldPoint, &fix[1]},
            {XCode::WorldPoint, &fix[2]},   {XCode::WorldPoint, &fix[3]},     {XCode::Short, &realModel},
            {XCode::Short, &takenApart},    {XCode::Distance, &apartDistance}};
}

void HardWare::MovePoints(const AcGeVector3d& way) {
    for (const std::vector<StoredItem>& items : {PlacementItems(), OwnItems()}) {
        for (const StoredItem& item : items)
            item.moveBy(way);
    }
    moveLaterPoints(way);
}

ResbufList HardWare::PrepareXData() const {
    ResbufList list = FurniturePart::PrepareXData();
    list.emplace_back(XCode::Text, "HardWare");
    list.emplace_back(XCode::Text, styleNo);
    list.emplace_back(XCode::Short, int(boards.size()));
    for (AcDbObjectId board : boards)
        list.emplace_back(XCode::Handle, board.handle());
    auto& members = const_cast<HardWare&>(*this); // the tables serve reading too; nothing changes here
    appendItems(list, kPlacementMark, kPlacementVersion, members.PlacementItems());
    appendItems(list, ClassName(), kClassVersion, members.OwnItems());
    return list;
}

bool HardWare::FromObjectId(AcDbObjectId entity) {
    XDataReader list;
    return FurniturePart::FromObjectId(entity, list) && ReadHardWareItems(list);
}

bool HardWare::ReadHardWareItems(XDataReader& list) {
    list.text(); // "HardWare"
    styleNo = list.text();
    boards.resize(list.count());
    for (AcDbObjectId& board : boards)
        board = id.database()->objectByHandle(list.text(XCode::Handle));

    currentLayout = XDataReader(list).text() == kPlacementMark;
    if (currentLayout) {
        list.skip(); // the mark
        const int version = list.integer();
        for (const StoredItem& item : PlacementItems())
            item.read(list);
        if (version == kVersionWithBoard)
            boardThen = {list.point(), list.point()};
        measuredFromEnd = (boardThen[1] - boardThen[0]).dotProduct(fix[1] - fix[0]) < 0;
    }
    if (const std::vector<StoredItem> own = OwnItems(); currentLayout && !own.empty()) {
        list.skip(2); // the class and its version
        for (const StoredItem& item : own) {
            if (!list.atEnd()) // an older drawing may lack the last ones, which keep their values
                item.read(list);
        }
    }
    return list.ok();
}
