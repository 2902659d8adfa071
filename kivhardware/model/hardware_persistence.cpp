// A fitting's list: the part's items, its boards, its placement, then the items of its class.

#include "kivhardware/model/hardware.h"

#include "platform/drawing/database.h"

namespace {

const QString kPlacementMark = "DataAfterV3";
constexpr int kPlacementVersion = 4, kVersionWithBoard = 4;
constexpr int kClassVersion = 1;

void readItem(XDataReader& list, short code, bool& value) { value = list.integer(code) != 0; }
void readItem(XDataReader& list, short code, int& value) { value = list.integer(code); }
void readItem(XDataReader& list, short code, double& value) { value = list.real(code); }
void readItem(XDataReader& list, short code, AcGePoint3d& value) { value = list.point(code); }
void readItem(XDataReader& list, short code, QString& value) { value = list.text(code); }

void readItems(XDataReader& list, const auto& items) {
    for (const auto& item : items)
        std::visit([&](auto* member) { readItem(list, item.code, *member); }, item.member);
}

void appendItems(ResbufList& list, const QString& mark, int version, const auto& items) {
    list.emplace_back(XCode::Text, mark);
    list.emplace_back(XCode::Short, version);
    for (const auto& item : items)
        std::visit([&](auto* member) { list.emplace_back(item.code, *member); }, item.member);
}

} // namespace

std::vector<HardWare::StoredItem> HardWare::PlacementItems(int version) {
    std::vector<StoredItem> items = {{XCode::Short, &currentLayout}, {XCode::WorldPoint, &fix[0]},
                                     {XCode::WorldPoint, &fix[1]},   {XCode::WorldPoint, &fix[2]},
                                     {XCode::WorldPoint, &fix[3]},   {XCode::Short, &realModel},
                                     {XCode::Short, &takenApart},    {XCode::Distance, &apartDistance}};
    if (version >= kVersionWithBoard)
        items.insert(items.end(), {{XCode::WorldPoint, &boardThen[0]}, {XCode::WorldPoint, &boardThen[1]}});
    return items;
}

void HardWare::MovePoints(const AcGeVector3d& way) {
    for (const std::vector<StoredItem>& items : {PlacementItems(kPlacementVersion), OwnItems()}) {
        for (const StoredItem& item : items) {
            if (AcGePoint3d* const* point = std::get_if<AcGePoint3d*>(&item.member))
                **point += way;
        }
    }
}

ResbufList HardWare::PrepareXData() const {
    ResbufList list = FurniturePart::PrepareXData();
    list.emplace_back(XCode::Text, "HardWare");
    list.emplace_back(XCode::Text, styleNo);
    list.emplace_back(XCode::Short, int(boards.size()));
    for (AcDbObjectId board : boards)
        list.emplace_back(XCode::Handle, board.handle());
    auto& members = const_cast<HardWare&>(*this); // the tables serve reading too; nothing changes here
    appendItems(list, kPlacementMark, kPlacementVersion, members.PlacementItems(kPlacementVersion));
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
        readItems(list, PlacementItems(list.integer()));
        measuredFromEnd = (boardThen[1] - boardThen[0]).dotProduct(fix[1] - fix[0]) < 0;
    }
    if (const std::vector<StoredItem> own = OwnItems(); currentLayout && !own.empty()) {
        list.skip(2); // the class and its version
        readItems(list, own);
    }
    return list.ok();
}
