#include "kivoffice/screens/units/column_heights.h"

#include "kivadd/model/part_factory.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivoffice/screens/columns/column_file.h"
#include "kivoffice/screens/columns/column_placing.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"

#include <limits>

namespace {

constexpr double kTouching = 1, kOneStorey = 1000; // the next may have the same screens at the same place

bool isAt(const AcGePoint3d& a, const AcGePoint3d& b) {
    return kiv_Point3dTo2d(a).distanceTo(kiv_Point3dTo2d(b)) < kTouching && std::abs(a.z - b.z) < kOneStorey;
}

AcDbObjectIdArray entitiesAt(const AcGePoint3d& place) {
    constexpr double kAnyHeight = std::numeric_limits<double>::max();
    AcDbExtents around;
    around.addPoint({place.x - kTouching, place.y - kTouching, -kAnyHeight});
    around.addPoint({place.x + kTouching, place.y + kTouching, kAnyHeight});
    return AcDbDatabase::working().entitiesNear(around);
}

std::array<AcGePoint3d, 2> endsOf(const FsUnitDesignBase& screen) {
    const SegUnit unit = screen.GetSegUnitData();
    return {startOf(unit).end, finishOf(unit).end};
}

// None when something else than a single screen begins there.
std::optional<double> screenHeightAt(const AcGePoint3d& place) {
    for (AcDbObjectId id : entitiesAt(place)) {
        const auto screen = openAs<FsUnitDesignBase>(id);
        if (screen && std::ranges::any_of(endsOf(*screen), [&](const auto& end) { return isAt(end, place); }))
            return screen->GetHeightAt(place) - screen->elevation;
    }
    return {};
}

bool fitToScreens(std::unique_ptr<FsColoum> part) {
    std::vector<double> heights;
    for (const ColumnSocket& socket : part->sockets) {
        if (const std::optional<double> height = screenHeightAt(socket.point))
            heights.push_back(*height);
    }
    StandingColumn column;
    QString drawing;
    if (heights.size() < part->sockets.size() ||
        !kiv_GetColoumDwgNameAndDeltaH(part->style, part->type, drawing, column.heightRef, column.deltaH))
        return false;
    if (heights.size() == 1) // a trim at a free end
        column.heightRef = heightReference(0);
    column.part = std::move(part);
    column.fitTo(heights);
    return true;
}

} // namespace

AcDbObjectIdArray columnsOf(const FsUnitDesignBase& screen) {
    AcDbObjectIdArray columns;
    for (const AcGePoint3d& end : endsOf(screen)) {
        std::ranges::copy_if(entitiesAt(end), std::back_inserter(columns), [&](AcDbObjectId id) {
            const auto column = openAs<FsColoum>(id);
            return column && std::ranges::any_of(column->sockets, [&](const ColumnSocket& socket) {
                       return isAt(socket.point, end);
                   });
        });
    }
    return columns;
}

void fitToScreens(const AcDbObjectIdArray& columns) {
    const auto unfitted =
        std::ranges::count_if(columns, [](AcDbObjectId id) { return !fitToScreens(openAs<FsColoum>(id)); });
    if (unfitted > 0)
        tell(QString("屏風的高度變了, 有%1根連接柱沒有跟著改, 請檢查柱高.").arg(unfitted));
}
